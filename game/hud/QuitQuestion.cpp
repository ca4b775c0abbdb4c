#include "battle/DpsDisplay.h"
#include "battle/EnemyGenerator.h"
#include "battle/StageManager.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/InputBlockers.h"
#include "framework/ToastPopup.h"
#include "hud/MainUIPopup.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "network/NetworkAPI.h"
#include "player/ServerSaveUtils.h"
#include "start/LoadingLayer.h"

// Without a connection the game stays: its last save could not arrive. Until it is clear nothing else can be touched.
static Task<> SaveAndQuit()
{
    co_await IndicatorUtils::Create();
    if (!co_await NetworkAPI::CanReachServer()) {
        co_await IndicatorUtils::HideIndicator();
        co_await ToastPopup::CreatePopup(LocalString::connectingCheck);
        co_return;
    }
    ServerSaveUtils::UpdateServerInfos();
    co_await GameTime::Delay(1);
    Loop::Quit();
}

static bool CanRetreat()
{
    const StageManager& stages = *StageManager::Instance();
    return stages.CurrentStageType() == StageManager::Type::Contents && stages.CurEnemyGenerator() && stages.CanRetreat() && !stages.IsChangingStage();
}

// A fight that ends meanwhile takes the question with it: its result is what the player sees next.
static Task<> AskToRetreat()
{
    const char* text = StageManager::Instance()->CurEnemyGenerator()->LosesByRetreat() ? "retreat_confirm_reached" : "retreat_confirm";
    const Ref<YNPopup> question = co_await YNPopup::CreatePopup(text, [] {
        if (CanRetreat())
            StageManager::Instance()->CurEnemyGenerator()->Retreat();
    });
    co_await GameTime::Until([question] { return !question || !question->Object().IsActive() || !CanRetreat(); });
    PopupManager::Instance()->HidePopup(question.Get());
}

static const Fill question{ askToQuit, +[] {
    if (!LayerManager::Instance()->IsOn<MainLayer>())
        return;
    PopupManager& popups = *PopupManager::Instance(); // what he has opened on the main screen goes first
    if (auto* menu = popups.FindPopup<MainUI_RightMenuPopup>(); menu && menu->IsSubMenuOpened())
        return menu->HideSubMenu();
    if (auto* screen = popups.FindPopup<MainUIPopup>())
        if (auto* meter = screen->Object().GetInChildren<DpsDisplay>(); meter && meter->IsOpen())
            return meter->OnClickDisplayButton();
    if (StageManager::Instance()->CurrentStageType() != StageManager::Type::Contents)
        YNPopup::CreatePopup("Quit_ConfirmPopup", [] { SaveAndQuit().Forget(); }).Forget();
    else if (CanRetreat())
        AskToRetreat().Forget();
} };
