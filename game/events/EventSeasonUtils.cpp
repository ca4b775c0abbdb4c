#include "events/EventSeasonUtils.h"
#include "events/EventContentUtils.h"
#include "framework/RandomUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include "player/ServerManager.h"

class EventSeasonInfo : public ServerInfo {
public:
    int eventId = 0;
    Saved<int> dropsToday;
    FIELDS(ServerInfo, eventId, dropsToday)
};
class EventSeasonInfoManager : public ServerManager<EventSeasonInfoManager, EventSeasonInfo, &EventSeasonInfo::eventId> {};
SERVER_TABLE(EventSeasonInfoManager)
static const DailyResets::Fill newDay{ DailyReset::EventSeason,
    +[] {
        for (const auto& [key, record] : EventSeasonInfoManager::Instance()->CurrServerInfos())
            record->dropsToday = 0;
    } };

Name EventSeasonUtils::DrawStageDrop()
{
    if (!EventContentUtils::IsEventOngoing(EventContentUtils::EventFieldDropItemKey))
        return {};
    const EventContentInfo& entry = *EventContentUtils::FindEventContentInfo(EventContentUtils::EventFieldDropItemKey);
    const EventContentInfo* season = EventContentUtils::FindEventContentInfo(EventContentUtils::EventSeasonInfoKey);
    const int eventId = season ? static_cast<int>(season->value_1) : 0, mostPerDay = static_cast<int>(entry.value_3); // 0: without end
    const EventSeasonInfo* record = EventSeasonInfoManager::Instance()->Find(eventId);
    if (mostPerDay > 0 && record && record->dropsToday >= mostPerDay)
        return {};
    const MetaItemInfo* item = RandomUtils::NextDouble(0, 1000) < entry.value_2 ? ItemUtils::FindItemInfo(static_cast<int>(entry.value_1)) : nullptr;
    if (!item)
        return {};
    ++EventSeasonInfoManager::Instance()->FindOrAdd(eventId).dropsToday;
    return item->dataId;
}
