#pragma once
#include "engine/Handler.h"
#include "framework/PopupManager.h"

class Label;

// Adverts that are watched for a reward.
namespace AdManager {
void ShowRewardAd(Handler<> onEarned); // nothing is called for one that wasn't watched to its end
}

// In what asks for an advert. Whoever sees none any more isn't told to watch: for him stands `taken` there, if there is one.
class AdvertWords : public Component {
public:
    void OnEnabled() override;
    FIELDS(Component, watched, taken)

private:
    void Refresh();
    std::vector<Ref<GameObject>> watched;
    Needed<GameObject> taken;
};

// This machine has no service for adverts, so this stands in for one and ends as a script has chosen:
//     do ad cancel
class AdvertPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/device/AdvertPopup",
        .depthTag = UIUtils::DEPTH_60,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false,
        .IsBlockBackButton = true }; // it would close what asked for the reward
    static Task<bool> Watch();       // false: it was left early, or there was none

    FIELDS(CommonPopup, countText)

private:
    Needed<Label> countText;
};
