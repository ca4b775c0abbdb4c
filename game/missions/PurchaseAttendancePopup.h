#pragma once
#include "framework/PopupManager.h"
#include "missions/AttendanceCalendar.h"

class PriceDisplay;
class RemainTimer;
class SwitchComponent;

// Gifts for a week, from the first purchase of jade on.
class FirstCashAttendancePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/missions/FirstCashAttendancePopup" };
    static Task<Ref<FirstCashAttendancePopup>> CreatePopup() { return PopupManager::ShowPopup<FirstCashAttendancePopup>(); }

    void SetInfo();
    FIELDS(CommonPopup)
};

// Gifts for a week that are goods themselves: they give back more jade than they cost.
class RefundAttendancePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/missions/RefundAttendancePopup" };
    static Task<Ref<RefundAttendancePopup>> CreatePopup() { return PopupManager::ShowPopup<RefundAttendancePopup>(); }

    void SetInfo();
    void OnClickBuyRefundAttendance();

    void OnEnabled() override;
    FIELDS(CommonPopup, buySwitch, price, remainTimer)
    OPERATIONS(RefundAttendancePopup, CommonPopup, OnClickBuyRefundAttendance)

private:
    void ShowToday();

    Needed<SwitchComponent> buySwitch; // "Purchase" or "PurchaseComplete"
    Needed<PriceDisplay> price;
    Needed<RemainTimer> remainTimer; // until the next gift
};
