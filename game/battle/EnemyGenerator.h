#pragma once
#include "battle/EnemyControllerBase.h"
#include "data/StageTables.h"
#include "engine/Context.h"
#include "engine/Task.h"
#include <functional>
#include <optional>

class FightPanel;

// Base of every fight. The stage manager takes it from the pool, starts it, and puts it back once the next fight begins. A fight
// sends its enemies, and answers each frame what is asked of it here; the rest is done for it: the hero's death, the clock, the
// rewards of those who fall, the panel, and that it ends once.
//
//     void TowerGenerator::StartGenerate(int contentsId, int floor)
//     {
//         Begin(row->limitSecond);
//         SpawnCrowd(row->maxEnemyCount, 0, [&](int i, Vec2 place) { CreateEnemy({ .info = enemy, .theme = looks[i % looks.size()], .place = place }); });
//     }
//     bool TowerGenerator::IsCleared() const { return killCount >= row->maxSpawnCount; }
//     void TowerGenerator::OnEnd(End end) { end == End::Cleared ? ClearContents(...) : FailContents(...); }
class EnemyGenerator : public Component {
public:
    virtual void StartGenerate(int contentsId, int level) = 0;

    // The living ones.
    static const std::vector<EnemyControllerBase*>& GetEnemyList() { return State<EnemyField>().enemies; }
    void StopSpawn() { spawns.Renew(); } // nobody comes any more
    void StopEnemies() { SetStopped(true); }
    void PlayEnemies() { SetStopped(false); }
    virtual void Retreat();                               // the player has had enough
    virtual bool LosesByRetreat() const { return false; } // something that its end would pay

    // For whoever watches the fight.
    int KillCount() const { return killCount; }
    virtual int NeededKillCount() const { return 0; }
    float RemainTime() const { return remainTime; }
    float ShareOfTimeLeft() const { return limitTime > 0 ? remainTime / limitTime : 1; }
    virtual EnemyControllerBase* Boss() const { return nullptr; }
    bool IsDuel() const { return Boss() && GetEnemyList().size() == 1; }
    bool IsBossFalling() const { return static_cast<bool>(fallenBoss); } // nothing should cut off his death

    void OnDisabled() override;
    void OnFrame() final;
    FIELDS(Component, centerPos, randomRangeMin, randomRangeMax)

protected:
    // Takes the hero's death over and starts the clock. No limit: the fight lasts until something else ends it.
    void Begin(float limitSeconds = 0);

    // Why it ends. Of several in one frame the first counts.
    enum class End { Cleared, PlayerDead, TimeOut };
    virtual bool IsCleared() const { return false; }
    virtual void OnEnd(End end) = 0;
    virtual void RefreshPanel(FightPanel& /*panel*/) {} // each frame; the time is shown already
    bool IsPlayerDead() const { return isPlayerDead; }
    void RestartClock() { remainTime = limitTime; }
    void ShowPanel();

    struct Spawn {
        EnemyRow info;
        const MetaEnemyThemeInfo* theme = nullptr;
        Vec2 place;
        EnemyRank rank = {};
        std::optional<double> atk = {}, hp = {};    // in place of the row's
        Handler<EnemyControllerBase&> onDeath = {}; // after its reward
    };
    EnemyControllerBase* CreateEnemy(Spawn spawn);

    // So many at once: the first `nearCount` on a circle around the hero, the others anywhere but not closer to him.
    void SpawnCrowd(int count, int nearCount, const std::function<void(int number, Vec2 place)>& spawn);
    Vec2 GetRandomPosition() const; // of the area in which enemies appear

    CancelToken SpawnToken() const { return spawns.Token(); } // for waits before somebody comes
    int killCount = 0;

private:
    static constexpr float distanceFromPlayer = 4;

    void SetStopped(bool isStop);
    void DestroyAllEnemies();

    // Of its template: where enemies appear.
    Vec2 centerPos, randomRangeMin{ -7.5f, -4.5f }, randomRangeMax{ 7.5f, 2.5f };

    CancelSource spawns;
    LifeRef<EnemyControllerBase> fallenBoss; // until he has vanished
    std::vector<Name> objectPoolKeys;        // of all that it has sent
    float limitTime = 0, remainTime = 0;     // seconds
    bool isRunning = false, isPlayerDead = false;
};
