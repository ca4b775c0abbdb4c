#include "battle/EnemyGenerator.h"
#include "battle/EnemyUtils.h"
#include "battle/FightPanel.h"
#include "battle/KillReward.h"
#include "battle/PlayerController.h"
#include "battle/StageManager.h"
#include "framework/ObjectPoolManager.h"
#include "framework/RandomUtils.h"
#include "player/Deeds.h"
#include "player/PlayerUtils.h"
#include <algorithm>

void EnemyGenerator::Begin(float limitSeconds)
{
    limitTime = remainTime = limitSeconds;
    killCount = 0;
    isPlayerDead = false;
    isRunning = true;
    if (PlayerController* hero = State<PlayerValues>().playerController.Get())
        hero->OnPlayerDeath = [self = LifeRef<EnemyGenerator>(this)] {
            if (self)
                self->isPlayerDead = true;
        };
}

void EnemyGenerator::OnFrame()
{
    if (!isRunning || StageManager::Instance()->IsChangingStage())
        return;
    std::optional<End> end;
    if (IsCleared())
        end = End::Cleared;
    else if (isPlayerDead)
        end = End::PlayerDead;
    else if (limitTime > 0 && (remainTime -= static_cast<float>(GameTime::Delta())) <= 0) {
        remainTime = 0;
        end = End::TimeOut;
    }
    ShowPanel();
    if (!end)
        return;
    isRunning = false;
    OnEnd(*end);
}

void EnemyGenerator::Retreat() { StageManager::Instance()->FailStage({}); }

void EnemyGenerator::ShowPanel()
{
    FightPanel* panel = FightPanel::Open();
    if (!panel)
        return;
    RefreshPanel(*panel);
    panel->RefreshRemainTime(remainTime, limitTime);
}

// --- enemies ----------------------------------------------------------------------------------------------------------

EnemyControllerBase* EnemyGenerator::CreateEnemy(Spawn spawn)
{
    ObjectPoolManager* pools = ObjectPoolManager::Instance();
    if (!spawn.info || !spawn.theme || !pools)
        return nullptr;
    const Name path = spawn.theme->prefabPath;
    auto* enemy = pools->CreateObject<EnemyControllerBase>(path, path, nullptr);
    if (!enemy)
        return nullptr;
    enemy->Object().SetPosition(spawn.place);
    const double atk = spawn.atk.value_or(spawn.info->atk), hp = spawn.hp.value_or(spawn.info->hp);
    enemy->SetInfo(
        std::move(spawn.info), spawn.theme, atk, hp,
        [self = LifeRef<EnemyGenerator>(this), onDeath = std::move(spawn.onDeath)](CharacterController& dead) {
            auto& fallen = static_cast<EnemyControllerBase&>(dead);
            KillReward::Pay(fallen);
            if (!self)
                return;
            self->killCount++;
            Deeds::Report(Deed::EnemyBeaten);
            if (fallen.isBoss)
                self->fallenBoss = &fallen;
            if (onDeath)
                onDeath(fallen);
        },
        spawn.rank);
    if (spawn.rank.isBoss && spawn.theme->dataId != Name(EnemyUtils::DragonPlaceBossDataKey)) {
        const Vec3 scale = enemy->Object().LocalScale();
        enemy->Object().SetLocalScale({ -std::abs(scale.x), scale.y, scale.z });
    }
    if (std::ranges::find(objectPoolKeys, path) == objectPoolKeys.end())
        objectPoolKeys.push_back(path);
    return enemy;
}

Vec2 EnemyGenerator::GetRandomPosition() const { return centerPos + RandomUtils::GetRandomVector2(randomRangeMin, randomRangeMax); }

void EnemyGenerator::SpawnCrowd(int count, int nearCount, const std::function<void(int, Vec2)>& spawn)
{
    const PlayerController* hero = State<PlayerValues>().playerController.Get();
    const Vec2 middle = hero ? hero->Object().Position().XY() : Vec2{};
    for (int i = 0; i < count; i++) {
        Vec2 place = i < nearCount ? middle + RandomUtils::GetRandomVector2({ 1, 1 }) : GetRandomPosition();
        if (const Vec2 way = place - middle; way.SqrLength() < distanceFromPlayer * distanceFromPlayer)
            place = middle + (way.Length() < 1e-4f ? Vec2{ 1, 0 } : way.Normalized()) * distanceFromPlayer;
        spawn(i, place);
    }
}

void EnemyGenerator::SetStopped(bool isStop)
{
    for (EnemyControllerBase* enemy : GetEnemyList())
        enemy->SetIsStop(isStop);
}

void EnemyGenerator::DestroyAllEnemies()
{
    if (ObjectPoolManager* pools = ObjectPoolManager::ExistingInstance())
        for (const Name key : objectPoolKeys)
            pools->ClearObjectPool(key);
    objectPoolKeys.clear();
}

void EnemyGenerator::OnDisabled()
{
    isRunning = false;
    StopSpawn();
    DestroyAllEnemies();
}
