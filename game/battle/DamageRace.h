#pragma once
#include "battle/ContentsGenerator.h"

// The ladder of a boss who can't be killed: he rises with the damage that he has taken, and strikes the harder.
class BossLevels {
public:
    BossLevels() = default;
    template<class Rows>
    explicit BossLevels(const Rows& table) : rows(table.begin(), table.end())
    {
    }

    const MetaBossLevelInfo* FindReached(double dealAmount) const;           // below the first threshold: the last row. Null without rows
    const MetaBossLevelInfo* FindNext(const MetaBossLevelInfo& level) const; // null after the last

private:
    std::vector<const MetaBossLevelInfo*> rows;
};

// A race for damage: against dragon, world boss, guild raid and the boss of a conquest.
struct DamageTally {
    double DealAmount = 0;
    BossLevels levels;
    std::optional<double> record;    // to be beaten; none: there is nothing to beat yet
    bool isCountedInDefeats = false; // a level climbed is a boss defeated
    bool isRunning = false;          // what hits him later doesn't count

    void Begin(BossLevels levels, std::optional<double> record, bool isCountedInDefeats = false);
    double BossAtk() const;
};

class DamageRaceGenerator : public ContentsGenerator {
public:
    bool LosesByRetreat() const override;
    FIELDS(ContentsGenerator)

protected:
    void SendFirst() override;
    void EndRun(End end) override;
    void RefreshPanel(FightPanel& panel) override;
};

// Its boss. Whatever hits him goes to the tally, and his own blows follow it.
class DamageRaceBossController : public EnemyControllerBase {
public:
    using EnemyControllerBase::SetInfo;
    void SetInfo(EnemyRow info, const MetaEnemyThemeInfo* theme, double atk, double hp, Handler<CharacterController&> onDeath, EnemyRank rank = {}) override;
    void TakeDamage(double damage, CriticalType criticalType, AttackMethod atkMethod, ElementTypes elementTypes, Name dataId) override;
    FIELDS(EnemyControllerBase)

private:
    void OnHurt(double damage) override;
};
