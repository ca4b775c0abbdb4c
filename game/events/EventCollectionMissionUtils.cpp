#include "events/EventCollectionMissionUtils.h"
#include "battle/StageUtils.h"
#include "data/ShopTables.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "events/EventCollectionUtils.h"
#include "events/EventContentUtils.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "player/ContentsLockUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/Deeds.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/RewardUtils.h"
#include "shop/ShopUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>
#include <climits>
#include <cmath>

using enum EventCollectionMissionType;
using namespace EventCollectionMissionUtils;

class EventCollectionMissionProgressInfo : public ServerInfo {
public:
    int collection_id = 0, week_index = 0;
    EventCollectionMissionType missionType{};
    Saved<double> progress;
    Saved<bool> isTodayCount; // of signing in
    FIELDS(ServerInfo, collection_id, week_index, missionType, progress, isTodayCount)
};
class EventCollectionMissionProgressInfoManager
    : public ServerManager<EventCollectionMissionProgressInfoManager, EventCollectionMissionProgressInfo, &EventCollectionMissionProgressInfo::collection_id,
          &EventCollectionMissionProgressInfo::week_index, &EventCollectionMissionProgressInfo::missionType> {};
class EventCollectionMissionReceiveInfo : public ServerInfo {
public:
    int collection_id = 0, missionId = 0, week_index = 0, maxClearAmount = 0;
    Saved<int> receiveCount;
    FIELDS(ServerInfo, collection_id, missionId, week_index, maxClearAmount, receiveCount)
};
class EventCollectionMissionReceiveInfoManager
    : public ServerManager<EventCollectionMissionReceiveInfoManager, EventCollectionMissionReceiveInfo, &EventCollectionMissionReceiveInfo::collection_id,
          &EventCollectionMissionReceiveInfo::missionId> {};
SERVER_TABLE(EventCollectionMissionProgressInfoManager)
SERVER_TABLE(EventCollectionMissionReceiveInfoManager)

// --- what counts ------------------------------------------------------------------------------------------------------

static void CountDeed(int goal, Name what, double amount)
{
    const auto type = static_cast<EventCollectionMissionType>(goal);
    if (type == BuyEventPackage) {
        const auto levels = EventCollectionUtils::GetLevels();
        if (levels.empty() || ShopUtils::FindMetaProductInfo(what)->shopType != levels.front()->eventShopType)
            return;
    }
    if (type == DungeonEnter && !ContentsUtils::IsNormalDungeon(what))
        return;
    AddEventCollectionMissionProgress(type, amount);
}
static constexpr int Of(EventCollectionMissionType type) { return static_cast<int>(type); }
static const DeedTable counted{ DeedCounter::EventCollection, &CountDeed,
    { { Deed::DayBegun, "", Of(ConnectGame) }, { Deed::MinutePlayed, "", Of(ConnectTime) }, { Deed::EnemyKilled, "", Of(MonsterHunt) },
        { Deed::Summoned, "weapon armor accessory wallet bell sword", Of(SummonEquipment) },
        { Deed::Summoned, "skill passiveSkill pet stele", Of(SummonTactics) }, { Deed::DungeonEntered, "", Of(DungeonEnter) },
        { Deed::ConquestRewarded, "", Of(GetConquestRewardAmount) }, { Deed::AdWatched, "", Of(WatchAD) }, { Deed::DiamondsSpent, "", Of(Usedia) },
        { Deed::GoodsBought, "", Of(BuyEventPackage) } } };
static const LoadSteps::Fill login{ LoadStep::CollectionLogin,
    +[]() -> Task<> {
        AddEventCollectionMissionProgress(ConnectGame, 1);
        co_return;
    } };
static const DailyResets::Fill newDay{ DailyReset::EventCollection,
    +[] {
        for (const auto& [key, record] : EventCollectionMissionProgressInfoManager::Instance()->CurrServerInfos())
            if (record->collection_id == EventCollectionUtils::GetCurrCollectionId())
                record->isTodayCount = false;
    } };

// Kills come by the hundred, the dots once a second.
namespace {
struct DotsDue {
    bool isOn = false;
};
}
static Task<> RefreshRedDotsSoon()
{
    if (std::exchange(State<DotsDue>().isOn, true))
        co_return;
    co_await GameTime::DelayReal(1);
    State<DotsDue>().isOn = false;
    RefreshRedDots();
}

void EventCollectionMissionUtils::BeginRun()
{
    const int id = EventCollectionUtils::GetCurrCollectionId();
    for (const auto& [key, record] : EventCollectionMissionProgressInfoManager::Instance()->CurrServerInfos())
        if (record->collection_id == id) {
            record->progress = 0;
            record->isTodayCount = false;
        }
    for (const auto& [key, record] : EventCollectionMissionReceiveInfoManager::Instance()->CurrServerInfos())
        if (record->collection_id == id)
            record->receiveCount = 0;
    if (ContentsTimerUtils::HasDayBegun()) // at a start the resets are still to come, and count him
        AddEventCollectionMissionProgress(ConnectGame, 1);
}

void EventCollectionMissionUtils::AddEventCollectionMissionProgress(EventCollectionMissionType missionType, double amount)
{
    const int id = EventCollectionUtils::GetCurrCollectionId(), last = std::min(ComputeCurrentWeek(), WEEK_COUNT);
    for (int week = 1; week <= last; week++) {
        EventCollectionMissionProgressInfo& record = EventCollectionMissionProgressInfoManager::Instance()->FindOrAdd(id, week, missionType);
        if (missionType != ConnectGame)
            record.progress += amount;
        else if (!record.isTodayCount) {
            record.isTodayCount = true;
            record.progress += 1;
        }
    }
    if (last > 0)
        RefreshRedDotsSoon().Forget();
}

// --- how they stand ---------------------------------------------------------------------------------------------------

int EventCollectionMissionUtils::ComputeCurrentWeek()
{
    constexpr int DAYS_PER_WEEK = 7;
    const EventContentInfo* festival = EventCollectionUtils::GetCurrEventContentInfo();
    return festival ? static_cast<int>((GameUtils::GetTime() - festival->start_time).ticks / TimeSpan::day / DAYS_PER_WEEK) + 1 : 0;
}

std::vector<const Row*> EventCollectionMissionUtils::GetCurrCollectionMetaInfos(int week)
{
    std::vector<const Row*> rows;
    for (const int id = EventCollectionUtils::GetCurrCollectionId(); const Row* row : MetaInfoManager::metaEventCollectionMissionInfos)
        if (row->collection_id == id && row->week == week)
            rows.push_back(row);
    std::ranges::sort(rows, {}, [](const Row* row) { return std::pair(row->order, row->id); });
    return rows;
}

// What the player has reached in all, for missions that ask for that.
static double Reached(EventCollectionMissionType type)
{
    const PlayerInfo* player = PlayerUtils::CurrServerInfo();
    switch (type) {
    case ReachStage: return player ? player->currentHighLevel.Get() : 0;
    case ReachDragonDamage: return player ? player->dealRankHighScore.Get() : 0;
    case ReachAbyssLevel: return ContentsAbyssUtils::GetHighestRecord() + 1;
    case ReachTowerLevel: return ContentsTowerUtils::GetCurFloor(ContentsTowerType::Normal);
    case ReachElementTowerLevel: {
        int highest = 0;
        for (int tower = static_cast<int>(ContentsTowerType::Element1); tower <= static_cast<int>(ContentsTowerType::Element7); tower++)
            highest = std::max(highest, ContentsTowerUtils::GetCurFloor(static_cast<ContentsTowerType>(tower)));
        return highest;
    }
    default: break;
    }
    const MetaContentsInfo* dungeon =
        type == ReachEventDungeonLevel ? EventCollectionUtils::GetCurrEventCollectionDungeonMetaInfo() : ContentsUtils::FindAskedMetaInfo(EnumName(type));
    return dungeon ? ContentsUtils::GetSweptStage(*dungeon) : 0;
}

double EventCollectionMissionUtils::GetMissionProgress(const Row& row)
{
    const int collection = EventCollectionUtils::GetCurrCollectionId();
    const EventCollectionMissionProgressInfo* record = EventCollectionMissionProgressInfoManager::Instance()->Find(collection, row.week, row.missionType);
    return (record ? record->progress.Get() : 0) + (row.count_type == EventCollectionMissionCountType::Achieved ? Reached(row.missionType) : 0);
}

static int ReceiveCount(const Row& row)
{
    const EventCollectionMissionReceiveInfo* record =
        EventCollectionMissionReceiveInfoManager::Instance()->Find(EventCollectionUtils::GetCurrCollectionId(), row.id);
    return record ? record->receiveCount.Get() : 0;
}
double EventCollectionMissionUtils::GetCurrStepProgress(const Row& row)
{
    return std::max(0.0, GetMissionProgress(row) - row.requireAmount * ReceiveCount(row));
}
int EventCollectionMissionUtils::GetRemainMissionCount(const Row& row) { return std::max(0, std::max(row.maxClearAmount, 1) - ReceiveCount(row)); }

int EventCollectionMissionUtils::GetReceivableMissionCount(const Row& row)
{
    const bool isOn = row.collection_id == EventCollectionUtils::GetCurrCollectionId() && ContentsLockUtils::CanEnterContents("MainUI_CollectionEvent");
    if (!isOn || row.week < 1 || !IsWeekUnlocked(row.week) || row.requireAmount <= 0)
        return 0;
    return static_cast<int>(std::clamp<double>(std::floor(GetCurrStepProgress(row) / row.requireAmount), 0, GetRemainMissionCount(row)));
}

std::string EventCollectionMissionUtils::GetMissionAmountText(const Row& row, double amount)
{
    if (row.missionType == ReachStage && amount > 0)
        return StageUtils::GetStageSimpleString(static_cast<int>(amount));
    return row.missionType == ReachDragonDamage ? NumberUtils::ComputeNumberString(amount, 2) : FormatNumber(amount, "N0");
}
std::string EventCollectionMissionUtils::GetMissionText(const Row& row)
{
    return Format(
        Text(row.localId), GetMissionAmountText(row, row.requireAmount), GetMissionAmountText(row, GetCurrStepProgress(row)), row.week, row.maxClearAmount);
}

// --- claiming ---------------------------------------------------------------------------------------------------------

static void Receive(const std::vector<const Row*>& rows, int mostOfEach)
{
    ItemAmounts rewards;
    for (const Row* row : rows)
        if (const int count = std::min(GetReceivableMissionCount(*row), mostOfEach); count > 0) {
            EventCollectionMissionReceiveInfo& record = EventCollectionMissionReceiveInfoManager::Instance()->FindOrAdd(row->collection_id, row->id);
            record.week_index = row->week;
            record.maxClearAmount = std::max(row->maxClearAmount, 1);
            record.receiveCount += count;
            AddAmount(rewards, { row->rewardItemId, row->rewardItemAmount * count });
        }
    if (rewards.empty())
        return ToastPopup::CreatePopup("needClearMission", { ToastPlace::underTitle }).Forget();
    RewardUtils::Give(rewards, "GameDB/UpdateAllDatas.php", { .depthTag = UIUtils::DEPTH_40 });
    RefreshRedDots();
    EventUtils::TriggerEventListener(EventName::RefreshEventCollection);
}
void EventCollectionMissionUtils::ReceiveReward(const Row& row) { Receive({ &row }, 1); }
void EventCollectionMissionUtils::ReceiveAllReward()
{
    const auto& all = MetaInfoManager::metaEventCollectionMissionInfos;
    Receive({ all.begin(), all.end() }, INT_MAX);
}

int EventCollectionMissionUtils::CountRewards()
{
    int count = 0;
    for (int week = 1; week <= WEEK_COUNT; week++)
        for (const Row* row : GetCurrCollectionMetaInfos(week))
            count += GetReceivableMissionCount(*row);
    return count;
}

std::string_view EventCollectionMissionUtils::GetWeekRedDotKey(int week)
{
    static constexpr std::string_view dots[] = { RedDotUtils::EVENT_COLLECTION_WEEK1_ANY, RedDotUtils::EVENT_COLLECTION_WEEK2_ANY,
        RedDotUtils::EVENT_COLLECTION_WEEK3_ANY, RedDotUtils::EVENT_COLLECTION_WEEK4_ANY };
    return dots[week - 1];
}
int EventCollectionMissionUtils::FindWeekToShow()
{
    int last = 1;
    for (int week = 1; week <= WEEK_COUNT && IsWeekUnlocked(week); last = week++)
        if (RedDotUtils::GetValue(GetWeekRedDotKey(week)))
            return week;
    return last;
}

void EventCollectionMissionUtils::RefreshRedDots()
{
    bool isAny = false;
    for (int week = 1; week <= WEEK_COUNT; week++) {
        const bool isOn = std::ranges::any_of(GetCurrCollectionMetaInfos(week), [](const Row* row) { return GetReceivableMissionCount(*row) > 0; });
        RedDotUtils::ChangeValue(GetWeekRedDotKey(week), isOn);
        isAny |= isOn;
    }
    RedDotUtils::ChangeValue(RedDotUtils::EVENT_COLLECTION_WEEK_ANY, isAny);
    RedDotUtils::ChangeValue(RedDotUtils::EVENT_COLLECTION_MISSION_RED_DOT, isAny);
}
