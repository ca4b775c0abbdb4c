#include "battle/ContentsEnemyGenerator.h"
#include "battle/Battlefield.h"
#include "battle/FightPanel.h"
#include "battle/PlayerController.h"
#include "battle/StageManager.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RandomUtils.h"
#include "player/PlayerUtils.h"
#include "quests/Defeats.h"
#include "quests/Rounds.h"
#include <algorithm>
#include <numbers>

COMPONENT(ContentsEnemyGenerator)
COMPONENT(ContentsTowerGenerator)

static int EnemyCount() { return static_cast<int>(EnemyGenerator::GetEnemyList().size()); }

// --- dungeons ---------------------------------------------------------------------------------------------------------

void ContentsEnemyGenerator::SendFirst()
{
    foes.clear();
    leader = {};
    neededKillCount = spawnCount = 0;
    bossMaxHp = 0;
    SendFoes();
}

void ContentsEnemyGenerator::SendFoes()
{
    const MetaContentsInfo& row = *run.row;
    const bool hasLeader = row.contentsType == ContentsType::BossRaidWithMob;
    for (const Foe& found : FindFoes()) {
        const bool isFollower = hasLeader && leader.theme;
        MetaEnemyInfo enemy = *found.info;
        enemy.atk = ContentsUtils::ComputeEnemyAtk(row.id, run.level, isFollower);
        enemy.hp = ContentsUtils::ComputeEnemyHp(row.id, run.level, isFollower);
        const Foe foe = MakeFoe(std::move(enemy), found.theme);
        if (hasLeader && !isFollower)
            leader = foe;
        else
            foes.push_back(foe);
    }
    neededKillCount = row.maxSpawnCount;
    switch (row.contentsType) {
    case ContentsType::Wave: return SendCrowd(Coming::InWaves).Forget();
    case ContentsType::Respawn: return SendCrowd(Coming::Refilled).Forget();
    case ContentsType::BossRaid: return SendBosses().Forget();
    case ContentsType::BossRaidWithMob: return SendFollowers();
    default: return SendCrowd(Coming::OneByOne).Forget();
    }
}

EnemyControllerBase* ContentsEnemyGenerator::Send(const Foe& foe, Vec2 place, EnemyRank rank, Strength strength)
{
    spawnCount++;
    return CreateEnemy({ .info = foe.info,
        .theme = foe.theme,
        .place = place,
        .rank = rank,
        .atk = foe.info->atk * strength.atk,
        .hp = foe.info->hp * strength.hp,
        .onDeath = [this](EnemyControllerBase&) {
            EventUtils::TriggerEventListenerEndOfFrame(EventName::KillContentsEnemy, killCount);
            if (leader.theme)
                AfterFollower().Forget();
        } });
}

LifeTask ContentsEnemyGenerator::SendCrowd(Coming coming)
{
    const MetaContentsInfo& row = *run.row;
    const int batch = coming == Coming::OneByOne ? 1 : row.maxEnemyCount;
    const double pause = coming == Coming::InWaves ? 0.3 : 0.1;
    while (!foes.empty() && spawnCount < row.maxSpawnCount) {
        for (int i = 0; i < batch && spawnCount < row.maxSpawnCount; i++)
            if (coming != Coming::Refilled || EnemyCount() < row.maxEnemyCount)
                Send(RandomUtils::PeekRandom(foes), GetRandomPosition());
        if (co_await GameTime::Until([&row] { return EnemyCount() <= row.maxEnemyCount; }, SpawnToken()) == Wait::Cancelled
            || co_await GameTime::Delay(pause, SpawnToken()) == Wait::Cancelled)
            co_return;
    }
}

// --- bosses -----------------------------------------------------------------------------------------------------------

void ContentsEnemyGenerator::SendBoss(const Foe& boss, Strength strength)
{
    const EnemyControllerBase* sent = Send(boss, run.spawnLocation, { .isBoss = true }, strength);
    bossMaxHp = sent ? sent->maxHp : 0;
    if (FightPanel* panel = FightPanel::Open())
        panel->InitProcessGauge(0, bossMaxHp, bossMaxHp);
}

// Each is stronger than the one before.
LifeTask ContentsEnemyGenerator::SendBosses()
{
    const MetaContentsInfo& row = *run.row;
    for (Strength strength; !foes.empty() && spawnCount < row.maxSpawnCount;) {
        const Foe& boss = RandomUtils::PeekRandom(foes);
        SendBoss(boss, strength);
        strength.atk *= 1 + row.atkIncreaseRatioPerWave;
        strength.hp *= 1 + row.hpIncreaseRatioPerWave;
        if (co_await GameTime::Until([this] { return killCount >= spawnCount; }, SpawnToken()) == Wait::Cancelled
            || co_await GameTime::Delay(0.3, SpawnToken()) == Wait::Cancelled)
            co_return;
    }
}

void ContentsEnemyGenerator::SendFollowers()
{
    const MetaContentsInfo& row = *run.row;
    if (!leader.theme)
        return;
    if (foes.empty() || row.maxSpawnCount <= 0) {
        neededKillCount = 1;
        return SendLeader();
    }
    neededKillCount = row.maxSpawnCount + 1;
    for (int i = 0; i < std::min(row.maxEnemyCount, row.maxSpawnCount); i++)
        Send(RandomUtils::PeekRandom(foes), GetRandomPosition());
}

LifeTask ContentsEnemyGenerator::AfterFollower()
{
    const int count = run.row->maxSpawnCount;
    if (spawnCount < count) {
        if (co_await GameTime::Delay(RespawnSeconds(), SpawnToken()) == Wait::Done && spawnCount < count)
            Send(RandomUtils::PeekRandom(foes), GetRandomPosition());
    } else if (killCount == count && co_await GameTime::Delay(1, SpawnToken()) == Wait::Done)
        SendLeader();
}

void ContentsEnemyGenerator::SendLeader() { SendBoss(std::exchange(leader, {})); }

// --- the end ----------------------------------------------------------------------------------------------------------

void ContentsEnemyGenerator::RefreshPanel(FightPanel& panel)
{
    if (bossMaxHp > 0) {
        const bool hadFollowers = run.row->contentsType == ContentsType::BossRaidWithMob;
        if (const EnemyControllerBase* boss = Boss())
            panel.SetGaugeDesc(0, Text(boss->metaEnemyThemeInfo->localId) + (hadFollowers ? " " + Format(Text(run.row->stageLocalId), run.level) : ""));
        double life = 0;
        for (const EnemyControllerBase* enemy : GetEnemyList())
            life += enemy->hp;
        return panel.RefreshProcessGauge(0, life, bossMaxHp);
    }
    const int count = neededKillCount - (leader.theme ? 1 : 0);
    panel.SetGaugeDesc(0, Text("enemy_count") + " " + std::to_string(killCount) + "/" + std::to_string(count));
    panel.RefreshProcessGauge(0, killCount, count);
}

// Whoever loses in a tower of an element is back before it at once, without the window that remembers his defeat.
void ContentsEnemyGenerator::EndRun(End end)
{
    if (end == End::Cleared) {
        Defeats::Forget(*run.row);
        StageManager::Instance()->ClearContents(run.row, run.level, 1000).Forget();
    } else {
        const bool isShown = run.row->contentsType != ContentsType::ElementTower;
        if (!isShown)
            Rounds::RememberDefeat(run.row);
        StageManager::Instance()->FailContents(isShown).Forget();
    }
}

// --- towers -----------------------------------------------------------------------------------------------------------

void ContentsTowerGenerator::SendFoes()
{
    const MetaContentsTowerInfo& floor = *run.floor;
    const auto enemy = ContentsTowerUtils::GetEnemyInfo(floor.towerType, floor.floor);
    for (const MetaEnemyThemeInfo* theme : ContentsTowerUtils::GetEnemyThemeInfos(&floor))
        if (enemy && theme)
            foes.push_back(MakeFoe(*enemy, theme));
    if (foes.empty())
        return;
    neededKillCount = run.row->maxSpawnCount;
    switch (floor.spawnPattern) {
    case ContentsTowerPattern::A: return SendCrowd(Coming::OneByOne).Forget();
    case ContentsTowerPattern::B: return SendCrowd(Coming::Refilled).Forget();
    case ContentsTowerPattern::C: return SendCrowd(Coming::InWaves).Forget();
    default: break;
    }
    if (floor.spawnPattern == ContentsTowerPattern::E && floor.towerType == ContentsTowerType::Normal2)
        SendRing();
    else
        SendBoss(RandomUtils::PeekRandom(foes));
    neededKillCount = spawnCount;
}

// Two of each surround the hero.
void ContentsTowerGenerator::SendRing()
{
    const PlayerController* hero = State<PlayerValues>().playerController.Get();
    const Vec2 middle = hero ? hero->Object().Position().XY() : run.spawnLocation;
    std::vector<Foe> ring;
    for (const Foe& foe : foes)
        ring.insert(ring.end(), 2, foe);
    int place = 0;
    for (const Foe& foe : RandomUtils::PeekRandoms(ring, static_cast<int>(ring.size()))) {
        const float angle = static_cast<float>(place++) * std::numbers::pi_v<float> / 3;
        const Vec2 way{ std::sin(angle), std::cos(angle) };
        EnemyControllerBase* boss = Send(foe, Battlefield::Inside(middle + way * 6, Battlefield::upperRightOfEnemies), { .isBoss = true });
        if (!boss)
            continue;
        boss->SetCustomScaleRatio(2);
        const Vec3 scale = boss->Object().LocalScale();
        boss->Object().SetLocalScale({ way.x > 0 ? -std::abs(scale.x) : std::abs(scale.x), scale.y, scale.z });
    }
}
