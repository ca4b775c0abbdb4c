#pragma once
#include "framework/PopupManager.h"
#include "network/NetworkReturnObject.h"

class TextField;

// A code that the player has been given, for goods.
class CouponPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/settings/CouponPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<CouponPopup>> CreatePopup() { return PopupManager::CreatePopup<CouponPopup>(); }

    void Show() override;
    void ClickConfirmButton();
    static void ProcessUseCoupon(const NetworkReturnObject& reply);
    FIELDS(CommonPopup, couponField)
    OPERATIONS(CouponPopup, CommonPopup, ClickConfirmButton)

private:
    Needed<TextField> couponField;
};
