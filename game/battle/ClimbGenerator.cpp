#include "battle/ClimbGenerator.h"
#include "battle/EffectUtils.h"
#include "battle/FightPanel.h"
#include "conquest/ConquestRanks.h"
#include "conquest/ConquestUtils.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"

COMPONENT(ClimbGenerator)

static const Name arrival = "templates/effects/BossEnter";

void ClimbGenerator::SendFirst()
{
    hasCrowd = !run.node || run.node->contentsType == ConquestContentsType::LevelUp;
    hasBosses = !run.node || run.node->contentsType == ConquestContentsType::LevelUpBoss;
    foes = FindFoes();
    keepers.clear();
    ReachStage(run.node ? ConquestUtils::GetStartStage(run.node) : ContentsAbyssUtils::GetStartStage(run.Element()));
    if (foes.empty())
        return;
    if (hasCrowd)
        SpawnCrowd(crowdSize, nearCount, [this](int i, Vec2 place) { SendMob(foes[static_cast<std::size_t>(i) % foes.size()].theme, place); });
    if (hasBosses)
        SendBosses(false);
}

void ClimbGenerator::ReachStage(int next)
{
    mob = FindEnemy(next, false);
    if (!mob)
        return;
    stage = next;
    stageKills = 0;
    RestartClock();
}

// None beyond the last stage.
EnemyRow ClimbGenerator::FindEnemy(int ofStage, bool isBoss) const
{
    const auto enemy =
        run.node ? ConquestUtils::GetEnemyInfo(*run.node, run.weaknessTypes, ofStage, isBoss)
                 : ContentsAbyssUtils::GetEnemyInfo(run.Element(), ofStage, isBoss);
    return enemy ? std::make_shared<const MetaEnemyInfo>(*enemy) : nullptr;
}

// --- the crowd --------------------------------------------------------------------------------------------------------

void ClimbGenerator::SendMob(const MetaEnemyThemeInfo* theme, Vec2 place)
{
    CreateEnemy({ .info = mob, .theme = theme, .place = place, .onDeath = [this, theme](EnemyControllerBase&) { AfterMob(theme).Forget(); } });
}

LifeTask ClimbGenerator::AfterMob(const MetaEnemyThemeInfo* theme)
{
    if (!hasBosses && ++stageKills >= killsOfStage)
        ReachStage(stage + 1);
    if (co_await GameTime::Delay(RespawnSeconds(), SpawnToken()) == Wait::Done)
        SendMob(theme, GetRandomPosition());
}

// --- the bosses -------------------------------------------------------------------------------------------------------

void ClimbGenerator::SendBosses(bool isAnnounced)
{
    constexpr float shareOfGiant = 0.65f; // three at once leave room for each other and the hero
    const EnemyRow boss = FindEnemy(stage, true);
    FightPanel* panel = FightPanel::Open();
    keepers.clear();
    for (int i = 0; i < bossCount; i++) {
        const Foe& look = foes[static_cast<std::size_t>(i) % foes.size()];
        EnemyControllerBase* sent = CreateEnemy({ .info = boss,
            .theme = look.theme,
            .place = GetRandomPosition(),
            .rank = { .isStageBoss = true, .isBoss = true },
            .onDeath = [this](EnemyControllerBase&) { AfterBoss().Forget(); } });
        if (!sent)
            return;
        sent->SetCustomScaleRatio(shareOfGiant);
        keepers.push_back({ sent, sent->maxHp });
        if (panel)
            panel->InitProcessGauge(i, sent->maxHp, sent->maxHp);
        if (isAnnounced)
            EffectUtils::Show(arrival, sent->Object().Position());
    }
}

LifeTask ClimbGenerator::AfterBoss()
{
    if (Boss()) // one still stands
        co_return;
    ReachStage(stage + 1);
    if (co_await GameTime::Delay(1, SpawnToken()) == Wait::Done)
        SendBosses(true);
}

// --- the panel and the end --------------------------------------------------------------------------------------------

void ClimbGenerator::RefreshPanel(FightPanel& panel)
{
    panel.SetStage(Format(Text(run.node ? "contents_level" : "dungeon_abyss_level_2"), run.node ? stage : stage + 1));
    if (!hasBosses) {
        panel.SetGaugeDesc(0, Text("enemy_count") + " " + std::to_string(stageKills) + "/" + std::to_string(killsOfStage));
        panel.RefreshProcessGauge(0, stageKills, killsOfStage);
    }
    for (std::size_t i = 0; i < keepers.size(); i++) {
        panel.SetGaugeDesc(static_cast<int>(i), NameOf(foes[i % foes.size()]));
        panel.RefreshProcessGauge(static_cast<int>(i), keepers[i].boss ? keepers[i].boss->hp.Get() : 0, keepers[i].maxHp);
    }
}

// What counts is the stage that he came to.
void ClimbGenerator::EndRun(End end) { run.End(stage, end == End::PlayerDead ? 2000 : 1000); }

bool ClimbGenerator::LosesByRetreat() const
{
    return run.node ? ConquestUtils::IsNewRecord(run.level, stage) : stage > ContentsAbyssUtils::GetCurrentStage(run.Element());
}
