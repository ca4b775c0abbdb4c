#pragma once
#include "framework/PopupManager.h"
#include "framework/SwitchComponent.h"
#include "missions/AttendanceCalendar.h"

class BuyItemSlot;
class RemainTimer;
class UIButton;
class UITabGroupBase;

NAMED_ENUM(AttendanceKind, Daily, Event)

// The calendar of the month, and that of the event.
class AttendanceCaseInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    FIELDS(CaseInitializer, kind, todaysItem, todaysName, dayOfText, receiveButton, waitingText, remainTimer)

private:
    void ShowToday();

    AttendanceKind kind{};
    Needed<BuyItemSlot> todaysItem;
    Needed<Label> todaysName, dayOfText;
    Needed<UIButton> receiveButton;
    Needed<GameObject> waitingText;
    Needed<RemainTimer> remainTimer; // until the next gift
};

// A newcomer's first days; the last gift stands apart.
class NewbieAttendanceCaseInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void RefreshAttendanceSlots();
    FIELDS(CaseInitializer, slots, lastDay, remainTimer, comeBackNote)

private:
    LifeTask InitFromServer();
    LifeTask Receive();
    AttendanceSlot& SlotOf(std::size_t place) const;

    Needed<SlotGenerator> slots;
    Needed<AttendanceSlot> lastDay;
    Needed<RemainTimer> remainTimer;
    Needed<GameObject> comeBackNote;
};

class AttendancePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/missions/AttendancePopup" };
    static Task<Ref<AttendancePopup>> CreatePopup() { return PopupManager::ShowPopup<AttendancePopup>(); }

    void SetInfo();
    void SetAttendanceTab(const std::string& key);
    bool ShowNextGift();                                       // false: none waits
    void SetClaimed(AttendanceSlot& slot) { claimed = &slot; } // whose gift shows soon

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, titleText, pages, tabs)

private:
    Ref<AttendanceSlot> claimed;
    Needed<Label> titleText;
    Needed<SwitchComponent> pages;
    Needed<UITabGroupBase> tabs;
};
