#pragma once
#include "engine/Tween.h"
#include "framework/PopupManager.h"

class Label;

// What somebody has achieved, told to everybody.
class AchievementNoticePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/social/AchievementNoticePopup",
        .depthTag = UIUtils::DEPTH_50,
        .isUnRelease = true,
        .isShowTriggered = false,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false };
    static Task<Ref<AchievementNoticePopup>> CreatePopup(std::string noticeMsg)
    {
        return PopupManager::ShowPopup<AchievementNoticePopup>(std::move(noticeMsg));
    }
    static Task<> OpenSample();
    void SetInfo(const std::string& noticeMsg);
    FIELDS(CommonPopup, noticeText, box)

private:
    Needed<Label> noticeText;
    Needed<GroupAlpha> box;
    Tween motion;
};
