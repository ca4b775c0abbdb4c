#pragma once
#include "battle/ContentsGenerator.h"

struct Strength {
    double atk = 1, hp = 1; // factors on a row
};

// A dungeon: a crowd that comes in one of three ways, a crowd with its boss behind it, or bosses one after the other.
class ContentsEnemyGenerator : public ContentsGenerator {
public:
    int NeededKillCount() const override { return neededKillCount; }
    FIELDS(ContentsGenerator)

protected:
    void SendFirst() final;
    virtual void SendFoes();
    bool IsCleared() const override { return neededKillCount > 0 && killCount >= neededKillCount; }
    void EndRun(End end) override;
    void RefreshPanel(FightPanel& panel) override;

    // One every tenth of a second while there is room; as many as there is room for; or in waves, whether there is room or not.
    enum class Coming { OneByOne, Refilled, InWaves };
    LifeTask SendCrowd(Coming coming);
    EnemyControllerBase* Send(const Foe& foe, Vec2 place, EnemyRank rank = {}, Strength strength = {});
    void SendBoss(const Foe& boss, Strength strength = {}); // the gauge shows his life

    std::vector<Foe> foes; // one of them comes each time
    int neededKillCount = 0, spawnCount = 0;

private:
    LifeTask SendBosses();
    void SendFollowers();
    LifeTask AfterFollower();
    void SendLeader();

    Foe leader; // comes when all others have fallen
    double bossMaxHp = 0;
};

// One floor of a tower. Its row says who comes, and how.
class ContentsTowerGenerator : public ContentsEnemyGenerator {
public:
    FIELDS(ContentsEnemyGenerator)

protected:
    void SendFoes() override;

private:
    void SendRing();
};
