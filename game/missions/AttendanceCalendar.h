#pragma once
#include "engine/Handler.h"
#include "engine/Reactive.h"
#include "engine/Task.h"
#include "framework/ClaimDisplay.h"
#include "missions/AttendanceUtils.h"

class Label;
class SlotGenerator;

// The gifts of one day. A touch claims them where there is somebody to claim, and tells what they are otherwise.
class AttendanceSlot : public Component {
public:
    void SetInfo(const AttendanceDay& day, ClaimState state, Handler<> onClaim);
    void ClickSlot();
    static Task<> Reveal(Ref<AttendanceSlot> slot, ItemAmounts rewards); // its seal falls, then the reward shows
    FIELDS(Component, dayText, nameText, seventh, dayFormat, hasRoomForName)
    OPERATIONS(AttendanceSlot, Component, ClickSlot)

private:
    Needed<Label> dayText, nameText;
    Needed<GameObject> seventh;
    std::string dayFormat = "attendance_day"; // a text id, or the format itself
    bool hasRoomForName = false;              // beside the button that claims
    Handler<> callbackClaim;
};

// All days of one kind of attendance, for the page or popup that it stands on.
class AttendanceCalendar : public Component {
public:
    void SetInfo(const AttendanceRules& shown, Handler<> onChange = {}); // a claim, a purchase or a new day
    void ClickReceive();                                                 // today's, or it says why there is none

    void OnDisabled() override { redDot = {}; }
    FIELDS(Component, slots)
    OPERATIONS(AttendanceCalendar, Component, ClickReceive)

private:
    void Refresh();

    Needed<SlotGenerator> slots;
    const AttendanceRules* rules = nullptr;
    Handler<> onChange;
    Subscription redDot;
};
