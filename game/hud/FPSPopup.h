#pragma once
#include "framework/PopupManager.h"

class Label;

// For developers, over everything: frames a second, the hero's life, and what heals him. `do open FPSPopup`
class FPSPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/popups/FPSPopup", .depthTag = UIUtils::DEPTH_70, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false
    };
    static Task<Ref<FPSPopup>> CreatePopup() { return PopupManager::CreatePopup<FPSPopup>(); }

    void Show() override;
    FIELDS(CommonPopup, fpsText, hpText, healText)

private:
    LifeTask Watch();
    Needed<Label> fpsText, hpText, healText;
};
