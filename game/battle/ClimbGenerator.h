#pragma once
#include "battle/ContentsGenerator.h"

// From stage to stage, each with its time, until that or the hero is at an end, or no stage is left. In the abyss and in some forts three
// bosses keep each stage, in others fifteen must fall. Whoever falls in the crowd comes again.
class ClimbGenerator : public ContentsGenerator {
public:
    int NeededKillCount() const override { return hasBosses ? 0 : killsOfStage; }
    bool LosesByRetreat() const override;
    FIELDS(ContentsGenerator)

protected:
    void SendFirst() override;
    bool IsCleared() const override { return !mob; }
    void EndRun(End end) override;
    void RefreshPanel(FightPanel& panel) override;

private:
    static constexpr int crowdSize = 30, nearCount = 10, bossCount = 3, killsOfStage = 15;

    void ReachStage(int next);
    EnemyRow FindEnemy(int ofStage, bool isBoss) const;
    void SendMob(const MetaEnemyThemeInfo* theme, Vec2 place);
    LifeTask AfterMob(const MetaEnemyThemeInfo* theme);
    void SendBosses(bool isAnnounced);
    LifeTask AfterBoss();

    struct Keeper {
        LifeRef<EnemyControllerBase> boss; // empty once he lies
        double maxHp = 0;
    };
    std::vector<Foe> foes; // their looks
    std::vector<Keeper> keepers;
    EnemyRow mob; // of this stage; none: the last one is behind him
    int stage = 0, stageKills = 0;
    bool hasCrowd = false, hasBosses = false;
};
