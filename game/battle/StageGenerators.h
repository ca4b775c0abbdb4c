#pragma once
#include "battle/EnemyGenerator.h"

// The road: enemies come again and again, until enough have fallen and the boss may come. With the switch on "repeat" he doesn't.
class StageEnemyGenerator : public EnemyGenerator {
public:
    void StartGenerate(int contentsId, int level) override;
    int NeededKillCount() const override;
    FIELDS(EnemyGenerator)

protected:
    bool IsCleared() const override;
    void OnEnd(End end) override;
    void RefreshPanel(FightPanel& panel) override;

private:
    void SpawnEnemy(const MetaEnemyThemeInfo* look, Vec2 place);
    LifeTask Respawn(const MetaEnemyThemeInfo* look);

    const MetaStageInfo* _metaStageInfo = nullptr;
    EnemyRow enemyInfo;      // all enemies of the stage share it
    float _respawnDelay = 0; // seconds
};

// The boss at the end of a stage, against the clock.
class BossGenerator : public EnemyGenerator {
public:
    void StartGenerate(int contentsId, int level) override;
    int NeededKillCount() const override { return 1; }
    EnemyControllerBase* Boss() const override { return _boss.Get(); }
    FIELDS(EnemyGenerator)

protected:
    bool IsCleared() const override { return killCount > 0; }
    void OnEnd(End end) override;
    void RefreshPanel(FightPanel& panel) override;

private:
    const MetaStageInfo* stage = nullptr;
    LifeRef<EnemyControllerBase> _boss;
    double _bossMaxHp = 0;
};
