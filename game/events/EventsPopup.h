#pragma once
#include "data/EventTables.h"
#include "engine/DateTime.h"
#include "framework/PopupManager.h"
#include "framework/TabPages.h"

class Figure;
class GaugeDisplay;
class Image;
class Label;
class RemainTimer;
class SlotGenerator;
class UITabGroupBase;

// Events with a page in the hub, by the `eventtype` of their tabs. Each fills its place and says how it stands.
NAMED_ENUM(EventPage, NewbieMission, EventNewbieStage, EventBoosting)
struct EventPageInfo {
    const char* path;           // of the page's template, whose root is a CaseInitializer
    const char* lockId;         // the guide quest that opens it
    bool isAllReceived = false; // there is nothing left to claim
    bool hasRedDot = false;
    bool outlastsEvent = false;     // a reward that he has reached waits, or what he has there runs on: it stays until the calendar no longer names the event
    DateTime endTime{};             // none: that of the calendar
    double reached = 0, wanted = 0; // the tab shows a gauge in place of the time
};
using EventPages = FeatureCalls<EventPage, EventPageInfo()>;

// The tabs of the hub: the table says what they look like, the calendar and the events whether they are there.
namespace EventsUtils {
using Row = MetaEventTabInfo;
const Row* GetMetaEventTabInfo(EventPage page);
bool CanOpenEventTab(const Row* row); // one that ends while the hub is open keeps its place until then, with a mark
bool IsEventTabEnded(const Row& row); // its time is over, or without one, all is claimed
}

// One of the tabs; a UITab stands beside it.
class EventsTabSlot : public Component {
public:
    void SetInfo(const MetaEventTabInfo& row);

    void OnEnabled() override;
    FIELDS(Component, icon, figure, extra, extraText, gauge, remainTimer, endMark)

private:
    void Refresh();
    Needed<Image> icon;
    Needed<Figure> figure;
    Needed<GameObject> extra; // a word that the table adds
    Needed<Label> extraText;
    Needed<GaugeDisplay> gauge;
    Needed<RemainTimer> remainTimer;
    Needed<GameObject> endMark;
    const MetaEventTabInfo* metaInfo = nullptr;
};

// The events that run now, one tab for each.
class EventsPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/events/EventsPopup", .depthTag = UIUtils::DEPTH_30 };
    static Task<Ref<EventsPopup>> CreatePopup(std::string caseKey = {}, std::string subCaseKey = {}) // empty: where the player was last
    {
        return PopupManager::ShowPopup<EventsPopup>(std::move(caseKey), std::move(subCaseKey));
    }
    static Task<> OpenSample();

    void SetInfo(const std::string& caseKey, const std::string& nextSubCaseKey);

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, pages, eventsTabGroupBase, eventsTabGenerator)

private:
    void CreateEventTabs();
    void RefreshEventTabs(); // on what has begun or ended meanwhile
    void OnClickTab(const std::string& key);

    Needed<TabPages> pages;
    Needed<UITabGroupBase> eventsTabGroupBase;
    Needed<SlotGenerator> eventsTabGenerator;
    std::vector<const MetaEventTabInfo*> tabs; // one that ends meanwhile stays until the next opening
    std::string subCaseKey;                    // for the page that is opened next
};
