#include "events/EventSeasonUtils.h"
#include "events/EventContentUtils.h"
#include "framework/RandomUtils.h"
#include "player/ItemUtils.h"

Name EventSeasonUtils::DrawStageDrop()
{
    if (!EventContentUtils::IsEventOngoing(EventContentUtils::EventFieldDropItemKey))
        return {};
    const EventContentInfo& entry = *EventContentUtils::FindEventContentInfo(EventContentUtils::EventFieldDropItemKey);
    const MetaItemInfo* item = RandomUtils::NextDouble(0, 1000) < entry.value_2 ? ItemUtils::FindItemInfo(static_cast<int>(entry.value_1)) : nullptr;
    return item ? item->dataId : Name();
}
