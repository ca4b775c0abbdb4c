#include "events/EventsPopup.h"
#include "engine/Figure.h"
#include "engine/FirstOf.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "events/EventContentUtils.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/UITabGroup.h"
#include "hud/MainUIPopup.h"
#include "player/ContentsLockUtils.h"
#include "player/ContentsTimerUtils.h"
#include <algorithm>

POPUP(EventsPopup)
COMPONENT(EventsTabSlot)

using namespace EventsUtils;

// --- which there are --------------------------------------------------------------------------------------------------

const Row* EventsUtils::GetMetaEventTabInfo(EventPage page) { return FirstOf(MetaInfoManager::metaEventTabInfos, Name(EnumName(page)), &Row::eventtype); }
static EventPage PageOf(const Row& row) { return *EnumFromName<EventPage>(row.eventtype.Text()); }

bool EventsUtils::CanOpenEventTab(const Row* row)
{
    const auto page = row ? EnumFromName<EventPage>(row->eventtype.Text()) : std::nullopt;
    const auto tell = page ? EventPages::At(*page) : nullptr;
    if (!tell || !row->showEvent)
        return false;
    const EventPageInfo info = tell();
    if (!ContentsLockUtils::CanEnterContents(info.lockId))
        return false;
    if (info.outlastsEvent && EventContentUtils::FindEventContentInfo(row->eventkey.Text()))
        return true;
    return (!row->eventkey || EventContentUtils::IsEventOngoing(row->eventkey.Text())) && !IsEventTabEnded(*row);
}

static DateTime GetEventTabEndTime(const Row& row) // none: it has no end
{
    if (const EventPageInfo info = EventPages::At(PageOf(row))(); !info.endTime.IsEmpty())
        return info.endTime;
    const EventContentInfo* entry = EventContentUtils::FindEventContentInfo(row.eventkey.Text());
    return entry ? entry->end_time : DateTime();
}
bool EventsUtils::IsEventTabEnded(const Row& row)
{
    const DateTime end = GetEventTabEndTime(row);
    return end.IsEmpty() ? EventPages::At(PageOf(row))().isAllReceived : GameUtils::GetTime() >= end;
}

// --- their banners on the main screen ---------------------------------------------------------------------------------

template<EventPage page>
static EventBannerInfo TellBanner()
{
    const Row* row = GetMetaEventTabInfo(page);
    if (!CanOpenEventTab(row))
        return {};
    const EventPageInfo info = EventPages::At(page)();
    return { .isOpen = true,
        .picture = row->bannerPath,
        .name = Text(row->loaclId),
        .endTime = IsEventTabEnded(*row) ? DateTime() : GetEventTabEndTime(*row),
        .hasRedDot = info.hasRedDot,
        .reached = info.reached,
        .wanted = info.wanted,
        .popup = "EventsPopup",
        .tab = EnumName(page),
        .open = [] { EventsPopup::CreatePopup(EnumName(page)).Forget(); } };
}
static const EventBanners::Fill banners[] = {
    { EventBanner::NewbieMission, &TellBanner<EventPage::NewbieMission> },
    { EventBanner::EventBoosting, &TellBanner<EventPage::EventBoosting> },
    { EventBanner::EventNewbieStage, &TellBanner<EventPage::EventNewbieStage> },
};

// --- a tab ------------------------------------------------------------------------------------------------------------

static constexpr EventName pageChanges[] = { EventName::RefreshNewbieMission, EventName::RefreshBoostingMission, EventName::RefreshEventNewbieStage };

void EventsTabSlot::OnEnabled()
{
    for (const EventName change : pageChanges)
        EventUtils::Listen(Shown(), change, { this, &EventsTabSlot::Refresh });
}

void EventsTabSlot::SetInfo(const Row& row)
{
    metaInfo = &row;
    icon->SetPicture(row.showIcon);
    figure->Object().SetActive(static_cast<bool>(row.showSkeletonDataPath));
    if (row.showSkeletonDataPath)
        figure->SetFigure(row.showSkeletonDataPath);
    extra->SetActive(static_cast<bool>(row.showText));
    extraText->SetText(Text(row.showText));
    auto* tab = Get<UITab>();
    tab->SetKey(row.eventtype.Text());
    tab->SetTitle(row.loaclId.Text());
    if (const DateTime end = GetEventTabEndTime(row); !end.IsEmpty())
        remainTimer->SetInfo(end.ticks);
    Refresh();
}

void EventsTabSlot::Refresh()
{
    if (!metaInfo)
        return;
    const EventPageInfo info = EventPages::At(PageOf(*metaInfo))();
    const bool isEnded = IsEventTabEnded(*metaInfo);
    Get<UITab>()->SetRedDotOn(info.hasRedDot);
    endMark->SetActive(isEnded);
    gauge->Object().SetActive(!isEnded && metaInfo->showGuage);
    gauge->SetInfo(info.reached, info.wanted);
    remainTimer->Object().SetActive(!isEnded && metaInfo->showRemainingTime && !GetEventTabEndTime(*metaInfo).IsEmpty());
}

// --- the hub ----------------------------------------------------------------------------------------------------------

Task<> EventsPopup::OpenSample() { co_await CreatePopup(EnumName(EventPage::NewbieMission)); }

void EventsPopup::OnCreated()
{
    CommonPopup::OnCreated();
    eventsTabGroupBase->SetOnSetTab({ this, &EventsPopup::OnClickTab });
}
void EventsPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshEvent, { this, &EventsPopup::RefreshEventTabs });
    ContentsTimerUtils::FollowDays(*this, { this, &EventsPopup::RefreshEventTabs }).Forget(); // with each day more opens
}

void EventsPopup::SetInfo(const std::string& caseKey, const std::string& nextSubCaseKey)
{
    subCaseKey = nextSubCaseKey;
    if (!caseKey.empty())
        eventsTabGroupBase->SetKey(caseKey);
    tabs.clear();
    CreateEventTabs();
    if (tabs.empty())
        return PopupManager::Instance()->HidePopup(this);
    eventsTabGroupBase->Init();
}

void EventsPopup::CreateEventTabs()
{
    for (const Row* row : MetaInfoManager::metaEventTabInfos)
        if (CanOpenEventTab(row) && std::ranges::find(tabs, row) == tabs.end())
            tabs.push_back(row);
    std::ranges::stable_sort(tabs, {}, &Row::order);
    eventsTabGenerator->Show<EventsTabSlot>(tabs, [](EventsTabSlot& slot, const Row* row) { slot.SetInfo(*row); });
}

void EventsPopup::RefreshEventTabs()
{
    CreateEventTabs();
    eventsTabGroupBase->SetChildTabList();
    eventsTabGroupBase->SetTab(eventsTabGroupBase->GetKey(), { .isForceRefresh = true, .isNotify = false }); // he goes on with the page as he has it
    for (const EventName change : pageChanges)
        EventUtils::TriggerEventListener(change);
}

void EventsPopup::OnClickTab(const std::string& key)
{
    if (const auto page = EnumFromName<EventPage>(key))
        pages->Show(EventPages::At(*page)().path, std::exchange(subCaseKey, {}));
}
