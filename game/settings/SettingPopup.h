#pragma once
#include "engine/Reactive.h"
#include "framework/PopupManager.h"
#include "network/NetworkAPI.h"

class Label;
class ProfileDisplay;
class SliderTouch;
class SwitchComponent;
class UIButton;
class UIToggle;
struct SettingUtils;

// A volume with its lever.
class VolumeLever : public Component {
public:
    void SetInfo(Reactive<float>& volume);
    FIELDS(Component, lever, amountText)

private:
    Needed<SliderTouch> lever;
    Needed<Label> amountText;
};

// The player's options, his account, and the ways to the people behind the game.
class SettingPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/settings/SettingPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<SettingPopup>> CreatePopup() { return PopupManager::CreatePopup<SettingPopup>(); }

    void Show() override;
    void ClickSave();
    void ClickCoupon();
    void ClickReview();
    void ClickCafe();
    void ClickMail();
    void ClickUidCopy();
    void ClickServer();
    void ClickGoogleLogin();
    void ClickAppleLogin();
    void ClickLogout();
    void ClickAccountDeleteButton();

    void OnCreated() override;
    FIELDS(CommonPopup, bgmSlider, sfxSlider, pushToggle, camShakeToggle, damageTextToggle, autoSleepToggle, stageDownToggle, simpleEffectToggle,
        nicknameButton, couponButton, blockUserButton, challengePresetButton, cafeButton, mailButton, accountDeleteButton, guestMark, switchLogin, profile,
        nicknameText, uidText)
    OPERATIONS(SettingPopup, CommonPopup, ClickSave, ClickCoupon, ClickReview, ClickCafe, ClickMail, ClickUidCopy, ClickServer, ClickGoogleLogin,
        ClickAppleLogin, ClickLogout, ClickAccountDeleteButton)

private:
    struct Option {
        Needed<UIToggle> SettingPopup::* toggle;
        Reactive<bool> SettingUtils::* value;
        void (*follow)(bool isOn);
    };
    struct Way {
        Needed<UIButton> SettingPopup::* button;
        const char* popup;
        const char* tab;
    };
    static const Option options[];
    static const Way ways[];
    static Task<> Link(Ref<SettingPopup> self, PlatformType platform);
    void RefreshNickname(); // it's changed from here
    void RefreshCoupons();
    void RefreshLoginButtons();

    Needed<VolumeLever> bgmSlider, sfxSlider;
    Needed<UIToggle> pushToggle, camShakeToggle, damageTextToggle, autoSleepToggle, stageDownToggle, simpleEffectToggle;
    Needed<UIButton> nicknameButton, couponButton, blockUserButton, challengePresetButton;
    Needed<GameObject> cafeButton, mailButton, accountDeleteButton, guestMark;
    Needed<SwitchComponent> switchLogin; // "NeedLogin" shows a guest what protects him; "LoginSuccess"
    Needed<ProfileDisplay> profile;
    Needed<Label> nicknameText, uidText;
};
