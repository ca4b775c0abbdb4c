#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/InputBlockers.h"
#include "framework/ToastPopup.h"
#include "network/NetworkAPI.h"
#include "player/LoadingLayer.h"
#include "player/ServerSaveUtils.h"

// Without a connection the game stays: its last save could not arrive. Until it is clear nothing else can be touched.
static Task<> SaveAndQuit()
{
    co_await IndicatorUtils::Create();
    if (!co_await NetworkAPI::IsConnectNetwork()) {
        co_await IndicatorUtils::HideIndicator();
        co_await ToastPopup::CreatePopup(LocalString::connectingCheck);
        co_return;
    }
    ServerSaveUtils::UpdateServerInfos();
    co_await GameTime::Delay(1);
    Loop::Quit();
}

static const Fill question{ askToQuit, +[] {
    if (LayerManager::Instance()->IsOn<MainLayer>())
        YNPopup::CreatePopup("Quit_ConfirmPopup", [] { SaveAndQuit().Forget(); }).Forget();
} };
