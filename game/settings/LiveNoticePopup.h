#pragma once
#include "engine/Tween.h"
#include "framework/PopupManager.h"
#include "network/NetworkReturnObject.h"

class Label;

// Lines that cross the screen while the game runs, one after the other, each once.
namespace LiveNoticeUtils {
Task<> StartPoll(); // for the whole run
void ProcessSuccessGetLiveNotice(const NetworkReturnObject& reply);
}

class LiveNoticePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/settings/LiveNoticePopup",
        .depthTag = UIUtils::DEPTH_70,
        .isShowTriggered = false,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false };
    static Task<> OpenSample() { co_await PopupManager::ShowPopup<LiveNoticePopup>(std::string("The servers take a short nap"), 0.5f); }

    void SetInfo(const std::string& text, float start = 0); // from that share of its way to the left, and then it leaves
    void SetText(const std::string& text);                  // of the line that runs
    FIELDS(CommonPopup, band, liveText)

private:
    float Way() const; // from beyond one edge to beyond the other
    Needed<GroupAlpha> band;
    Needed<Label> liveText;
    Tween crossing;
};
