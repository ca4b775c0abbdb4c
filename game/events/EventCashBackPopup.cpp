#include "events/EventCashBackPopup.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "events/EventCashBackUtils.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/SlotGenerator.h"
#include "hud/MainUI_LeftMenuPopup.h"

POPUP(EventCashBackPopup)
static const LeftMenu::Fill button{ LeftMenuButton::CashBack,
    +[]() -> LeftMenuInfo {
        return { .isOpen = true,
            .picture = "pictures/items/item_cash_mileage",
            .name = Text("event_cashback"),
            .redDot = RedDotUtils::EVENT_CASH_BACK,
            .open = [] { EventCashBackPopup::CreatePopup().Forget(); } };
    } };

void EventCashBackPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshEventCashBack, { this, &EventCashBackPopup::SetInfo });
}

void EventCashBackPopup::SetInfo()
{
    amountText->SetText(FormatNumber(EventCashBackUtils::GetCurrentConditionAmount(), "N0"));
    std::size_t place = 0;
    steps->Show<LadderSlot>(EventCashBackUtils::GetListedSteps(), [&](LadderSlot& slot, const LadderStep& step) {
        slot.SetInfo(EventCashBackRewards, place++, step, { .need = Text("ui_mileage"), .amount = FormatNumber(step.need, "N0") });
    });
}
