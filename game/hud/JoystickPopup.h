#pragma once
#include "framework/PopupManager.h"

// A joystick over whatever is shown. The hero listens to the one that stands in the scene.
class JoystickPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/JoystickPopup",
        .depthTag = UIUtils::DEPTH_10,
        .isUnRelease = true,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false };
    static Task<Ref<JoystickPopup>> CreatePopup() { return PopupManager::CreatePopup<JoystickPopup>(); }
    FIELDS(CommonPopup)
};
