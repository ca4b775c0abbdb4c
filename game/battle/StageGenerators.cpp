#include "battle/StageGenerators.h"
#include "battle/EnemyUtils.h"
#include "battle/FightPanel.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "data/GlobalValueUtils.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "framework/SettingUtils.h"
#include "player/Deeds.h"

COMPONENT(StageEnemyGenerator)
COMPONENT(BossGenerator)

// --- the road ---------------------------------------------------------------------------------------------------------

void StageEnemyGenerator::StartGenerate(int, int level)
{
    _metaStageInfo = StageUtils::GetMetaStageInfo(level);
    const EnemyUtils::Themes looks = EnemyUtils::FindStageEnemyThemeInfos(level);
    if (!_metaStageInfo || looks.empty())
        return;
    _respawnDelay = static_cast<float>(GlobalValueUtils::GetMetaValue("stageRespawnTime", 0));
    enemyInfo = std::make_shared<const MetaEnemyInfo>(EnemyUtils::FindEnemyInfo(level));
    Begin();
    const int count = _metaStageInfo->SpawnEnemyCount();
    SpawnCrowd(count, count / 3, [&](int i, Vec2 place) { SpawnEnemy(looks[static_cast<std::size_t>(i) % looks.size()], place); });
    ShowPanel();
}

void StageEnemyGenerator::SpawnEnemy(const MetaEnemyThemeInfo* look, Vec2 place)
{
    CreateEnemy({ .info = enemyInfo, .theme = look, .place = place, .onDeath = [this](EnemyControllerBase& enemy) {
                     Deeds::Report(Deed::EnemyKilled, enemy.metaEnemyThemeInfo->dataId);
                     Respawn(enemy.metaEnemyThemeInfo).Forget();
                 } });
}

// This one may appear beside the hero.
LifeTask StageEnemyGenerator::Respawn(const MetaEnemyThemeInfo* look)
{
    if (co_await GameTime::Delay(_respawnDelay, SpawnToken()) == Wait::Done)
        SpawnEnemy(look, GetRandomPosition());
}

int StageEnemyGenerator::NeededKillCount() const { return _metaStageInfo ? _metaStageInfo->RequiredKillCount() : 0; }
bool StageEnemyGenerator::IsCleared() const { return !IsPlayerDead() && killCount >= NeededKillCount() && GlobalValueUtils::IsStageBreak(); }

void StageEnemyGenerator::OnEnd(End end)
{
    if (end == End::Cleared)
        StageManager::Instance()->ChangeBossStage();
    else
        StageManager::Instance()->FailStage({ .delay = 2, .isStageDown = State<SettingUtils>().stageDownOn, .isPlayerDead = true });
}

void StageEnemyGenerator::RefreshPanel(FightPanel& panel) { panel.RefreshProcessGauge(0, killCount, NeededKillCount()); }

// --- the boss ---------------------------------------------------------------------------------------------------------

void BossGenerator::StartGenerate(int, int level)
{
    stage = StageUtils::GetMetaStageInfo(level);
    if (!stage)
        return;
    Begin(stage->BossTimeLimit());
    auto row = EnemyUtils::FindBossInfo(level);
    if (!row) // nobody comes, and the time runs out
        return;
    const MetaEnemyThemeInfo* look = EnemyUtils::FindEnemyThemeInfo(row->themeId);
    _boss = CreateEnemy(
        { .info = std::make_shared<const MetaEnemyInfo>(*std::move(row)), .theme = look, .place = { 2, 2 }, .rank = { .isStageBoss = true, .isBoss = true } });
    _bossMaxHp = _boss ? _boss->maxHp : 0;
    if (FightPanel* panel = FightPanel::Open())
        panel->InitProcessGauge(0, _bossMaxHp, _bossMaxHp);
    ShowPanel();
}

void BossGenerator::OnEnd(End end)
{
    if (end == End::Cleared)
        StageManager::Instance()->ClearStage();
    else
        StageManager::Instance()->FailStage({ .delay = 2, .isShowFailPopup = true, .isPlayerDead = end == End::PlayerDead });
}

void BossGenerator::RefreshPanel(FightPanel& panel)
{
    panel.SetGaugeDesc(0, Format(Text("main_ui_stage_boss_title"), stage->_chapter, stage->_stage));
    panel.RefreshProcessGauge(0, killCount == 0 && _boss ? _boss->hp.Get() : 0, _bossMaxHp);
}
