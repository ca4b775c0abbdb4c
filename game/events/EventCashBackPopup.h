#pragma once
#include "framework/PopupManager.h"

class Label;
class SlotGenerator;

// The gifts for bought jade.
class EventCashBackPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/events/EventCashBackPopup" };
    static Task<Ref<EventCashBackPopup>> CreatePopup() { return PopupManager::ShowPopup<EventCashBackPopup>(); }

    void SetInfo();

    void OnEnabled() override;
    FIELDS(CommonPopup, amountText, steps)

private:
    Needed<Label> amountText;
    Needed<SlotGenerator> steps;
};
