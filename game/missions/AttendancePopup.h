#pragma once
#include "engine/Handler.h"
#include "framework/PopupManager.h"
#include "framework/SwitchComponent.h"
#include "missions/AttendanceUtils.h"

class BuyItemSlot;
class Label;
class RemainTimer;
class SlotGenerator;
class UITabGroupBase;

// The gift of one day. Today's is claimed by a touch, any other tells what it is.
class AttendanceSlot : public Component {
public:
    void SetInfo(const AttendanceDay& day, bool isClaimed, bool isToday, Handler<> onClaim);
    void ClickSlot();
    Task<> ShowClaimed(); // its seal falls
    FIELDS(Component, dayText, nameText, seventh, dayFormat)
    OPERATIONS(AttendanceSlot, Component, ClickSlot)

private:
    Needed<Label> dayText, nameText;
    Needed<GameObject> seventh;
    std::string dayFormat = "attendance_day"; // a text id, or the format itself
    Handler<> callbackClaim;
    bool isToday = false;
};

NAMED_ENUM(AttendanceKind, Daily, Event)

// The calendar of the month, and that of the event.
class AttendanceCaseInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void RefreshAttendanceSlots();
    void ClickReceive();
    FIELDS(CaseInitializer, kind, slots, todaysItem, todaysName, dayOfText, receiveButton, waitingText, remainTimer)
    OPERATIONS(AttendanceCaseInitializer, CaseInitializer, ClickReceive)

private:
    const AttendanceRules& Rules() const { return kind == AttendanceKind::Event ? EventAttendanceUtils : AttendanceUtils; }

    AttendanceKind kind{};
    Needed<SlotGenerator> slots;
    Needed<BuyItemSlot> todaysItem;
    Needed<Label> todaysName, dayOfText;
    Needed<GameObject> receiveButton, waitingText;
    Needed<RemainTimer> remainTimer; // until the next gift
};

// A newcomer's first days; the last gift stands apart.
class NewbieAttendanceCaseInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void RefreshAttendanceSlots();
    FIELDS(CaseInitializer, slots, lastDay, remainTimer)

private:
    LifeTask InitFromServer();
    LifeTask Receive();
    AttendanceSlot& SlotOf(std::size_t place) const;

    Needed<SlotGenerator> slots;
    Needed<AttendanceSlot> lastDay;
    Needed<RemainTimer> remainTimer;
};

class AttendancePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/missions/AttendancePopup" };
    static Task<Ref<AttendancePopup>> CreatePopup() { return PopupManager::ShowPopup<AttendancePopup>(); }

    void SetInfo();
    void SetAttendanceTab(const std::string& key);

    void OnCreated() override;
    FIELDS(CommonPopup, titleText, pages, tabs)

private:
    Needed<Label> titleText;
    Needed<SwitchComponent> pages;
    Needed<UITabGroupBase> tabs;
};
