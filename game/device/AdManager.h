#pragma once
#include "engine/Handler.h"
#include "framework/PopupManager.h"

class Label;

// Adverts that are watched for a reward.
namespace AdManager {
void ShowRewardAd(Handler<> onEarned); // nothing is called for one that wasn't watched to its end
}

// This machine has no service for adverts, so this stands in for one and ends as a script has chosen:
//     do ad cancel
class AdvertPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/device/AdvertPopup", .depthTag = UIUtils::DEPTH_70, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false };
    static Task<bool> Watch(); // false: it was left early, or there was none
    FIELDS(CommonPopup, countText)

private:
    Needed<Label> countText;
};
