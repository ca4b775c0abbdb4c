#pragma once
#include "framework/PopupManager.h"

struct FadeOptions {
    bool isSetAlphaReset = true; // begin with a clear, or a black, curtain instead of the present one
    float duration = 0.3f;       // scaled seconds
    CancelToken token = {};
};

// A curtain over the screen: fade it out, change what lies below, fade it in again, which also hides it.
class FadePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/FadePopup",
        .depthTag = UIUtils::DEPTH_20,
        .isShowTriggered = false,
        .IsSaveWhenHidePopup = false,
        .CanDuplicatePopup = true,
        .CanHideUseBackButton = false,
        .IsBlockBackButton = true };
    static Task<Ref<FadePopup>> CreatePopup(std::string_view depth = kind.depthTag) { return PopupManager::CreatePopup<FadePopup>(depth); }

    // To black, and to clear. True when the token was cancelled: the curtain is hidden then.
    static Task<bool> FadeOut(Ref<FadePopup> self, FadeOptions options);
    static Task<bool> FadeIn(Ref<FadePopup> self, FadeOptions options);
    Task<bool> FadeOut(FadeOptions options = {}) { return FadeOut(this, std::move(options)); }
    Task<bool> FadeIn(FadeOptions options = {}) { return FadeIn(this, std::move(options)); }

    FIELDS(CommonPopup, fadeImage)

private:
    static Task<Wait> Fade(Ref<FadePopup> self, float to, FadeOptions options);
    void HideCurtain() { PopupManager::Instance()->HidePopup(this, { .sendHidePopupEvent = false }); }
    Needed<Graphic> fadeImage;
};
