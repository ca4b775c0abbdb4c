#pragma once
#include "framework/PopupManager.h"
#include "network/SocialRequests.h"

class Label;
class SlotGenerator;

// What the people behind the game announce, newest first. A dot says that the newest hasn't been read yet.
namespace NoticeUtils {
const std::vector<NoticeInfo>& Notices(); // of the last answer
Task<bool> RefreshNoticeList(bool isShowIndicator);
bool HasNewNotice();
void SaveNewNoticeKey(); // he has read them
}

class NoticeSlot : public Component {
public:
    void SetInfo(const NoticeInfo& notice);
    FIELDS(Component, titleText, bodyText)

private:
    Needed<Label> titleText, bodyText;
};

class NoticePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/settings/NoticePopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<NoticePopup>> CreatePopup(); // none without notices

    void Show() override;
    void Hide(bool isForceNotSave) override;
    void ClickCafeButton();
    void OnCreated() override;
    FIELDS(CommonPopup, slots, cafeButton)
    OPERATIONS(NoticePopup, CommonPopup, ClickCafeButton)

private:
    Needed<SlotGenerator> slots;
    Needed<GameObject> cafeButton;
};
