#include "events/EventContentUtils.h"
#include "displays/GainItemPopup.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "events/EventBoostingUtils.h"
#include "events/EventCollectionUtils.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "network/EventRequests.h"
#include "network/KeptRead.h"
#include "network/ReadFields.h"
#include "player/ContentsTimerUtils.h"
#include "player/RewardUtils.h"
#include "shop/SpecialShopUtils.h"
#include "start/LoadingLayer.h"
#include "summons/SummonTacticsUtils.h"
#include <algorithm>

namespace {
struct EventCalendar {
    std::vector<EventContentInfo> entries;
    KeptRead read{ .seconds = 1800 };
};
}
static std::vector<EventContentInfo>& All() { return State<EventCalendar>().entries; }
static const LoadSteps::Fill load{ LoadStep::EventCalendar,
    +[]() -> Task<> {
        State<EventCalendar>().read.Forget();
        co_await EventContentUtils::RefreshEventContent(true);
    } };
static const DailyResets::Fill newDay{ DailyReset::EventCalendar, +[] { EventContentUtils::RefreshEventContent().Forget(); } };

EventContentInfo::EventContentInfo(const Json& row) { ReadFields(row, *this); }
bool EventContentInfo::IsOngoing() const
{
    const DateTime now = GameUtils::GetTime();
    return start_time <= now && now <= end_time;
}

Task<bool> EventContentUtils::RefreshEventContent(bool isShowIndicator)
{
    co_return co_await State<EventCalendar>().read.Refresh(
        [isShowIndicator](const OnReply& take) { return NetworkAPI::GetEventContent(take, isShowIndicator ? RequestOptions() : NetworkHelper::unseen); },
        [](const NetworkReturnObject& reply) {
            if (reply.isSuccess)
                SetEventContent(reply.returnValue);
        });
}

void EventContentUtils::SetEventContent(const Json& entries)
{
    All().clear();
    for (const Json& row : entries.Items())
        All().emplace_back(row);
    EventCollectionUtils::FollowCalendar();
    EventBoostingUtils::FollowCalendar();
    SummonTacticsUtils::FollowCalendar();
    EventUtils::TriggerEventListener(EventName::RefreshEvent);
}

// The calendar is read at night and while the game loads, too. What several events owed shows in one window.
namespace {
struct Owed {
    ItemAmounts unseen;
};
}
static Task<> ShowOnceQuiet()
{
    co_await GameTime::NextFrame(); // all have paid by then
    co_await GameTime::Until([] { return !SpecialShopUtils::IsPlayerBusy(); });
    co_await GainItemPopup::CreatePopup(std::exchange(State<Owed>().unseen, {}));
}
void EventContentUtils::PayOwed(const ItemAmounts& owed)
{
    if (owed.empty())
        return;
    ItemAmounts& unseen = State<Owed>().unseen;
    if (unseen.empty())
        ShowOnceQuiet().Forget();
    for (const ItemAmount& item : RewardUtils::Add(owed, "GameDB/UpdateAllDatas.php"))
        AddAmount(unseen, item);
}

const EventContentInfo* EventContentUtils::FindEventContentInfo(std::string_view event_key)
{
    const auto found = std::ranges::find(All(), event_key, &EventContentInfo::event_key);
    return found == All().end() ? nullptr : &*found;
}
bool EventContentUtils::IsEventOngoing(std::string_view eventKey)
{
    const EventContentInfo* entry = FindEventContentInfo(eventKey);
    return entry && entry->IsOngoing();
}

std::vector<const EventContentInfo*> EventContentUtils::FindEventContentInfos(EventContentType eventType)
{
    std::vector<const EventContentInfo*> found;
    for (const EventContentInfo& entry : All())
        if (entry.event_type == eventType)
            found.push_back(&entry);
    return found;
}

std::map<int, const EventContentInfo*> EventContentUtils::Collections()
{
    constexpr std::string_view prefix = EventCollectionKey;
    std::map<int, const EventContentInfo*> found;
    for (const EventContentInfo& entry : All()) {
        int id = 0;
        const bool isCollection = entry.event_key.starts_with(prefix) && ReadNumber(std::string_view(entry.event_key).substr(prefix.size()), id);
        if (isCollection && FindEventContentInfo(entry.event_key) == &entry)
            found[id] = &entry;
    }
    return found;
}
