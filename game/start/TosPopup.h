#pragma once
#include "engine/Widgets.h"
#include "framework/PopupManager.h"
#include "framework/UIButton.h"

// The terms of use and the privacy policy. Nobody plays before both are accepted and the server has noted it.
class TosPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/popups/TosPopup", .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false, .IsBlockBackButton = true
    };
    static Task<Ref<TosPopup>> CreatePopup() { return PopupManager::CreatePopup<TosPopup>(); }

    void OnCreated() override;
    void Show() override;
    void OnClickTermsOfUse() { ShowText(termsOfUseText); }
    void OnClickPIPP() { ShowText(privacyText); }
    void OnClickClosePopup() { ShowText({}); }
    void OnClickConfirm() { Confirm(this).Forget(); }
    FIELDS(CommonPopup, termsOfUseToggle, pippToggle, tosObject, priObject, confirmButton)
    OPERATIONS(TosPopup, CommonPopup, OnClickTermsOfUse, OnClickPIPP, OnClickClosePopup, OnClickConfirm)

private:
    enum Text { none, termsOfUseText, privacyText };
    void ShowText(Text text);
    bool HasBothConsents() const;
    void RefreshConfirm();
    static Task<> Confirm(Ref<TosPopup> self);

    Needed<CheckBox> termsOfUseToggle, pippToggle;
    Needed<GameObject> tosObject, priObject;
    Needed<UIButton> confirmButton;
};
