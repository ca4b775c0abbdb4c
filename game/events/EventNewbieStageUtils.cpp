#include "events/EventNewbieStageUtils.h"
#include "battle/StageUtils.h"
#include "data/EventTables.h"
#include "engine/Context.h"
#include "engine/FirstOf.h"
#include "events/EventContentUtils.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ServerManager.h"
#include "start/LoadingLayer.h"
#include <algorithm>

class EventNewbieStageInfo : public ServerInfo {
public:
    Saved<DateTime> create_time; // the player's time for it began
    FIELDS(ServerInfo, create_time)
};
class EventNewbieStageInfoManager : public ServerManager<EventNewbieStageInfoManager, EventNewbieStageInfo> {};
class EventNewbieStageReceiveInfo : public LadderReceiveInfo {};
class EventNewbieStageReceiveInfoManager : public LadderReceiveInfoManager<EventNewbieStageReceiveInfoManager, EventNewbieStageReceiveInfo> {};
SERVER_TABLE(EventNewbieStageInfoManager)
SERVER_TABLE(EventNewbieStageReceiveInfoManager)

namespace {
struct Opening { // a guide quest may open it at any time
    Opening() { EventUtils::AddEventListener(EventName::RefreshContentLock, &EventNewbieStageUtils::TryRecordContentsOpenTime); }
};
const TableSteps::Fill loaded{ TableStep::NewbieStageEvent,
    +[] {
        State<Opening>();
        EventNewbieStageUtils::TryRecordContentsOpenTime();
    } };

const MetaEventStageChallenge* FindRow(int level) { return FirstOf(MetaInfoManager::metaEventStageChallengeInfos, level, &MetaEventStageChallenge::level); }
}

const RewardLadder EventNewbieStageRewards({
    .steps =
        +[] {
            std::vector<LadderStep> steps;
            for (const MetaEventStageChallenge* row : MetaInfoManager::metaEventStageChallengeInfos)
                steps.push_back({ row->level, static_cast<double>(row->conditionStage), JoinAmounts(row->rewardItemIds, row->rewardItemAmounts) });
            return steps;
        },
    .reached = +[] { return static_cast<double>(StageUtils::GetCurrentStageHighLevel()); },
    .isReceived = &EventNewbieStageReceiveInfoManager::IsReceived,
    .receive = &EventNewbieStageReceiveInfoManager::Receive,
    .saveReason = "EventNewbieStageReward",
    .change = EventName::RefreshEventNewbieStage,
    .isOpen = +[](int level) { return EventNewbieStageUtils::IsEventOngoing() && EventNewbieStageUtils::GetCurrentOpenDay() >= FindRow(level)->openDay; },
});

void EventNewbieStageUtils::TryRecordContentsOpenTime()
{
    if (!EventNewbieStageInfoManager::Instance()->First() && !ContentsLockUtils::IsContentLocked("MainUI_StageChallengeEvent"))
        EventNewbieStageInfoManager::Instance()->FindOrAdd().create_time = GameUtils::GetTime();
}

DateTime EventNewbieStageUtils::GetEventEndDate()
{
    const EventNewbieStageInfo* record = EventNewbieStageInfoManager::Instance()->First();
    const EventContentInfo* entry = EventContentUtils::FindEventContentInfo(EventContentUtils::EventNewbieStageKey);
    return record ? record->create_time.Get() + TimeSpan::Seconds(entry ? entry->value_1 * 60 : 0) : DateTime();
}
bool EventNewbieStageUtils::IsEventOngoing() { return EventNewbieStageInfoManager::Instance()->First() && GameUtils::GetTime() <= GetEventEndDate(); }

int EventNewbieStageUtils::GetCurrentOpenDay()
{
    const EventContentInfo* entry = EventContentUtils::FindEventContentInfo(EventContentUtils::EventNewbieStageKey);
    return entry ? static_cast<int>(std::max<std::int64_t>(GameUtils::GetTime().DayNumber() - entry->start_time.DayNumber(), 0)) + 1 : 1;
}
int EventNewbieStageUtils::GetOpenDay(const LadderStep& step) { return FindRow(step.id)->openDay; }
