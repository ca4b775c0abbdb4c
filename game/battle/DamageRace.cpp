#include "battle/DamageRace.h"
#include "battle/FightPanel.h"
#include "battle/FighterLook.h"
#include "battle/HpBar.h"
#include "conquest/ConquestRanks.h"
#include "conquest/ConquestUtils.h"
#include "engine/AnimationController.h"
#include "engine/Collider.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "framework/RandomUtils.h"
#include <algorithm>
#include <limits>

COMPONENT(DamageRaceGenerator)
COMPONENT(DamageRaceBossController)

// --- the ladder -------------------------------------------------------------------------------------------------------

const MetaBossLevelInfo* BossLevels::FindReached(double dealAmount) const
{
    const MetaBossLevelInfo* reached = rows.empty() ? nullptr : rows.back();
    for (const MetaBossLevelInfo* row : rows)
        if (row->dealAmount <= dealAmount)
            reached = row;
    return reached;
}

const MetaBossLevelInfo* BossLevels::FindNext(const MetaBossLevelInfo& level) const { return FirstOf(rows, level.level + 1, &MetaBossLevelInfo::level); }

void DamageTally::Begin(BossLevels ladder, std::optional<double> best, bool isDefeats)
{
    *this = { .levels = std::move(ladder), .record = best, .isCountedInDefeats = isDefeats, .isRunning = true };
}

double DamageTally::BossAtk() const
{
    const MetaBossLevelInfo* level = levels.FindReached(DealAmount);
    return level ? level->atk : 0;
}

// --- the race ---------------------------------------------------------------------------------------------------------

void DamageRaceGenerator::SendFirst()
{
    const std::vector<Foe> foes = FindFoes();
    if (foes.empty())
        return;
    const Foe& boss = RandomUtils::PeekRandom(foes);
    CreateEnemy(
        { .info = boss.info, .theme = boss.theme, .place = run.spawnLocation, .rank = { .isBoss = true }, .atk = 0, .hp = std::numeric_limits<double>::max() });
}

void DamageRaceGenerator::EndRun(End end)
{
    DamageTally& tally = State<DamageTally>();
    tally.isRunning = false;
    run.End(tally.DealAmount, end == End::PlayerDead ? 2000 : 1000);
}

// Dragon and world boss pay each time; in forts and with the guild only what is better than before counts.
bool DamageRaceGenerator::LosesByRetreat() const
{
    const DamageTally& tally = State<DamageTally>();
    if (run.node)
        return tally.DealAmount > 0 && ConquestUtils::IsNewRecord(run.level, tally.DealAmount);
    return tally.DealAmount > (run.row->contentsType == ContentsType::GuildRaid ? tally.record.value_or(0) : 0);
}

void DamageRaceGenerator::RefreshPanel(FightPanel& panel)
{
    const DamageTally& tally = State<DamageTally>();
    panel.ShowDamage(tally.DealAmount, tally.record && tally.DealAmount > *tally.record);
    const MetaBossLevelInfo* level = tally.levels.FindReached(tally.DealAmount);
    if (!level)
        return;
    panel.SetGaugeDesc(0, tally.isCountedInDefeats ? Format(Text("guild_raid_defeat_count_2"), level->level - 1) : Format(Text("dungeon_level"), level->level));
    if (const MetaBossLevelInfo* next = tally.levels.FindNext(*level))
        panel.RefreshProcessGauge(0, next->dealAmount - tally.DealAmount, next->dealAmount - level->dealAmount);
    else
        panel.RefreshProcessGauge(0, 0, 0);
}

// --- the boss ---------------------------------------------------------------------------------------------------------

void DamageRaceBossController::SetInfo(EnemyRow info, const MetaEnemyThemeInfo* theme, double, double hp, Handler<CharacterController&> onDeath, EnemyRank rank)
{
    EnemyControllerBase::SetInfo(std::move(info), theme, State<DamageTally>().BossAtk(), hp, std::move(onDeath), rank);
}

void DamageRaceBossController::TakeDamage(double damage, CriticalType criticalType, AttackMethod atkMethod, ElementTypes elementTypes, Name dataId)
{
    if (State<DamageTally>().isRunning)
        EnemyControllerBase::TakeDamage(damage, criticalType, atkMethod, elementTypes, dataId);
}

void DamageRaceBossController::OnHurt(double damage)
{
    DamageTally& tally = State<DamageTally>();
    tally.DealAmount += damage;
    atk = tally.BossAtk();
}
