#pragma once
#include "engine/TextField.h"
#include "framework/PopupManager.h"

class PriceDisplay;

class NicknameChangePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/social/NicknameChangePopup", .IsSaveWhenHidePopup = false };

    void Show() override;
    void OnClickChange();
    FIELDS(CommonPopup, nicknameInputField, priceDisplay)
    OPERATIONS(NicknameChangePopup, CommonPopup, OnClickChange)

private:
    void Finish(const std::string& nickname);

    Needed<TextField> nicknameInputField;
    Needed<PriceDisplay> priceDisplay;
};
