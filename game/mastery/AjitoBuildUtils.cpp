#include "mastery/AjitoBuildUtils.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageUtils.h"
#include "device/LocalPushManager.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GlobalTimer.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/SoundManager.h"
#include "mastery/AjitoResearchUtils.h"
#include "network/GrowthRequests.h"
#include "network/NetworkAPI.h"
#include "network/ServerUtils.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/QuestGoals.h"
#include "player/RewardUtils.h"
#include "player/ServerInfo.h"
#include "quests/GuideQuestUtils.h"
#include <algorithm>
#include <cmath>

using namespace AjitoBuildUtils;

namespace {
struct Hideout {
    std::vector<Building> buildings;
};

void ReadBuildings(const Json& reply)
{
    if (reply["buildInfos"].IsMissing())
        return;
    auto& buildings = State<Hideout>().buildings;
    buildings.clear();
    for (const Json& row : reply["buildInfos"].Items())
        ForEachField(buildings.emplace_back(), [&](std::string_view column, auto& field) { RecordField::Read(row, column, field); });
}
const AllDataReaders::Fill reader{ AllDataReader::Hideout, &ReadBuildings };
const RedDotSources::Fill redDots{ RedDotSource::HideoutBuildings, &RefreshRedDot };
const QuestGoals::Fill goals[] = { { GuideQuestType::getItem_building, &CountedSinceQuest },
    { GuideQuestType::levelUp_bulidng, +[](const MetaGuideQuestInfo&) -> double { return GetBuildingLevel(BuildType::CommandCenter) >= 2; } } };

bool MakesSomething(const Row& row) { return !row.minuteRewardIds.empty() && row.maxRewardMinutes > 0; }
const Row& RowOf(const Building& building)
{
    static const Row none; // the tables have dropped it
    const Row* row = FindMetaAjitoBuildInfo(building.buildType, building.level);
    return row ? *row : none;
}
double WholePieces(double amount) { return std::floor(amount + 1e-6); } // ten tenths are a whole one
}

// --- which there are --------------------------------------------------------------------------------------------------

const std::vector<Building>& AjitoBuildUtils::ServerAjitoBuildInfos() { return State<Hideout>().buildings; }
const Building* AjitoBuildUtils::GetAjitoBuildServerInfo(BuildType buildType)
{
    const auto found = std::ranges::find(ServerAjitoBuildInfos(), buildType, &Building::buildType);
    return found == ServerAjitoBuildInfos().end() ? nullptr : &*found;
}
int AjitoBuildUtils::GetBuildingLevel(BuildType buildType)
{
    const Building* building = GetAjitoBuildServerInfo(buildType);
    return building ? building->level : 0;
}
const Row* AjitoBuildUtils::FindMetaAjitoBuildInfo(BuildType buildType, int level)
{
    const auto rows = MetaInfoManager::metaAjitoBuildInfos.Find(buildType);
    return level >= 0 && level < static_cast<int>(rows.Count()) ? rows[static_cast<std::size_t>(level)] : nullptr;
}
const Row* AjitoBuildUtils::CurrentRow(BuildType buildType) { return FindMetaAjitoBuildInfo(buildType, GetBuildingLevel(buildType)); }
int AjitoBuildUtils::GetMaxLevel(BuildType buildType)
{
    const auto rows = MetaInfoManager::metaAjitoBuildInfos.Find(buildType);
    return rows.IsEmpty() ? 0 : rows[rows.Count() - 1]->level;
}
bool AjitoBuildUtils::IsStageUnlock(const Row& row) { return StageUtils::GetCurrentStageHighLevel() >= row.requireStage; }
Name AjitoBuildUtils::GetBuildingTypeImagePath(BuildType buildType) { return "pictures/hideout/" + EnumName(buildType); }

// --- rising -----------------------------------------------------------------------------------------------------------

bool AjitoBuildUtils::IsMaxLevel(const Building* building) { return building && building->level >= GetMaxLevel(building->buildType); }
DateTime AjitoBuildUtils::IsConstructionCompleteTime(const Building& building)
{
    return building.level_up_start_time + TimeSpan::Seconds(RowOf(building).levelUpSeconds);
}
Name AjitoBuildUtils::FindMissingPrice(const Row& row)
{
    for (const ItemAmount& price : JoinAmounts(row.levelUpPriceIds, row.levelUpPriceAmounts))
        if (!ItemUtils::HasItem(price.itemId, price.amount))
            return price.itemId;
    return {};
}
bool AjitoBuildUtils::CanStartLevelUp(BuildType buildType)
{
    const std::string_view state = ComputeBuildingState(GetAjitoBuildServerInfo(buildType));
    const bool isBusy = buildType == BuildType::Research && AjitoResearchUtils::HasResearchInProgress();
    return state == "LevelUpStart" && !isBusy && !FindMissingPrice(*CurrentRow(buildType)) && IsStageUnlock(*CurrentRow(buildType));
}
bool AjitoBuildUtils::IsBuildEnd(const Building* building)
{
    return building && building->is_level_up_start && GameUtils::GetKstTime() >= IsConstructionCompleteTime(*building);
}
const char* AjitoBuildUtils::ComputeBuildingState(const Building* building)
{
    if (!building)
        return "BuildingEmpty";
    if (IsMaxLevel(building))
        return "MaxLevel";
    if (!building->is_level_up_start)
        return "LevelUpStart";
    return IsBuildEnd(building) ? "LevelUp" : "Leveling";
}

std::optional<FastPrice> AjitoBuildUtils::ComputeFastPrice(const Building& building, DateTime now)
{
    return HideoutRules::ComputeFastPrice(RowOf(building), building.level_up_start_time, now);
}

std::string AjitoBuildUtils::GetLevelUpTimeText(int seconds)
{
    return seconds < 3600 ? Format(Text("sleepPopup_durationTime_m_s"), seconds / 60, seconds % 60)
                          : Format(Text("sleepPopup_durationTime_h_m"), seconds / 3600, seconds % 3600 / 60);
}

// --- storing ----------------------------------------------------------------------------------------------------------

int AjitoBuildUtils::GetRewardSecond(const Building& building)
{
    const std::int64_t full = RowOf(building).maxRewardMinutes * std::int64_t{ 60 };
    return static_cast<int>(std::clamp<std::int64_t>((GameUtils::GetKstTime() - building.last_reward_time).WholeSeconds(), 0, full));
}
int AjitoBuildUtils::GetRewardMinutes(const Building& building) { return GetRewardSecond(building) / 60; }
bool AjitoBuildUtils::IsMaxReward(const Building& building)
{
    return MakesSomething(RowOf(building)) && GetRewardMinutes(building) >= RowOf(building).maxRewardMinutes;
}
DateTime AjitoBuildUtils::IsMaxRewardTime(const Building& building)
{
    return building.last_reward_time + TimeSpan{ RowOf(building).maxRewardMinutes * TimeSpan::minute };
}

// Minutes after which there is something to collect. None: never.
static std::optional<int> FindFirstMinutes(const Building& building)
{
    constexpr int REWARD_DEFAULT_MIN_TIME = 1, REWARD_ARTIFACT_MINE_MIN_TIME = 10, REWARD_LIGHTHOUSE_MINE_MIN_TIME = 10;
    const Row &row = RowOf(building), *first = FindMetaAjitoBuildInfo(building.buildType, 0);
    const bool isMine = building.buildType == BuildType::ArtifactMine, isLightHouse = building.buildType == BuildType::LightHouse;
    const auto isMade = [&](int minutes) {
        return std::ranges::any_of(row.minuteRewardAmounts, [=](double amount) { return WholePieces(amount * minutes) >= 1; });
    };
    if (!first || !IsStageUnlock(*first) || !isMade(row.maxRewardMinutes))
        return {};
    int minutes = isMine ? REWARD_ARTIFACT_MINE_MIN_TIME : isLightHouse ? REWARD_LIGHTHOUSE_MINE_MIN_TIME : REWARD_DEFAULT_MIN_TIME;
    while (!isMade(minutes))
        minutes++;
    return minutes;
}
bool AjitoBuildUtils::CanReceiveReward(const Building* building)
{
    const auto minutes = building ? FindFirstMinutes(*building) : std::nullopt;
    return minutes && GetRewardMinutes(*building) >= *minutes;
}
std::optional<DateTime> AjitoBuildUtils::FindNextRewardTime()
{
    std::optional<DateTime> next;
    for (const Building& building : ServerAjitoBuildInfos())
        if (const auto minutes = FindFirstMinutes(building)) {
            const DateTime time = building.last_reward_time + TimeSpan{ *minutes * TimeSpan::minute };
            next = std::min(next.value_or(time), time);
        }
    return next;
}

// What the bag adds by itself, it adds to gold and experience only.
static double WithBonus(Name item, double amount, double buildingRate)
{
    return amount * buildingRate * (item == ItemUtils::ITEM_ID_OFFERING_ENHANCE ? PlayerStatUtils::GainBonusRateOfferingEnhance.ComputeValue() : 1);
}
static ItemAmounts RewardsOf(const Row& row, double (*count)(double amountAMinute, int minutes), int minutes)
{
    const double rate = PlayerStatUtils::ComputeBuildingRewardBonusRate(row.buildType);
    ItemAmounts rewards = JoinAmounts(row.minuteRewardIds, row.minuteRewardAmounts);
    for (ItemAmount& item : rewards)
        item.amount = ItemUtils::WithGainRate(item.itemId, WithBonus(item.itemId, count(item.amount, minutes), rate));
    return rewards;
}
ItemAmounts AjitoBuildUtils::ComputeHourRewards(const Row& row)
{
    return RewardsOf(row, +[](double amount, int minutes) { return amount * minutes; }, 60);
}
ItemAmounts AjitoBuildUtils::ComputeStoredRewards(const Building& building)
{
    return RewardsOf(RowOf(building), +[](double amount, int minutes) { return WholePieces(amount * minutes); }, GetRewardMinutes(building));
}

// --- the server's part ------------------------------------------------------------------------------------------------

static void TellAll()
{
    RefreshRedDot();
    LocalPushManager::ScheduleAll();
    EventUtils::TriggerEventListener(EventName::RefreshAjitoBuildReward);
    EventUtils::TriggerEventListener(EventName::RefreshAjitoBuild);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshGuideQuest);
}

// One save carries all of it at once: the server has begun the stores anew.
static void Settle(const ItemAmounts& made, const ItemAmounts& prices, const char* saveReason)
{
    ItemAmounts goods, shown;
    for (const ItemAmount& item : made)
        if (item.amount > 0) {
            AddAmount(goods, item);
            AddAmount(shown, { item.itemId, ItemUtils::WithGainRate(item.itemId, item.amount) });
        }
    for (const ItemAmount& price : prices)
        goods.push_back({ price.itemId, -price.amount });
    RewardUtils::Add(goods, saveReason);
    TellAll();
    GainItemPopup::CreatePopup(shown).Forget();
}
static ItemAmounts MadeBy(BuildType buildType, const Json& amounts)
{
    ItemAmounts made;
    for (const auto& [item, amount] : amounts.Members())
        made.push_back({ item, WithBonus(item, amount.Number(), PlayerStatUtils::ComputeBuildingRewardBonusRate(buildType)) });
    return made;
}

// Takes the buildings out of a reply, and what else the caller wants of it.
static OnReply Reading(Json& returnValue)
{
    return [&returnValue](const NetworkReturnObject& reply) {
        if (!reply.isSuccess)
            return;
        ReadBuildings(reply.returnValue);
        returnValue = reply.returnValue;
    };
}

Task<> AjitoBuildUtils::CreateUnlockedBuildings()
{
    Json reply;
    for (const auto& [name, buildType] : EnumValues<BuildType>()) {
        const Row* first = FindMetaAjitoBuildInfo(buildType, 0);
        if (!first || !IsStageUnlock(*first) || GetAjitoBuildServerInfo(buildType))
            continue;
        if (!co_await NetworkAPI::AddBuildingLevel(buildType, false, Reading(reply)))
            co_return; // the next opening asks again
        TellAll();
    }
}

// And says why.
static bool RefusesLevelUp(const Row& row)
{
    if (row.buildType == BuildType::Research && !AjitoResearchUtils::CheckCanStartBuildingLevelUp())
        return true;
    if (const Name missing = FindMissingPrice(row))
        return ToastPopupWithImage::CreatePopupWithLackMsg(missing, { ToastPlace::inHideout }).Forget(), true;
    if (!IsStageUnlock(row)) {
        const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(row.requireStage);
        return ToastPopup::CreatePopup(Format(Text("ajito_build_condition_alert"), stage->_chapter, stage->_stage), { ToastPlace::inHideout }).Forget(), true;
    }
    return false;
}
Task<bool> AjitoBuildUtils::StartLevelUp(BuildType buildType)
{
    const Row* row = CurrentRow(buildType);
    Json reply;
    if (!row || RefusesLevelUp(*row) || !co_await NetworkAPI::SetBuildingLevelUp(buildType, Reading(reply)))
        co_return false;
    Settle({}, JoinAmounts(row->levelUpPriceIds, row->levelUpPriceAmounts), "AjitoBuildStart");
    co_return true;
}

// Whoever pays while the last second runs out pays nothing.
Task<bool> AjitoBuildUtils::AddBuildingLevel(BuildType buildType, Finish finish)
{
    const Building* building = GetAjitoBuildServerInfo(buildType);
    if (!building)
        co_return false;
    const Row* row = CurrentRow(buildType);
    const auto price = finish == Finish::Paid ? ComputeFastPrice(*building, GameUtils::GetKstTime()) : std::nullopt;
    Json reply;
    if (!co_await NetworkAPI::AddBuildingLevel(buildType, price.has_value(), Reading(reply)))
        co_return false;
    if (!price)
        Deeds::Report(Deed::HideoutRewarded);
    SoundManager::PlayUI("Sfx_UI_AjitoBuildComplete");
    const Json& told = reply["fastLevelUpPrice"]; // by the server's clock
    const ItemAmounts paid = price ? ItemAmounts{ { row->fastLevelUpPriceId, told.IsMissing() ? price->amount : told.Number() } } : ItemAmounts{};
    Settle(MadeBy(buildType, reply["rewardAmounts"]), paid, price ? "AjitoBuildFastComplete" : "AjitoReward");
    ToastPopup::CreatePopup("ajito_build_complete_alert", { .place = ToastPlace::inHideout, .isDone = true }).Forget();
    co_return true;
}

Task<bool> AjitoBuildUtils::GetBuildingReward(BuildType buildType)
{
    Json reply;
    if (!CanReceiveReward(GetAjitoBuildServerInfo(buildType)) || !co_await NetworkAPI::GetBuildingReward(buildType, Reading(reply)))
        co_return false;
    Deeds::Report(Deed::HideoutRewarded);
    Settle(MadeBy(buildType, reply["rewardAmounts"]), {}, "AjitoReward");
    co_return true;
}

// The rate is that of the first building which makes the thing.
static double GetRewardBonusRateByItemId(Name item)
{
    const auto makes = [item](const Building& building) { return std::ranges::count(RowOf(building).minuteRewardIds, item) > 0; };
    const auto maker = std::ranges::find_if(ServerAjitoBuildInfos(), makes);
    return maker == ServerAjitoBuildInfos().end() ? 1 : PlayerStatUtils::ComputeBuildingRewardBonusRate(maker->buildType);
}
Task<bool> AjitoBuildUtils::GetAllBuildingReward()
{
    if (!std::ranges::any_of(ServerAjitoBuildInfos(), [](const Building& building) { return CanReceiveReward(&building); }))
        co_return ToastPopup::CreatePopup("cant_ajito_build_reward").Forget(), false;
    Json reply;
    if (!co_await NetworkAPI::GetAllBuildingReward(Reading(reply)))
        co_return false;
    const auto ids = ServerUtils::GetStringList(reply, "rewardIds");
    const auto amounts = ServerUtils::GetDoubleList(reply, "rewardAmounts");
    ItemAmounts made;
    for (std::size_t i = 0; ids && amounts && i < std::min(ids->size(), amounts->size()); i++)
        made.push_back({ (*ids)[i], WithBonus((*ids)[i], (*amounts)[i], GetRewardBonusRateByItemId((*ids)[i])) });
    Deeds::Report(Deed::HideoutRewarded);
    Settle(made, {}, "AjitoReward");
    co_return true;
}

// --- what helps next --------------------------------------------------------------------------------------------------

bool AjitoBuildUtils::IsHallCheap()
{
    constexpr double hardlyMore = 1.5;
    const Row* row = CurrentRow(BuildType::Research);
    const MetaAjitoResearchInfo* next = AjitoResearchUtils::FindNext();
    return next && !IsMaxLevel(GetAjitoBuildServerInfo(BuildType::Research)) && IsStageUnlock(*row)
        && row->levelUpPriceAmounts[0] <= hardlyMore * AjitoResearchUtils::GetPriceAmount(*next);
}
static bool EarnsItsPrice(BuildType buildType) // soon, as the main hall: it makes what all levels cost
{
    constexpr double week = 7 * 24 * 60; // minutes
    const Row &now = *CurrentRow(buildType), *next = FindMetaAjitoBuildInfo(buildType, now.level + 1);
    const auto makes = [&](const Row& row) {
        const ItemAmounts made = JoinAmounts(row.minuteRewardIds, row.minuteRewardAmounts);
        const auto found = std::ranges::find(made, now.levelUpPriceIds[0], &ItemAmount::itemId);
        return found == made.end() ? 0 : found->amount * week;
    };
    return next && makes(*next) - makes(now) >= now.levelUpPriceAmounts[0];
}
bool AjitoBuildUtils::LeavesResearch(BuildType buildType)
{
    if (EarnsItsPrice(buildType) || (buildType == BuildType::Research && IsHallCheap()))
        return true;
    const Row& row = *CurrentRow(buildType);
    const MetaAjitoResearchInfo* next = AjitoResearchUtils::FindNext();
    const int researches = GuideQuestUtils::AreQuestsClose() ? 1 : 2; // later scrolls come more slowly than researches end
    const double kept = next && next->priceId == row.levelUpPriceIds[0] ? researches * AjitoResearchUtils::GetPriceAmount(*next) : 0;
    return ItemUtils::HasItem(row.levelUpPriceIds[0], row.levelUpPriceAmounts[0] + kept);
}
bool AjitoBuildUtils::IsWorthRaising(BuildType buildType)
{
    return CanStartLevelUp(buildType) && LeavesResearch(buildType) && (buildType != BuildType::Research || !AjitoResearchUtils::FindToStart());
}
std::optional<BuildType> AjitoBuildUtils::FindToRaise()
{
    if (IsWorthRaising(BuildType::Research))
        return BuildType::Research;
    std::optional<BuildType> cheapest;
    const auto price = [](BuildType buildType) { return CurrentRow(buildType)->levelUpPriceAmounts[0]; };
    for (const auto& [name, buildType] : EnumValues<BuildType>())
        if (IsWorthRaising(buildType) && (!cheapest || price(buildType) < price(*cheapest)))
            cheapest = buildType;
    return cheapest;
}

std::optional<BuildType> AjitoBuildUtils::FindToVisit()
{
    const auto built = std::ranges::find_if(ServerAjitoBuildInfos(), [](const Building& building) { return IsBuildEnd(&building); });
    if (built != ServerAjitoBuildInfos().end())
        return built->buildType;
    if (IsWorthRaising(BuildType::CommandCenter) && EarnsItsPrice(BuildType::CommandCenter))
        return BuildType::CommandCenter;
    return AjitoResearchUtils::HasCompletableResearch() || AjitoResearchUtils::FindToStart() || AjitoResearchUtils::FindHourglass()
             ? BuildType::Research
             : FindToRaise();
}

// --- red dots and alarms ----------------------------------------------------------------------------------------------

void AjitoBuildUtils::RefreshRedDot()
{
    GlobalTimer& timers = *GlobalTimer::Instance();
    bool isAnyBuilt = false, isAnyFull = false;
    for (const Building& building : ServerAjitoBuildInfos()) {
        const std::string number = std::to_string(static_cast<int>(building.buildType));
        const bool isBuilt = IsBuildEnd(&building);
        RedDotUtils::ChangeValue("CompleteAjitoBuild_" + number, isBuilt);
        isAnyBuilt |= isBuilt;
        isAnyFull |= IsMaxReward(building);
        timers.AddTimer(number + "_RewardMaxTimer", IsMaxRewardTime(building).ticks, &RefreshRedDot);
        if (building.is_level_up_start)
            timers.AddTimer(number + "_BuildEndTimer", IsConstructionCompleteTime(building).ticks, &RefreshRedDot);
    }
    for (int slot = 0; slot < AjitoResearchUtils::RESEARCH_SLOT_COUNT; slot++)
        if (const AjitoResearchInfo* research = AjitoResearchUtils::GetSlotInfo(slot); AjitoResearchUtils::IsResearching(research))
            timers.AddTimer(std::to_string(slot) + "_ResearchEndTimer", research->endTime.Get().ticks, &RefreshRedDot);
    const bool isResearched = AjitoResearchUtils::HasCompletableResearch();
    RedDotUtils::ChangeValue(RedDotUtils::AJITO_RESEARCH_COMPLETE_RED_DOT, isResearched);
    RedDotUtils::ChangeValue(RedDotUtils::AJITO_RECEIVE_REWARD_RED_DOT, isAnyFull);
    RedDotUtils::ChangeValue(RedDotUtils::AJITO_ANI, isAnyFull || isAnyBuilt || isResearched);
}

// One for the stores: the last that fills, if that takes an hour at least.
static const AlarmSources::Fill alarms{ AlarmSource::Hideout,
    +[] {
        constexpr TimeSpan AJITO_LOCAL_PUSH_REWARD_MIN_TIME{ TimeSpan::hour };
        const DateTime now = GameUtils::GetKstTime();
        DateTime allFull;
        for (const Building& building : ServerAjitoBuildInfos()) {
            if (MakesSomething(RowOf(building)) && IsMaxRewardTime(building) >= now + AJITO_LOCAL_PUSH_REWARD_MIN_TIME)
                allFull = std::max(allFull, IsMaxRewardTime(building));
            if (building.is_level_up_start)
                LocalPushManager::AddScheduleNotification(Text("ajito_build_push_title"), Text(RowOf(building).localId) + " " + Text("ajito_build_push_desc"),
                    IsConstructionCompleteTime(building), "channel_id_ajito_construction");
        }
        if (!allFull.IsEmpty())
            LocalPushManager::AddScheduleNotification(Text("ajito_full_push_title"), Text("ajito_full_push_desc"), allFull, "channel_id_ajito_reward");
    } };
