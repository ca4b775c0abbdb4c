#pragma once
#include "framework/PopupManager.h"

// The covers that InputBlockers.h counts.

class IndicatorPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/popups/IndicatorPopup", .depthTag = UIUtils::DEPTH_60, .isUnRelease = true, .CanHideUseBackButton = false, .IsBlockBackButton = true
    };
    static void Preload() { PopupManager::Preload(kind.path); }
};

class ScreenBlockPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/ScreenBlockPopup",
        .depthTag = UIUtils::DEPTH_50,
        .isUnRelease = true,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false,
        .IsBlockBackButton = true };
    static void Preload() { PopupManager::Preload(kind.path); }
};

class DontShowIndicatorPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/DontShowIndicatorPopup",
        .depthTag = UIUtils::DEPTH_70,
        .isUnRelease = true,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false,
        .IsBlockBackButton = true };
    static Task<> Preload() { return PopupManager::PreloadAsync(kind.path); }
};
