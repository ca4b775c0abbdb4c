#pragma once
#include "engine/TextField.h"
#include "framework/PopupManager.h"

class BuyItemSlot;
enum class NameFault { None, TooShort, Signs, Words };

class NicknameChangePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/social/NicknameChangePopup", .IsSaveWhenHidePopup = false };
    static NameFault Check(const std::string& nickname);

    void Show() override;
    void OnClickChange();
    FIELDS(CommonPopup, nicknameInputField, priceDisplay)
    OPERATIONS(NicknameChangePopup, CommonPopup, OnClickChange)

private:
    void Finish(const std::string& nickname);

    Needed<TextField> nicknameInputField;
    Needed<BuyItemSlot> priceDisplay;
};
