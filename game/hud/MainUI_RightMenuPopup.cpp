#include "hud/MainUI_RightMenuPopup.h"
#include "engine/Tween.h"
#include "framework/EventUtils.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "player/ContentsLockUtils.h"
#include "player/ServerSaveUtils.h"

POPUP(MainUI_RightMenuPopup)

const MainUI_RightMenuPopup::Entry MainUI_RightMenuPopup::entries[] = {
    { &MainUI_RightMenuPopup::postButton, RightMenuButton::Mail, "" },
    { &MainUI_RightMenuPopup::inventoryButton, RightMenuButton::Inventory, "" },
    { &MainUI_RightMenuPopup::settingButton, RightMenuButton::Setting, "" },
    { &MainUI_RightMenuPopup::noticeButton, RightMenuButton::Notice, "" },
    { &MainUI_RightMenuPopup::sleepButton, RightMenuButton::Sleep, "" },
    { &MainUI_RightMenuPopup::saveButton, RightMenuButton::Save, "" },
    { &MainUI_RightMenuPopup::webShopButton, RightMenuButton::WebShop, "" },
    { &MainUI_RightMenuPopup::rankingButton, RightMenuButton::Ranking, "MainUI_RightMenu_Ranking" },
    { &MainUI_RightMenuPopup::attendanceButton, RightMenuButton::Attendance, "MainUI_RightMenu_Attendance" },
    { &MainUI_RightMenuPopup::guildButton, RightMenuButton::Guild, "MainUI_RightMenu_Guild" },
    { &MainUI_RightMenuPopup::ajitoButton, RightMenuButton::Ajito, "MainUI_RightMenu_Ajito" },
    { &MainUI_RightMenuPopup::dailyTimeRewardButton, RightMenuButton::DailyTimeReward, "MainUI_DailyTimeReward" },
};

namespace {
struct SubMenu {
    bool isOpened = false;
};
struct ManualSave {
    double lastTime = 0; // real seconds since the start
};
}

bool MainUI_RightMenuPopup::IsSubMenuOpened() { return State<SubMenu>().isOpened; }

Task<Ref<MainUI_RightMenuPopup>> MainUI_RightMenuPopup::CreatePopup() { return PopupManager::ShowPopup<MainUI_RightMenuPopup>(); }

void MainUI_RightMenuPopup::OnCreated()
{
    CommonPopup::OnCreated();
    for (const Entry& entry : entries)
        (this->*entry.button)->Get<UIButton>()->onClick.Add([this, opens = entry.opens] {
            HideSubMenu();          // he has found what he wanted
            RightMenu::At(opens)(); // hidden without one
        });
    EventUtils::Listen(Alive(), EventName::RefreshContentLock, { this, &MainUI_RightMenuPopup::RefreshLockObject });
    RefreshLockObject();
}

void MainUI_RightMenuPopup::RefreshLockObject()
{
    for (const Entry& entry : entries)
        (this->*entry.button)->SetActive(RightMenu::At(entry.opens) && (!*entry.lockId || ContentsLockUtils::CanEnterContents(entry.lockId)));
}

void MainUI_RightMenuPopup::SetInfo() { OpenSubMenu(false, 0); }
void MainUI_RightMenuPopup::OnClickMenu()
{
    OpenSubMenu(!IsSubMenuOpened(), 0.2f);
    EventUtils::TriggerEventListener(EventName::RefreshGuideQuestEffect);
}
void MainUI_RightMenuPopup::HideSubMenu()
{
    if (IsSubMenuOpened())
        OnClickMenu();
}

void MainUI_RightMenuPopup::OpenSubMenu(bool isOpened, float seconds)
{
    State<SubMenu>().isOpened = isOpened;
    constexpr float closedX = 124;
    sliding.Kill();
    if (seconds <= 0) {
        holderRectTransform->SetAnchoredPosition({ isOpened ? 0 : closedX, holderRectTransform->AnchoredPosition().y });
        subMenuCanvasGroup->alpha = isOpened ? 1.0f : 0.0f;
        return subMenuCanvasGroup->Object().SetActive(isOpened);
    }
    subMenuCanvasGroup->Object().SetActive(true);
    sliding =
        Tween::Start(Alive())
            .Append(To::AnchoredX(*holderRectTransform, isOpened ? 0 : closedX, seconds, Ease::OutCubic))
            .Join(To::Alpha(*subMenuCanvasGroup, isOpened ? 1.0f : 0.0f, seconds, Ease::OutCubic))
            .OnComplete([this, isOpened] { subMenuCanvasGroup->Object().SetActive(isOpened); });
}

// --- the one button that needs no other screen ------------------------------------------------------------------------

static void SaveNow()
{
    constexpr double coolTime = 10; // seconds
    double& lastTime = State<ManualSave>().lastTime;
    if (GameTime::RealSeconds() < lastTime + coolTime)
        return ToastPopup::CreatePopup("save_cool_time").Forget();
    if (ServerSaveUtils::IsUpdateInFlight())
        return ToastPopup::CreatePopup("save_in_progress").Forget();
    ServerSaveUtils::UpdateServerInfos("ManualSave", { .onEnd = [&lastTime](bool isStored) {
        if (isStored)
            lastTime = GameTime::RealSeconds();
        ToastPopup::CreatePopup(isStored ? "save_complete" : "save_failed", { .isDone = isStored }).Forget();
    } });
    ServerSaveUtils::ShowIndicator().Forget();
}
static const RightMenu::Fill save{ RightMenuButton::Save, &SaveNow };
