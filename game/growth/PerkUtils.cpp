/*
 * Works out perk levels, locks and points for the presets, and brings what the perks give into the
 * player's stats. Levels are stored for each preset and perk, while points are counted from
 * claimed missions less the price of those levels. TryLevelUp and TryResetPreset change levels,
 * ask for a save and then trigger RefreshPerkUI, on which the red dot is worked out again. Stats
 * come from PerkCache, which is filled at the game's start, at a new fight and when
 * ApplyPerkValuesToPlayerStat meets another preset.
 */
#include "growth/PerkUtils.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "data/GlobalValueUtils.h"
#include "data/TextUtils.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "growth/PaidReset.h"
#include "growth/PromotionMissionUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "start/GameStart.h"
#include <algorithm>
#include <map>

using Row = PerkUtils::Row;

SERVER_TABLE(PerkInfoManager)
static const StatSources::Fill source{ StatStep::Perks, &PerkUtils::ApplyPerkValuesToPlayerStat };
static const FightStarts::Fill newStage{ FightStart::Perks, &PerkUtils::RefreshPerkCache };
static const StartSteps::Fill start{ StartStep::Perks,
    +[]() -> Task<> {
        PerkUtils::RefreshPerkCache();
        co_return;
    } };

// --- the tree ---------------------------------------------------------------------------------------------------------

const Row* PerkUtils::FindMetaPerkInfo(int id) { return FirstOf(MetaInfoManager::metaPerkInfos, id, &Row::id); }
const Row* PerkUtils::FindMetaPerkInfoByDataId(Name dataId) { return FirstOf(MetaInfoManager::metaPerkInfos, dataId, &Row::dataId); }

// The map puts the steps in order. A step without perks gets no row, so a place in the result is
// stepIndex - 1 only if the steps have no gaps. Perks with a stepIndex of 0 or less are left out.
std::vector<std::vector<const Row*>> PerkUtils::GetPerkInfosGroupedByStep()
{
    std::map<int, std::vector<const Row*>> steps;
    for (const Row* row : MetaInfoManager::metaPerkInfos)
        if (row->stepIndex > 0)
            steps[row->stepIndex].push_back(row);
    std::vector<std::vector<const Row*>> rows;
    for (auto& [step, perks] : steps) {
        std::ranges::sort(perks, {}, &Row::slotIndex);
        rows.push_back(std::move(perks));
    }
    return rows;
}

std::vector<const Row*> PerkUtils::GetChildren(const Row& parent)
{
    std::vector<const Row*> children;
    for (const Row* row : MetaInfoManager::metaPerkInfos)
        if (std::ranges::find(row->requireMaxLevelPerkIds, parent.dataId) != row->requireMaxLevelPerkIds.end())
            children.push_back(row);
    return children;
}

// --- levels and locks -------------------------------------------------------------------------------------------------

int PerkUtils::GetSelectPerkPreset() { return PlayerUtils::GetPerkSelectPresetId(); }
int PerkUtils::GetSkillLevel(int presetId, int perkId)
{
    const PerkInfo* record = PerkInfoManager::Instance()->Find(presetId, perkId);
    return record ? record->perkLevel.Get() : 0;
}

// Visits stored records, not table rows: a perk never raised may have none, and one that was reset
// still has its record, at level 0.
template<class Visit>
static void ForEachOf(int presetId, Visit&& visit)
{
    for (const auto& [key, record] : PerkInfoManager::Instance()->CurrServerInfos())
        if (record->presetId == presetId)
            visit(*record);
}
int PerkUtils::GetPresetPerkLevelSum(int presetId)
{
    int sum = 0;
    ForEachOf(presetId, [&](const PerkInfo& record) { sum += record.perkLevel; });
    return sum;
}
bool PerkUtils::IsMaxLevel(const Row& row) { return GetSkillLevel(GetSelectPerkPreset(), row.id) >= row.maxLevel; }

// One perk needs only one of its parents, all others need all of theirs.
bool PerkUtils::LacksParents(const Row& row)
{
    // A parent id without a row never counts as being at its top, so it keeps a perk that needs
    // all its parents locked.
    const auto isAtTop = [](Name parent) {
        const Row* found = PerkUtils::FindMetaPerkInfoByDataId(parent);
        return found && PerkUtils::IsMaxLevel(*found);
    };
    // A copy, as the table must stay unchanged. Empty ids are dropped, so a row that lists nothing
    // else has no parents and isn't held back by them.
    std::vector<Name> parents = row.requireMaxLevelPerkIds;
    std::erase(parents, Name());
    return !parents.empty() && !(row.dataId == "perk_execute" ? std::ranges::any_of(parents, isAtTop) : std::ranges::all_of(parents, isAtTop));
}
static bool LacksLevels(const Row& row)
{
    return row.requirePerkLevelSum > 0 && PerkUtils::GetPresetPerkLevelSum(PerkUtils::GetSelectPerkPreset()) < row.requirePerkLevelSum;
}

bool PerkUtils::IsPerkLocked(const Row& row) { return LacksParents(row) || LacksLevels(row); }

// If both conditions fail, the level sum is the one shown, with the present and the needed number.
// An open perk gets an empty text.
std::string PerkUtils::GetLockText(const Row& row)
{
    if (LacksLevels(row))
        return Format(Text("perk_condition_totalPoints"), GetPresetPerkLevelSum(GetSelectPerkPreset()), row.requirePerkLevelSum);
    return LacksParents(row) ? Text("perk_condition_maxLv") : "";
}

void PerkUtils::ShowLockReason(const Row& row)
{
    if (IsPerkLocked(row))
        ToastPopup::CreatePopup(LacksParents(row) ? "perk_require_max_Level" : "perk_require_sum_Level").Forget();
}

// --- points -----------------------------------------------------------------------------------------------------------

// A mission counts once, however often it was claimed.
double PerkUtils::GetReceivedPerkPoint()
{
    double points = 0;
    for (const MetaPromotionMissionInfo* mission : MetaInfoManager::metaPromotionMissionInfos)
        if (PromotionMissionUtils::GetPromotionReceiveMissionCount(mission->id) > 0)
            for (const ItemAmount& reward : JoinAmounts(mission->rewardItemIds, mission->rewardItemAmounts))
                if (reward.itemId == ITEM_ID_PERK_POINT)
                    points += reward.amount;
    return points;
}
// Every level of a perk costs the same, so 3 levels at a price of 2 use 6. A record whose row
// isn't in the table uses nothing.
double PerkUtils::GetPresetUsedPoint(int presetId)
{
    double points = 0;
    ForEachOf(presetId, [&](const PerkInfo& record) {
        if (const Row* row = FindMetaPerkInfo(record.perkId))
            points += row->levelUpPrice * record.perkLevel;
    });
    return points;
}
// Each preset spends the whole sum for itself: of 10 received, 6 used in preset 1 leave 4 there,
// while an empty preset 2 still has 10.
double PerkUtils::GetRemainPerPoint(int presetId) { return GetReceivedPerkPoint() - GetPresetUsedPoint(presetId); }

// Asks what TryLevelUp asks, and also for some points, so that a perk with a price of 0 doesn't
// light the red dot when none are left. Null if nothing can be raised.
const Row* PerkUtils::FindNext()
{
    const double points = GetRemainPerPoint(GetSelectPerkPreset());
    return FirstOf(MetaInfoManager::metaPerkInfos,
        [points](const Row* row) { return points > 0 && points >= row->levelUpPrice && !IsMaxLevel(*row) && !IsPerkLocked(*row); });
}

namespace {
void RefreshRedDots()
{
    // The constructor adds the listeners. State keeps the object, so later calls of RefreshRedDots
    // don't add them again.
    struct Spending {
        Spending()
        {
            for (const EventName change : { EventName::RefreshPerkUI, EventName::RefreshStagePreset })
                EventUtils::AddEventListener(change, &RefreshRedDots);
        }
    };
    State<Spending>();
    RedDotUtils::ChangeValue(RedDotUtils::TRAINING_PERK, PerkUtils::FindNext());
}
const RedDotSources::Fill redDots{ RedDotSource::Perks, &RefreshRedDots };
}

// Lock, top and points are checked in this order, and the first that fails tells the player why.
// Only a null row is refused without a word.
bool PerkUtils::TryLevelUp(const Row* row)
{
    if (!row)
        return false;
    const int preset = GetSelectPerkPreset();
    if (IsPerkLocked(*row)) {
        ShowLockReason(*row);
        return false;
    }
    if (IsMaxLevel(*row))
        return ToastPopup::CreatePopup("max_level_msg").Forget(), false;
    if (GetRemainPerPoint(preset) < row->levelUpPrice)
        return ToastPopupWithImage::CreatePopupWithLackMsg(row->levelUpPriceId).Forget(), false;
    PerkInfo& record = PerkInfoManager::Instance()->FindOrAdd(preset, row->id);
    record.stepIndex = row->stepIndex;
    record.slotIndex = row->slotIndex;
    // This is also the payment: GetPresetUsedPoint counts the new level, so no points are taken
    // elsewhere. It has to come before RefreshPerkUI, whose listeners read the levels again.
    ++record.perkLevel;
    ServerSaveUtils::UpdateServerInfos("PerkLevelUp");
    EventUtils::TriggerEventListener(EventName::RefreshPerkUI);
    return true;
}

bool PerkUtils::TryResetPreset()
{
    // Fixed when the question is asked: if another preset comes into force before the answer, the
    // one he was asked about is still the one reset.
    const int preset = GetSelectPerkPreset();
    return AskForReset({ .question = "perk_reset_ask",
        .price = GlobalValueUtils::GetMetaValue("PerkResetDiaCost", 0),
        .hasLevels = [preset] { return GetPresetPerkLevelSum(preset) > 0; },
        .reset =
            [preset] {
                // The points come back with this alone, as levels of 0 use none. AskForReset has
                // taken the diamonds just before, since paysItself stays false.
                ForEachOf(preset, [](PerkInfo& record) { record.perkLevel = 0; });
                ServerSaveUtils::UpdateServerInfos("PerkLevelUp");
                EventUtils::TriggerEventListener(EventName::RefreshPerkUI);
            } });
}

std::string PerkUtils::GetPerkDescText(int presetId, const Row& row)
{
    const int level = GetSkillLevel(presetId, row.id);
    // Perks without a stat are described by their parameters. At level 0 those of level 1 are
    // used, with "Lv.1: " in front, and descIdMax serves there as well as at the top.
    if (!row.statId) {
        const Name text = level > 0 && level < row.maxLevel ? row.descId : row.descIdMax;
        const std::string desc = TextUtils::GetParamDesc(Text(text), row.levelParams, std::max(level, 1));
        return level > 0 ? desc : "Lv.1: " + desc; // what he would have
    }
    const ReinforceData& value = row.statReinforceData;
    // At level 2 of 5 the text below gets the values of levels 2 and 3; at 5 there is no next one,
    // so only the value of 5 is given.
    if (level >= row.maxLevel)
        return Format(Text(row.descIdMax), value.GetDisplayValue(level));
    return Format(Text(row.descId), value.GetDisplayValue(level), value.GetDisplayValue(level + 1));
}

// --- what they bring --------------------------------------------------------------------------------------------------

namespace {
struct PerkCache {
    std::vector<std::pair<StatId, double>> stats;
    int preset = 0; // whose they are; 0: none yet
    int buff = 0;   // rises with each buff of the attack speed: only the latest one ends it
};

// Say a buff of 10 s begins at 0 s as number 1 and another at 4 s as number 2. The first wakes at
// 10 s, sees that it isn't the latest and leaves the rate alone; the second ends it at 14 s.
Task<> BuffAttackSpeed(double seconds, float rate)
{
    const int mine = ++State<PerkCache>().buff;
    State<PlayerStats>().atkSpeedRate_byPerkBuffAttackSpd = rate;
    co_await GameTime::Delay(seconds);
    if (State<PerkCache>().buff == mine)
        State<PlayerStats>().atkSpeedRate_byPerkBuffAttackSpd = 0;
}

// Those that work in the fight itself: p(1) to p(5) are their parameters, 0 for a perk without a level.
struct FightPerk {
    const char* dataId;
    // Has to write its values when isOn is false too, or the effect of a former preset would
    // remain.
    void (*set)(PlayerStats& stats, const std::function<double(int)>& p, bool isOn);
    bool isUsedUp = false; // in a fight: each brings it once, whatever preset is chosen meanwhile
};
// Parameters are read by place, so a perk that has a level needs at least as many levelParams as
// its entry here asks for. A dataId without a row is passed over by Cache, and its values stay as
// they were.
constexpr FightPerk fightPerks[] = {
    { "perk_rangeEvasion", [](PlayerStats& stats, const auto& p, bool) { stats.dmgReduce_byPerkRangeEvasion = p(1); } },
    { "perk_lastStand", [](PlayerStats& stats, const auto& p, bool) { stats.dmgRatePerLostHp_byPerkLastStand = p(1); } },
    { "perk_buffAttackSpd",
        [](PlayerStats& stats, const auto& p, bool isOn) {
            if (isOn)
                BuffAttackSpeed(p(1), static_cast<float>(p(2))).Forget();
            else
                stats.atkSpeedRate_byPerkBuffAttackSpd = 0;
        },
        true },
    { "perk_buffPetSpd", [](PlayerStats& stats, const auto& p, bool) { stats.coolTimeRate_byPerkBuffPetSpd = p(1); } },
    { "perk_dmgReduce",
        [](PlayerStats& stats, const auto& p, bool) { stats.dmgReduce_byPerkDmgReduce = p(1), stats.dmgReduce_byPerkDmgReduceDungeon = p(2); } },
    { "perk_dmgBlock", [](PlayerStats& stats, const auto& p, bool) { stats.dmgBlockCount_byPerkDmgBlock = static_cast<int>(p(1)); }, true },
    { "perk_dmgImmune",
        [](PlayerStats& stats, const auto& p, bool isOn) {
            stats.dmgImmuneTime_byPerkDmgImmune = static_cast<float>(p(1)), stats.dmgImmuneAvailable_byPerkDmgImmune = isOn;
        },
        true },
    { "perk_execute", [](PlayerStats& stats, const auto& p, bool) { stats.executeHpThreshold_byPerkExecute = p(1) * 100; } },
    { "perk_healBasicAttackCount", [](PlayerStats& stats, const auto& p, bool) { stats.healBasicAttackCount_byPerkExecute = static_cast<int>(p(1)); } },
    { "perk_healCap", [](PlayerStats& stats, const auto& p, bool) { stats.healCapRate_byPerkHealCap = p(1); } },
};
}

// With isNewFight false, perks that are used up are left as they are, so a change of preset
// neither fills up the blocked hits nor starts the attack speed buff anew.
static void Cache(bool isNewFight)
{
    using namespace PerkUtils;
    PerkCache& cache = State<PerkCache>();
    const int preset = cache.preset = GetSelectPerkPreset();
    cache.stats.clear();
    for (const Row* row : MetaInfoManager::metaPerkInfos)
        if (const int level = GetSkillLevel(preset, row->id); level > 0 && row->statId)
            cache.stats.emplace_back(row->statId, row->statReinforceData.GetValue(level));
    for (const FightPerk& perk : fightPerks)
        if (const Row* row = FindMetaPerkInfoByDataId(perk.dataId); row && (isNewFight || !perk.isUsedUp)) {
            const int level = GetSkillLevel(preset, row->id);
            // p counts from 1 and levelParams from 0. At level 0 the parameters aren't touched,
            // and p gives 0 for each.
            perk.set(State<PlayerStats>(), [&](int parameter) { return level > 0 ? row->levelParams[parameter - 1].GetValue(level) : 0; }, level > 0);
        }
}

void PerkUtils::RefreshPerkCache() { Cache(true); }

// The preset can change between two calls, so it is compared each time. Levels raised or reset
// within the same preset don't show up in this comparison; they come in with RefreshPerkCache.
void PerkUtils::ApplyPerkValuesToPlayerStat()
{
    if (State<PerkCache>().preset != GetSelectPerkPreset())
        Cache(false);
    for (const auto& [stat, value] : State<PerkCache>().stats)
        PlayerStatUtils::AddStat(stat, value);
}
