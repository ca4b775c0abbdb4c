#include "mastery/AjitoResearchUtils.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "mastery/AjitoBuildUtils.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/GuideQuestUtils.h"
#include <algorithm>
#include <cmath>

SERVER_TABLE(AjitoResearchInfoManager)
SERVER_TABLE(AjitoResearchStatInfoManager)
static const StatSources::Fill source{ StatStep::Research, &AjitoResearchUtils::ApplyValuesToPlayerStat };

using Row = AjitoResearchUtils::Row;
static constexpr BuildType hall = BuildType::Research;

// --- researches -------------------------------------------------------------------------------------------------------

std::vector<const Row*> AjitoResearchUtils::GetMetaResearchInfos(const std::string& tabKey)
{
    constexpr int TAB_ONCE = 1, TAB_REPEAT = 2;
    const int tab = tabKey == "repeat" ? TAB_REPEAT : TAB_ONCE;
    std::vector<const Row*> rows;
    std::ranges::copy_if(MetaInfoManager::metaAjitoResearchInfos, std::back_inserter(rows), [tab](const Row* row) { return row->tab == tab; });
    std::ranges::stable_sort(rows, {}, &Row::order);
    return rows;
}
const Row* AjitoResearchUtils::FindMetaResearchInfo(int researchId) { return FirstOf(MetaInfoManager::metaAjitoResearchInfos, researchId, &Row::id); }
int AjitoResearchUtils::GetResearchLevel(const Row& row)
{
    const AjitoResearchStatInfo* record = AjitoResearchStatInfoManager::Instance()->Find(row.id);
    return record ? record->research_level.Get() : 0;
}
int AjitoResearchUtils::GetMaxLevel(const Row& row) { return row.maxLevel + AjitoBuildUtils::GetBuildingLevel(hall) * row.maxLevelBonusPerResearchLevel; }
bool AjitoResearchUtils::IsMaxLevel(const Row& row) { return GetResearchLevel(row) >= GetMaxLevel(row); }
bool AjitoResearchUtils::IsUnlocked(const Row& row) { return AjitoBuildUtils::GetBuildingLevel(hall) >= row.needResearchLevel; }
double AjitoResearchUtils::GetPriceAmount(const Row& row) { return row.priceReinforceData.GetValue(GetResearchLevel(row)); }
int AjitoResearchUtils::GetRequiredSeconds(const Row& row)
{
    const MetaAjitoResearchTimeInfo* time = MetaAjitoResearchTimeInfoUtils::FindInfo(row.researchTimeId, GetResearchLevel(row) + 1);
    const double speed = 1 + PlayerStatUtils::GetResearchAccelerate();
    return time ? static_cast<int>(std::ceil(time->levelUpSeconds / (speed > 0 ? speed : 1))) : 0;
}
bool AjitoResearchUtils::IsResearchBuildingAvailable()
{
    const ServerAjitoBuildInfo* building = AjitoBuildUtils::GetAjitoBuildServerInfo(hall);
    return building && building->level >= 1 && !building->is_level_up_start;
}

// --- slots ------------------------------------------------------------------------------------------------------------

static bool IsAnySlot(bool (*is)(const AjitoResearchInfo*)) { return is(AjitoResearchUtils::GetSlotInfo(0)) || is(AjitoResearchUtils::GetSlotInfo(1)); }
const AjitoResearchInfo* AjitoResearchUtils::GetSlotInfo(int slotIndex) { return AjitoResearchInfoManager::Instance()->Find(hall, slotIndex); }
bool AjitoResearchUtils::IsSlotUnlocked(int slotIndex) { return slotIndex == 0 || PlayerStatUtils::GetResearchSlotCount() >= slotIndex; }
bool AjitoResearchUtils::IsEmptySlot(const AjitoResearchInfo* slot) { return !slot || slot->research_index == 0; }
bool AjitoResearchUtils::IsResearching(const AjitoResearchInfo* slot) { return !IsEmptySlot(slot) && GameUtils::GetKstTime() < slot->endTime; }
bool AjitoResearchUtils::CanComplete(const AjitoResearchInfo* slot) { return !IsEmptySlot(slot) && GameUtils::GetKstTime() >= slot->endTime; }
int AjitoResearchUtils::FindSlotIndexByResearch(int researchId)
{
    for (int slot = 0; slot < RESEARCH_SLOT_COUNT; slot++)
        if (!IsEmptySlot(GetSlotInfo(slot)) && GetSlotInfo(slot)->research_index == researchId)
            return slot;
    return -1;
}
bool AjitoResearchUtils::HasResearchInProgress()
{
    return IsAnySlot(+[](const AjitoResearchInfo* slot) { return !IsEmptySlot(slot); });
}
bool AjitoResearchUtils::HasCompletableResearch() { return IsAnySlot(&CanComplete); }
AjitoResearchUtils::Progress AjitoResearchUtils::GetProgress(const AjitoResearchInfo& slot)
{
    const Row* row = FindMetaResearchInfo(slot.research_index);
    const int left = std::max(0, static_cast<int>((slot.endTime - GameUtils::GetKstTime()).WholeSeconds()));
    const int required = row ? GetRequiredSeconds(*row) : 0;
    const int all = std::max(1, required > 0 ? required : static_cast<int>((slot.endTime - slot.startTime).WholeSeconds()));
    return { left, all };
}
int AjitoResearchUtils::GetReduceSeconds(Name itemId) { return itemId == ITEM_ID_RESEARCH_TIME_3600 ? 3600 : 300; }

// --- what the player does ---------------------------------------------------------------------------------------------

static bool Refuse(const std::string& why) { return ToastPopup::CreatePopup(why, { ToastPlace::inHideout }).Forget(), false; }
static bool RefuseFor(Name lacking) { return ToastPopupWithImage::CreatePopupWithLackMsg(lacking, { ToastPlace::inHideout }).Forget(), false; }
static bool Changed(const char* saveReason)
{
    AjitoBuildUtils::RefreshRedDot();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshAjitoResearch); // after the hero's values, of which slots and times are some
    ServerSaveUtils::UpdateServerInfos(saveReason);
    return true;
}

static int FindEmptySlotIndex() // -1: none
{
    for (int slot = 0; slot < AjitoResearchUtils::RESEARCH_SLOT_COUNT; slot++)
        if (AjitoResearchUtils::IsSlotUnlocked(slot) && AjitoResearchUtils::IsEmptySlot(AjitoResearchUtils::GetSlotInfo(slot)))
            return slot;
    return -1;
}

AjitoResearchUtils::StartCheck AjitoResearchUtils::CanStartResearch(const Row& row)
{
    if (!IsResearchBuildingAvailable())
        return StartCheck::NoHall;
    if (!IsUnlocked(row))
        return StartCheck::Locked;
    if (IsMaxLevel(row))
        return StartCheck::Full;
    if (FindSlotIndexByResearch(row.id) >= 0)
        return StartCheck::Running;
    if (FindEmptySlotIndex() < 0)
        return StartCheck::NoDesk;
    return ItemUtils::HasItem(row.priceId, GetPriceAmount(row)) ? StartCheck::Allowed : StartCheck::TooDear;
}

PlayerStatUtils::StatChanges AjitoResearchUtils::ExpectChanges(const Row& row)
{
    const int level = GetResearchLevel(row);
    return { { row.statId, row.statReinforceData.GetValue(level + 1) - row.statReinforceData.GetValue(level) } };
}

template<class Is>
static const Row* FindStrongest(Is is)
{
    const bool isForLevels = GuideQuestUtils::IsAskedFor(GuideQuestType::levelUp);
    const auto strength = [&](const Row* row) {
        const PlayerStatUtils::StatChanges changes = AjitoResearchUtils::ExpectChanges(*row);
        const double ofLevels = isForLevels && row->statId.Key() == "gainBonusRate_exp_research" ? 1.01 : 1;
        return is(*row) ? PlayerStatUtils::CompareCombatPoint(&changes, nullptr) * ofLevels : 0;
    };
    return BestOf(MetaInfoManager::metaAjitoResearchInfos, strength).value_or(nullptr);
}
const Row* AjitoResearchUtils::FindNext()
{
    return FindStrongest([](const Row& row) { return IsUnlocked(row) && !IsMaxLevel(row); });
}
const Row* AjitoResearchUtils::FindToStart()
{
    constexpr int tooLong = 3600; // seconds without a research
    using namespace AjitoBuildUtils;
    const bool isHallNext = IsHallCheap() || (CanStartLevelUp(hall) && LeavesResearch(hall));
    if (isHallNext && CurrentRow(hall)->levelUpSeconds < tooLong)
        return nullptr; // it opens more of them, and can't rise while one is under way
    const auto canStart = [](const Row& row) { return CanStartResearch(row) == StartCheck::Allowed; };
    const Row* next = FindStrongest([=](const Row& row) { return canStart(row) || CanStartResearch(row) == StartCheck::TooDear; });
    if (!next || canStart(*next))
        return next;
    constexpr double hardlyFelt = 0.1; // he saves up for it, and begins only what costs so little beside it
    const auto cheapness = [=](const Row* row) {
        const double price = GetPriceAmount(*row);
        return canStart(*row) && price <= hardlyFelt * GetPriceAmount(*next) ? 1 / price : 0;
    };
    return BestOf(MetaInfoManager::metaAjitoResearchInfos, cheapness).value_or(nullptr);
}

std::optional<AjitoResearchUtils::Hourglass> AjitoResearchUtils::FindHourglass()
{
    for (int slot = 0; slot < RESEARCH_SLOT_COUNT; slot++) {
        if (!IsResearching(GetSlotInfo(slot)))
            continue;
        const int left = GetProgress(*GetSlotInfo(slot)).left;
        double rest = left;
        std::optional<Hourglass> first;
        for (const Name itemId : { ITEM_ID_RESEARCH_TIME_3600, ITEM_ID_RESEARCH_TIME_300 }) {
            const int seconds = GetReduceSeconds(itemId);
            const double used = std::min(ItemUtils::GetItemAmount(itemId), std::floor(rest / seconds));
            if (used >= 1 && !first)
                first = { slot, itemId };
            rest -= used * seconds;
        }
        if (first && rest < GetReduceSeconds(ITEM_ID_RESEARCH_TIME_300))
            return first;
    }
    return {};
}

bool AjitoResearchUtils::StartResearch(const Row& row)
{
    switch (CanStartResearch(row)) {
    case StartCheck::Allowed: break;
    case StartCheck::NoHall: return Refuse("ajito_research_cannot_construct");
    case StartCheck::Locked: return Refuse(Format(Text("ajito_research_need_level_alert"), row.needResearchLevel));
    case StartCheck::Full: return Refuse("ajito_research_max_level_alert");
    case StartCheck::Running: return Refuse("ajito_research_already_alert");
    case StartCheck::NoDesk: return Refuse("ajito_research_slot_full_alert");
    case StartCheck::TooDear: return RefuseFor(row.priceId);
    }
    const double price = GetPriceAmount(row);
    AjitoResearchInfo& slot = AjitoResearchInfoManager::Instance()->FindOrAdd(hall, FindEmptySlotIndex());
    slot.research_index = row.id;
    slot.startTime = GameUtils::GetKstTime();
    slot.endTime = slot.startTime + TimeSpan::Seconds(GetRequiredSeconds(row));
    ItemUtils::AddItemWithEvent(row.priceId, -price);
    return Changed("AjitoResearchStart");
}

bool AjitoResearchUtils::ReduceResearchTime(int slotIndex, Name itemId)
{
    AjitoResearchInfo* slot = AjitoResearchInfoManager::Instance()->Find(hall, slotIndex);
    if (!IsResearching(slot))
        return false;
    if (!ItemUtils::HasItem(itemId))
        return RefuseFor(itemId);
    ItemUtils::AddItemWithEvent(itemId, -1);
    slot->endTime = slot->endTime - TimeSpan::Seconds(GetReduceSeconds(itemId));
    return Changed("AjitoResearchTimeReduce");
}

bool AjitoResearchUtils::CompleteResearch(int slotIndex)
{
    AjitoResearchInfo* slot = AjitoResearchInfoManager::Instance()->Find(hall, slotIndex);
    if (!CanComplete(slot))
        return false;
    const Row* row = FindMetaResearchInfo(slot->research_index);
    slot->research_index = 0;
    slot->startTime = slot->endTime = DateTime::Of(1970, 1, 1);
    if (row)
        ++AjitoResearchStatInfoManager::Instance()->FindOrAdd(row->id).research_level;
    Deeds::Report(Deed::HideoutRewarded);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    return Changed("AjitoResearchComplete");
}

bool AjitoResearchUtils::CheckCanStartBuildingLevelUp() { return !HasResearchInProgress() || Refuse("ajito_research_cannot_research"); }

void AjitoResearchUtils::ApplyValuesToPlayerStat()
{
    for (const Row* row : MetaInfoManager::metaAjitoResearchInfos)
        if (const int level = GetResearchLevel(*row))
            PlayerStatUtils::AddStat(row->statId, row->statReinforceData.GetValue(level));
}
