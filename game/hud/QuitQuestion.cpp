#include "battle/DpsDisplay.h"
#include "battle/StageManager.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/InputBlockers.h"
#include "framework/ToastPopup.h"
#include "hud/ContentsPanel.h"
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

static const Fill question{ askToQuit,
    +[] {
        if (!LayerManager::Instance()->IsOn<MainLayer>())
            return;
        PopupManager& popups = *PopupManager::Instance(); // what he has opened on the main screen goes first
        if (auto* menu = popups.FindPopup<MainUI_RightMenuPopup>(); menu && menu->IsActive() && menu->IsSubMenuOpened())
            return menu->HideSubMenu();
        if (auto* screen = popups.FindPopup<MainUIPopup>())
            if (auto* meter = screen->Object().GetInChildren<DpsDisplay>(); meter && meter->IsOpen())
                return meter->OnClickDisplayButton();
        if (StageManager::Instance()->CurrentStageType() == StageManager::Type::Contents)
            ContentsPanel::AskToRetreat().Forget();
        else
            YNPopup::CreatePopup("Quit_ConfirmPopup", [] { SaveAndQuit().Forget(); }).Forget();
    } };
