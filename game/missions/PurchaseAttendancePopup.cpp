#include "missions/PurchaseAttendancePopup.h"
#include "data/MissionTables.h"
#include "data/ShopTables.h"
#include "displays/ItemDisplay.h"
#include "engine/Format.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SwitchComponent.h"
#include "hud/MainUI_LeftMenuPopup.h"
#include "player/ItemUtils.h"
#include "shop/ShopUtils.h"

POPUP(FirstCashAttendancePopup)
POPUP(RefundAttendancePopup)

// Until the last gift is gone.
static const LeftMenu::Fill buttons[] = {
    { LeftMenuButton::FirstCashAttendance,
        +[]() -> LeftMenuInfo {
            return { .isOpen = FirstCashAttendanceUtils.IsAllReceiveReward(),
                .picture = "pictures/menu/gift",
                .name = Text("ui_firstPurchase"),
                .redDot = RedDotUtils::FIRST_CASH_ATTENDANCE_EVENT_ANI,
                .open = [] { FirstCashAttendancePopup::CreatePopup().Forget(); } };
        } },
    { LeftMenuButton::RefundAttendance,
        +[]() -> LeftMenuInfo {
            return { .isOpen = RefundAttendanceUtils.IsAllReceiveReward(),
                .picture = "pictures/menu/jade",
                .name = Text("product_RefundAttendance"),
                .redDot = RedDotUtils::REFUND_ATTENDANCE,
                .open = [] { RefundAttendancePopup::CreatePopup().Forget(); } };
        } }
};

void FirstCashAttendancePopup::SetInfo() { Get<AttendanceCalendar>()->SetInfo(FirstCashAttendanceUtils); }

static const MetaProductInfo* FindProduct()
{
    const auto& days = MetaInfoManager::metaRefundAttendanceInfos;
    return days.Count() ? ShopUtils::FindMetaProductInfo(days[0]->productKey) : nullptr;
}

void RefundAttendancePopup::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshRefundAttendance, { this, &RefundAttendancePopup::SetInfo }); }

void RefundAttendancePopup::SetInfo()
{
    if (const MetaProductInfo* product = FindProduct())
        price->SetInfo(product->priceItemId, product->priceItemAmount);
    Get<AttendanceCalendar>()->SetInfo(RefundAttendanceUtils, { this, &RefundAttendancePopup::ShowToday });
}

void RefundAttendancePopup::ShowToday()
{
    buySwitch->SetCase(RefundAttendanceUtils.IsBought() ? "PurchaseComplete" : "Purchase");
    remainTimer->Object().SetActive(RefundAttendanceUtils.IsReceivedToday() && RefundAttendanceUtils.HasDaysLeft());
    remainTimer->SetInfo(GameUtils::GetKstNextDayTicks());
}

static void Buy(const MetaProductInfo* product)
{
    if (ShopUtils::ComputeBuyState(product) == BuyState::CanBuy)
        ShopUtils::BuyProduct(product, {});
    EventUtils::TriggerEventListener(EventName::RefreshRefundAttendance);
}

static Task<> AskToBuy(const MetaProductInfo* product)
{
    const std::string question =
        Format(Text("refund_attendnace_buy_confirm"), ItemUtils::GetItemName(product->priceItemId), FormatNumber(product->priceItemAmount, "N0"));
    if (const Ref<YNPopup> popup = co_await YNPopup::CreatePopup(question, [product] { Buy(product); }))
        popup->SetTopItemDisplay(product->priceItemId);
}

void RefundAttendancePopup::OnClickBuyRefundAttendance()
{
    const MetaProductInfo* product = FindProduct();
    if (!product || RefundAttendanceUtils.IsBought())
        return;
    switch (ShopUtils::ComputeBuyState(product)) {
    case BuyState::CanBuy: return AskToBuy(product).Forget();
    case BuyState::LackMoney:
        ConfirmPopup::CreatePopup(Format(Text("shopLackMoney"), ItemUtils::GetItemName(product->priceItemId))).Forget();
        return PopupManager::Instance()->HidePopup(this);
    case BuyState::LackCash: return YNPopup::CreatePopup("not_enough_cash", [] { PopupManager::Instance()->LeadTo("ShopPopup", "Asset", "Cash"); }).Forget();
    case BuyState::NeedBuyRequiredProdcut: return;
    case BuyState::NeedMoreBuyCount: return ConfirmPopup::CreatePopup("shopNeedMoreBuyCount").Forget();
    }
}
