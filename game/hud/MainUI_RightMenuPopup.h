#pragma once
#include "engine/Tween.h"
#include "framework/PopupManager.h"

// The buttons of the menu on the right. One shows once its feature says what it opens, and its lock, if it has one, is open:
//     static const RightMenu::Fill open{ RightMenuButton::Mail, &OpenMail };
enum class RightMenuButton { Mail, Inventory, Setting, Notice, Sleep, Save, Ranking, Guild, Ajito, Attendance, DailyTimeReward, WebShop, Count };
using RightMenu = FeatureCalls<RightMenuButton, void()>;

// Beside the fight on the right: what the player opens often, and a second row that slides in with what he needs now and then.
class MainUI_RightMenuPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/hud/MainUI_RightMenuPopup", .depthTag = UIUtils::DEPTH_20, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false
    };
    static Task<Ref<MainUI_RightMenuPopup>> CreatePopup();
    static bool IsSubMenuOpened();

    void SetInfo(); // closes the second row at once
    void OnClickMenu();
    void HideSubMenu();
    void RefreshLockObject();

    void OnCreated() override;
    FIELDS(CommonPopup, holderRectTransform, subMenuCanvasGroup, postButton, inventoryButton, settingButton, noticeButton, sleepButton, saveButton,
        rankingButton, guildButton, ajitoButton, attendanceButton, dailyTimeRewardButton, webShopButton)
    OPERATIONS(MainUI_RightMenuPopup, CommonPopup, OnClickMenu)

private:
    struct Entry {
        Needed<GameObject> MainUI_RightMenuPopup::* button;
        RightMenuButton opens;
        const char* lockId;
    };
    static const Entry entries[];
    void OpenSubMenu(bool isOpened, float seconds);

    Needed<RectTransform> holderRectTransform;
    Needed<GroupAlpha> subMenuCanvasGroup;
    Needed<GameObject> postButton, inventoryButton, settingButton, noticeButton, sleepButton, saveButton;
    Needed<GameObject> rankingButton, guildButton, ajitoButton, attendanceButton, dailyTimeRewardButton, webShopButton;
    Tween sliding;
};
