#include "hud/MainUIButtonPopup.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "equipment/ArtifactUtils.h"
#include "framework/EventUtils.h"
#include "framework/MainUIButton.h"
#include "framework/RedDotUtils.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/Windows.h"
#include "hud/MainUIGuideQuestPanel.h"
#include "player/ContentsLockUtils.h"
#include "player/PlayerUtils.h"
#include "quests/TutorialEffect.h"
#include "quests/Ways.h"
#include "shop/SpecialShopUtils.h"
#include "start/GameStart.h"
#include <algorithm>

POPUP(MainUIButtonPopup)
static const StartSteps::Fill bar{ StartStep::Buttons, +[]() -> Task<> { co_await MainUIButtonPopup::CreatePopup(); } };

namespace {
using PopupType = MainUIButtonPopup::PopupType;
struct Menu {
    PopupType type;
    std::string_view popup; // its class
    const char *title = "", *lockId = "";
    bool bringsOffers = false; // closing it may
};
constexpr Menu menus[] = {
    { PopupType::Training, "CharacterTrainingPopup", "ui_training", "MainUIButton_Training", true },
    { PopupType::Tactics, "TacticsPopup", "ui_tactics", "MainUIButton_Tactics", true },
    { PopupType::Equipment, "EquipmentPopup", "ui_equipment", "MainUIButton_Equipment", true },
    { PopupType::Contents, "ContentsPopup", "ui_dungeon", "MainUIButton_Dungeon" },
    { PopupType::QuestLog, "QuestLogPopup", "ui_mission", "MainUIButton_QuestLog" },
    { PopupType::Shop, "ShopPopup", "ui_shop", "MainUIButton_Shop" },
    { PopupType::Chat, "MainUIChatPopup" },
};
const Menu& MenuOf(PopupType type) { return menus[static_cast<int>(type) - 1]; }

bool IsOpen(const Menu& menu) { return PopupManager::Instance()->IsOnPopup(menu.popup); }
}

Task<Ref<MainUIButtonPopup>> MainUIButtonPopup::CreatePopup()
{
    const Ref<MainUIButtonPopup> bar = co_await PopupManager::CreatePopup<MainUIButtonPopup>();
    if (bar)
        bar->Object().MoveToFirst(); // below all that opens at its depth
    co_return bar;
}

void MainUIButtonPopup::OnCreated()
{
    CommonPopup::OnCreated();
    for (std::size_t i = 0; i < _buttons.size(); i++) {
        const PopupType type = menus[i].type;
        _buttons[i]->Init([this, type] { OnClickedBtn(type); });
        _buttons[i]->Object().Add<TutorialEffectGenerator>().LeadTo(menus[i].popup, Direction::UP);
        _lockedButtons[i]->onClick.Add([this, type] { OnClickedLockedBtn(type); });
    }
    EventUtils::Listen(Alive(), EventName::RefreshContentLock, { this, &MainUIButtonPopup::RefreshLockObject });
    EventUtils::Listen(Alive(), EventName::PopupShow, { this, &MainUIButtonPopup::OnShowPopup });
    EventUtils::Listen(Alive(), EventName::PopupHide, { this, &MainUIButtonPopup::OnHidePopup });
    EventUtils::Listen(Alive(), EventName::ArtifactMakeComplete, Handler<ServerArtifactInfo&>([this](ServerArtifactInfo&) { RefreshEquipmentRedDot(); }));
    EventUtils::Listen(Alive(), EventName::RefreshArtifact, { this, &MainUIButtonPopup::RefreshEquipmentRedDot }); // some were collected
    for (const auto tag : { RedDotUtils::EQUIPMENT_ANI, RedDotUtils::ARTIFACT_MAKE_COMPLETE })
        Alive().Keep(RedDotUtils::Find(tag)->Subscribe([this](bool) { RefreshEquipmentRedDot(); }));
    for (const EventName change : { EventName::RefreshGuideQuest, EventName::RefreshMission, EventName::RefreshStage })
        EventUtils::Listen(Alive(), change, { this, &MainUIButtonPopup::RefreshRewardDot });
    RefreshLockObject();
}

void MainUIButtonPopup::RefreshRewardDot()
{
    const auto quest = MainUIGuideQuestPanel::ComputeQuestData();
    _rewardDotGbj->SetActive(quest && quest->canReceive && PlayerUtils::IsOnRoad()); // no dungeon has the line to claim it from
}

void MainUIButtonPopup::RefreshLockObject()
{
    for (std::size_t i = 0; i < _buttons.size(); i++) {
        _buttons[i]->Object().Parent()->SetActive(PopupRegistration::Find(menus[i].popup));
        _btnLockSwitchComponents[i]->SetCase(ContentsLockUtils::CanEnterContents(menus[i].lockId) ? "Unlock" : "Lock");
    }
}

// --- one menu at a time -----------------------------------------------------------------------------------------------

PopupType MainUIButtonPopup::GetBtnType(const CommonPopup* popup)
{
    const auto menu = std::ranges::find_if(menus, [&](const Menu& menu) { return popup && popup->KindName() == menu.popup; });
    return menu == std::end(menus) ? PopupType::None : menu->type;
}

bool MainUIButtonPopup::IsLocked(std::string_view popup)
{
    const auto menu = std::ranges::find(menus, popup, &Menu::popup);
    return menu != std::end(menus) && *menu->lockId && !ContentsLockUtils::CanEnterContents(menu->lockId);
}

const char* MainUIButtonPopup::TitleOf(std::string_view popup)
{
    const auto menu = std::ranges::find(menus, popup, &Menu::popup);
    return menu == std::end(menus) ? "" : menu->title;
}

void MainUIButtonPopup::OnClickedBtn(PopupType type)
{
    MainUIButton& button = *_buttons[static_cast<int>(type) - 1];
    if (!button.IsOn())
        return HideAllDependencyPanels();
    if (type == PopupType::Contents && !PlayerUtils::IsOnRoad()) {
        button.ActiveBtn(false);
        for (const auto& popup : PopupManager::Instance()->Popups())
            if (popup && popup->IsActive() && popup->KindName() == "ContentsFailPopup")
                return popup->OnClickCancelButton(); // the fight is over: it leads back there
        return ToastPopup::CreatePopup("dungeon_stage").Forget();
    }
    const PopupRegistration& page = *PopupRegistration::Find(MenuOf(type).popup);
    const GuideStep* step = TutorialEffect::FindStepAt(button.Object());
    if (step && step->popup == page.name) // whoever follows the pointer comes to where it has led him, not to the tab where he was last
        page.openAt(std::string(step->tab), std::string(step->subTab)).Forget();
    else
        page.open().Forget();
}

static const Fill lockedMenus{ refusesLocked,
    +[](std::string_view popup) {
        if (!MainUIButtonPopup::IsLocked(popup))
            return false;
        ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(std::ranges::find(menus, popup, &Menu::popup)->lockId)).Forget();
        return true;
    } };

void MainUIButtonPopup::OnClickedLockedBtn(PopupType type) { refusesLocked(MenuOf(type).popup); }

void MainUIButtonPopup::OnClickedReturn()
{
    HideAllDependencyPanels();
    SpecialShopUtils::CheckFirstAcquisitionShop();
}

void MainUIButtonPopup::OnShowPopup(CommonPopup& popup)
{
    if (const PopupType type = GetBtnType(&popup); type != PopupType::None) {
        HideAllDependencyPanels(type);
        SetMenuOpen(type, true);
    }
}

void MainUIButtonPopup::OnHidePopup(CommonPopup& popup)
{
    if (const PopupType type = GetBtnType(&popup); type != PopupType::None)
        SetMenuOpen(type, false);
}

void MainUIButtonPopup::SetMenuOpen(PopupType type, bool isOpen)
{
    if (type != PopupType::Chat)
        _buttons[static_cast<int>(type) - 1]->ActiveBtn(isOpen);
    const bool isAnyOpen = std::ranges::any_of(menus, IsOpen);
    _centerDeco->SetActive(!isAnyOpen);
    _returnButton->SetActive(isAnyOpen);
}

void MainUIButtonPopup::HideAllDependencyPanels(PopupType except)
{
    for (const Menu& menu : menus) {
        if (menu.type == except || !IsOpen(menu))
            continue;
        if (menu.bringsOffers)
            SpecialShopUtils::CheckConditionPopupCloseChance();
        PopupManager::Instance()->HidePopup(menu.popup);
    }
    for (const char* besides : { "EventsPopup", "EventCollectionPopup" }) // where a page was
        PopupManager::Instance()->HidePopup(besides);
}

// On a window that is opened from a menu's page, or from the one it names. Another menu may open by itself, as the dungeons' does after a fight:
// without its page the window would lie over that one, and what the page does for it would never be done.
class ClosesWithMenu : public Component {
public:
    void OnEnabled() override
    {
        EventUtils::Listen(Shown(), EventName::PopupHide, Handler<CommonPopup&>([this](CommonPopup& closed) {
            if (page.empty() ? MainUIButtonPopup::GetBtnType(&closed) != PopupType::None : closed.KindName() == page)
                PopupManager::Instance()->HidePopup(Get<CommonPopup>());
        }));
    }
    FIELDS(Component, page)

private:
    std::string page;
};
COMPONENT(ClosesWithMenu)

// --- what the equipment's button tells --------------------------------------------------------------------------------

void MainUIButtonPopup::RefreshEquipmentRedDot()
{
    const bool isOn = RedDotUtils::GetValue(RedDotUtils::EQUIPMENT_ANI), hasArtifacts = RedDotUtils::GetValue(RedDotUtils::ARTIFACT_MAKE_COMPLETE);
    _equipmentRedDotGbj->SetActive(isOn && !hasArtifacts);
    _artifactRedDotGbj->SetActive(isOn && hasArtifacts);
    if (isOn && hasArtifacts)
        _artifactRedDotNumText->SetText(std::to_string(std::min(ArtifactUtils::GetCompletedMakeCount(), 99)));
}

void MainUIButtonPopup::ArtifactProgressUpdate()
{
    constexpr float makeSeconds = 2; // of one artifact
    const bool isMaking = ArtifactUtils::GetReservedMakeCount() > 0 && !IsOpen(MenuOf(PopupType::Equipment));
    _artifactProgressGbj->SetActive(isMaking);
    if (isMaking)
        _artifactProgressImg->fillAmount = ArtifactUtils::GetElapsedMakeTime() / makeSeconds;
}
