#pragma once
#include "events/EventContentUtils.h"
#include "framework/PopupManager.h"

class BuyItemSlot;
class Label;
class RemainTimer;
class UIToggle;

// Tells of a summon that favours a piece now.
class EventSummonAlarmPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/events/EventSummonAlarmPopup", .depthTag = UIUtils::DEPTH_50, .IsSaveWhenHidePopup = false };
    static Task<Ref<EventSummonAlarmPopup>> CreatePopup(EventContentInfo entry) { return PopupManager::ShowPopup<EventSummonAlarmPopup>(std::move(entry)); }
    static Task<> OpenSample();

    void SetInfo(const EventContentInfo& entry);
    void OnShortcutBtn();

    void OnCreated() override;
    FIELDS(CommonPopup, nameText, itemSlot, remainTimer, dontShowToggle)
    OPERATIONS(EventSummonAlarmPopup, CommonPopup, OnShortcutBtn)

private:
    void OnDontShowToggle(UIToggle& toggle);
    Needed<Label> nameText;
    Needed<BuyItemSlot> itemSlot;
    Needed<RemainTimer> remainTimer;
    Needed<UIToggle> dontShowToggle;
    std::string switchKey; // of this event on this device
};

// When the game has loaded, if nothing else for sale has come up that day. Before a guide quest opens them they wait, and come after a reward.
namespace EventSummonAlarmManager {
bool HasNews(); // of a summon that he hasn't been told of yet: reminders leave it the day
Task<> ShowAlarm();
}
