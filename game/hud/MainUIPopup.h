#pragma once
#include "data/SharedEnums.h"
#include "framework/PopupManager.h"
#include <optional>

enum class ContentsType : int;

// The frame of the main screen. It is always there; what stands around it comes and goes with the fight.
class MainUIPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/hud/MainUIPopup", .depthTag = UIUtils::DEPTH_20, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false };
    static Task<Ref<MainUIPopup>> CreatePopup() { return PopupManager::CreatePopup<MainUIPopup>(); }

    static void ShowRoad();
    static void ShowContents(ContentsType type, const std::optional<std::vector<ElementType>>& weaknessTypes);
    FIELDS(CommonPopup)
};
