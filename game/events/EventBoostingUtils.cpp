#include "events/EventBoostingUtils.h"
#include "battle/PlayerStatUtils.h"
#include "data/GlobalValueUtils.h"
#include "engine/FirstOf.h"
#include "engine/Loop.h"
#include "events/EventContentUtils.h"
#include "framework/EventUtils.h"
#include "hud/MainUIAdBuffInfo.h"
#include "player/ServerManager.h"
#include "player/ServerSaveUtils.h"
#include "shop/ShopUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>

// Seconds of play that each boost has, and those that are used.
class EventBosstingInfo : public ServerInfo {
public:
    Saved<int> normalBoostTime, useNormalBoostTime, premiumBoostTime, usePremiumBoostTime;
    Saved<bool> normal_boost_on;
    FIELDS(ServerInfo, normalBoostTime, useNormalBoostTime, premiumBoostTime, usePremiumBoostTime, normal_boost_on)
};
class EventBosstingInfoManager : public ServerManager<EventBosstingInfoManager, EventBosstingInfo> {};
class EventBoostingMissionProgressInfo : public ServerInfo {
public:
    int passId = 0, missionType = 0; // the only type counts minutes
    Saved<double> progress;
    FIELDS(ServerInfo, passId, missionType, progress)
};
class EventBoostingMissionProgressInfoManager
    : public ServerManager<EventBoostingMissionProgressInfoManager, EventBoostingMissionProgressInfo, &EventBoostingMissionProgressInfo::passId,
          &EventBoostingMissionProgressInfo::missionType> {};
class EventBoostingMissionReceiveInfo : public ServerInfo {
public:
    int passId = 0, missionId = 0;
    Saved<int> receiveCount; // marks as bits: the free reward, the bought one
    FIELDS(ServerInfo, passId, missionId, receiveCount)
};
class EventBoostingMissionReceiveInfoManager
    : public ServerManager<EventBoostingMissionReceiveInfoManager, EventBoostingMissionReceiveInfo, &EventBoostingMissionReceiveInfo::passId,
          &EventBoostingMissionReceiveInfo::missionId> {};
SERVER_TABLE(EventBosstingInfoManager)
SERVER_TABLE(EventBoostingMissionProgressInfoManager)
SERVER_TABLE(EventBoostingMissionReceiveInfoManager)

using namespace EventBoostingUtils;
static constexpr bool kinds[] = { false, true };

// --- the time that each has -------------------------------------------------------------------------------------------

static EventBosstingInfo& Record() { return EventBosstingInfoManager::Instance()->FindOrAdd(); }
static Saved<int>& Total(bool isPremium) { return isPremium ? Record().premiumBoostTime : Record().normalBoostTime; }
static Saved<int>& Used(bool isPremium) { return isPremium ? Record().usePremiumBoostTime : Record().useNormalBoostTime; }

// One that is used up keeps its time, and so never gets another.
static void EnsureDefaultTime(bool isPremium)
{
    if (const Row* row = FindBuffInfo(isPremium); row && Total(isPremium) <= 0) {
        Total(isPremium) = row->boostTime;
        Used(isPremium) = 0;
    }
}

const Row* EventBoostingUtils::FindBuffInfo(bool isPremium)
{
    return FirstOf(MetaInfoManager::metaEventBoostingBuffInfos, [=](const Row* row) { return (row->isPremium == 1) == isPremium; });
}
bool EventBoostingUtils::IsPremiumPurchased()
{
    const Row* row = FindBuffInfo(true);
    return row && row->productKey && ShopUtils::IsBuyProductKey(row->productKey);
}
bool EventBoostingUtils::IsNormalBoostOn() { return Record().normal_boost_on; }

double EventBoostingUtils::GetBoostTime(bool isPremium)
{
    if (isPremium && IsPremiumPurchased())
        EnsureDefaultTime(true);
    return Total(isPremium);
}
double EventBoostingUtils::GetRemainBoostTime(bool isPremium) { return std::max(0.0, GetBoostTime(isPremium) - Used(isPremium)); }
bool EventBoostingUtils::IsBuffActive(const Row* row)
{
    const bool isPremium = row && row->isPremium == 1;
    return row && (isPremium ? IsPremiumPurchased() : IsNormalBoostOn()) && GetRemainBoostTime(isPremium) > 0;
}

// --- the clock --------------------------------------------------------------------------------------------------------

namespace {
struct BoostClock {
    double lastTick = GameTime::RealSeconds(), sinceSave = 0;
    double rest = 0; // of a second that isn't charged yet
    bool wasActive[2] = {};
    CancelSource loop;
};
void Save() { ServerSaveUtils::UpdateServerInfos("GameDB/UpdateAllDatas.php"); }

int PassId()
{
    const EventContentInfo* entry = EventContentUtils::FindEventContentInfo(EventContentUtils::EventBoostingInfoKey);
    return entry ? static_cast<int>(entry->value_1) : 0;
}
void AddConnectTimeProgress(double minutes)
{
    if (PassId() > 0 && EventContentUtils::IsEventOngoing(EventContentUtils::EventBoostingInfoKey))
        EventBoostingMissionProgressInfoManager::Instance()->FindOrAdd(PassId(), 0).progress += minutes;
}

// Tells whether one has begun or ended since the last time.
void Compare()
{
    BoostClock& clock = State<BoostClock>();
    bool isChanged = false, hasEnded = false;
    for (const bool isPremium : kinds) {
        const bool isActive = IsBuffActive(FindBuffInfo(isPremium)), was = std::exchange(clock.wasActive[isPremium], isActive);
        isChanged |= isActive != was;
        hasEnded |= was && !isActive;
    }
    if (!isChanged)
        return;
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshBoostingBuff);
    if (hasEnded)
        Save();
}

void Tick()
{
    constexpr double mostSeconds = 2, secondsBetweenSaves = 60; // a program that stood still longer hasn't been played
    BoostClock& clock = State<BoostClock>();
    const double now = GameTime::RealSeconds(), seconds = std::min(now - std::exchange(clock.lastTick, now), mostSeconds);
    if (seconds <= 0)
        return;
    AddConnectTimeProgress(seconds / 60);
    clock.rest += seconds;
    const int wholeSeconds = static_cast<int>(clock.rest);
    clock.rest -= wholeSeconds;
    for (const bool isPremium : kinds)
        if (GameTime::Scale() > 0 && IsBuffActive(FindBuffInfo(isPremium))) // behind a message the hero doesn't fight
            Used(isPremium) = std::min(Total(isPremium).Get(), Used(isPremium) + wholeSeconds);
    EventUtils::TriggerEventListener(EventName::RefreshBoostingMission);
    clock.sinceSave += seconds;
    if (clock.sinceSave >= secondsBetweenSaves) {
        clock.sinceSave = 0;
        Save();
    }
    Compare();
}

Task<> Run(CancelToken token)
{
    while (co_await GameTime::DelayReal(1, token) != Wait::Cancelled)
        Loop::Guard("EventBoostingUtils.Tick", &Tick);
}
const TableSteps::Fill loaded{ TableStep::BoostingEvent,
    +[] {
        BoostClock& clock = State<BoostClock>();
        clock.lastTick = GameTime::RealSeconds();
        clock.loop.Renew();
        Run(clock.loop.Token()).Forget();
    } };
}

bool EventBoostingUtils::StartNormalBuff()
{
    if (const Row* row = FindBuffInfo(false); !row || row->boostTime < 1 || IsNormalBoostOn())
        return false;
    Record().normal_boost_on = true;
    EnsureDefaultTime(false);
    State<BoostClock>().lastTick = GameTime::RealSeconds();
    Compare();
    Save();
    return true;
}

// --- what they bring --------------------------------------------------------------------------------------------------

// What falls on the road is multiplied instead of counted among the hero's stats.
static bool IsOfRoad(StatId stat)
{
    static const StatId ofRoad[] = { StatId("gainBonusStageDrop_gold_boosting"), StatId("gainBonusStageDrop_exp_boosting"),
        StatId("gainBonusStageDrop_enhanceStone_boosting") };
    return std::ranges::find(ofRoad, stat) != std::end(ofRoad);
}
static const StatSources::Fill source{ StatStep::BoostingBuffs,
    +[] {
        for (const Row* row : MetaInfoManager::metaEventBoostingBuffInfos)
            if (IsBuffActive(row))
                for (std::size_t i = 0; i < std::min(row->boostStatIds.size(), row->boostStatValues.size()); i++)
                    if (!IsOfRoad(row->boostStatIds[i]))
                        PlayerStatUtils::AddStat(row->boostStatIds[i], row->boostStatValues[i]);
    } };

double EventBoostingUtils::GetStageDropBoostValue(Name statId)
{
    if (GlobalValueUtils::CurContentsId() != -1)
        return 1;
    double sum = 0;
    for (const bool isPremium : kinds)
        if (const Row* row = FindBuffInfo(isPremium); IsBuffActive(row)) {
            const auto place = static_cast<std::size_t>(std::ranges::find(row->boostStatIds, StatId(statId)) - row->boostStatIds.begin());
            sum += place < row->boostStatValues.size() ? row->boostStatValues[place] : 0;
        }
    return sum > 0 ? sum : 1;
}

static const HudBuffs::Fill signs{ HudBuffSource::Boosting,
    +[] {
        std::vector<HudBuff> running;
        for (const bool isPremium : kinds)
            if (IsBuffActive(FindBuffInfo(isPremium)))
                running.push_back({ .picture = isPremium ? "pictures/items/pass_boost" : "pictures/signs/boost", .isActive = true });
        return running;
    } };

// --- the pass ---------------------------------------------------------------------------------------------------------

double EventBoostingUtils::GetAccumulatedConnectTime()
{
    const EventBoostingMissionProgressInfo* record = EventBoostingMissionProgressInfoManager::Instance()->Find(PassId(), 0);
    return record ? record->progress.Get() : 0;
}

using Step = MetaEventBoostingPassMissionInfo;
static constexpr int MarkOf(bool isPremium) { return isPremium ? 2 : 1; }
static const ItemAmounts& RewardsOf(const Step& step, bool isPremium) { return isPremium ? step.cashRewardItemInfos : step.freeRewardItemInfos; }

static bool IsReceived(int pass, int id, bool isPremium)
{
    const EventBoostingMissionReceiveInfo* record = EventBoostingMissionReceiveInfoManager::Instance()->Find(pass, id);
    return record && (record->receiveCount & MarkOf(isPremium));
}
static void NoteReceived(int pass, int id, bool isPremium)
{
    EventBoostingMissionReceiveInfo& record = EventBoostingMissionReceiveInfoManager::Instance()->FindOrAdd(pass, id);
    record.receiveCount = record.receiveCount | MarkOf(isPremium);
}
static bool IsPaidFor(const Step& step, bool isPremium)
{
    return !isPremium || (step.productKey ? ShopUtils::IsBuyProductKey(step.productKey) : IsPremiumPurchased());
}

bool EventBoostingUtils::IsPassRewardWaiting() { return BoostingPassRewards.CanReceiveAny() || BoostingPassPremiumRewards.CanReceiveAny(); }

void EventBoostingUtils::FollowCalendar()
{
    ItemAmounts owed;
    for (const auto& [key, run] : EventBoostingMissionProgressInfoManager::Instance()->CurrServerInfos())
        for (const Step* step : MetaInfoManager::metaEventBoostingPassMissionInfos)
            for (const bool isPremium : kinds)
                if (run->passId != PassId() && step->connectTime <= run->progress && !IsReceived(run->passId, step->id, isPremium)) {
                    NoteReceived(run->passId, step->id, isPremium); // what he hasn't paid for by now stays closed
                    for (const ItemAmount& reward : IsPaidFor(*step, isPremium) ? RewardsOf(*step, isPremium) : ItemAmounts())
                        AddAmount(owed, reward);
                }
    EventContentUtils::PayOwed(owed);
}

template<bool isPremium>
static RewardLadder::Kind Track()
{
    return {
        .steps =
            +[] {
                std::vector<LadderStep> steps;
                for (const Step* step : MetaInfoManager::metaEventBoostingPassMissionInfos)
                    steps.push_back({ step->id, static_cast<double>(step->connectTime), RewardsOf(*step, isPremium) });
                return steps;
            },
        .reached = &GetAccumulatedConnectTime,
        .isReceived = +[](int id) { return IsReceived(PassId(), id, isPremium); },
        .receive = +[](int id) { NoteReceived(PassId(), id, isPremium); },
        .saveReason = "EventBoostingMission",
        .change = EventName::RefreshBoostingMission,
        .isOpen =
            +[](int id) {
                return PassId() > 0 && IsPaidFor(**std::ranges::find(MetaInfoManager::metaEventBoostingPassMissionInfos, id, &Step::id), isPremium);
            },
    };
}
const RewardLadder BoostingPassRewards(Track<false>()), BoostingPassPremiumRewards(Track<true>());
