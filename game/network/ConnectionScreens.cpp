#include "network/ConnectionScreens.h"
#include "engine/Context.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/InputBlockers.h"
#include "framework/PopupManager.h"
#include "framework/ToastPopup.h"
#include "network/NetworkHelper.h"

static const Fill showing{ showRequestIndicator, &IndicatorUtils::Create };
static const Fill hiding{ hideRequestIndicator, &IndicatorUtils::HideIndicator };
static const Fill missing{ connectionMissing,
    +[] {
        if (!IsEndTold())
            ToastPopup::CreatePopup(LocalString::connectingCheck).Forget();
    } };
static const Fill losing{ connectionLost, +[](std::string source) { TellAndQuit("commonConnectFailDesc", std::move(source)); } };

namespace {
struct End {
    bool isTold = false;
};
}

bool IsEndTold() { return State<End>().isTold; }

static Task<> Tell(std::string text, std::string source)
{
    const Ref<ConfirmPopup> message = co_await ConfirmPopup::CreatePopup(
        std::move(text),
        [source] {
            NetworkHelper::QuitWithConnectionLog(source);
            IndicatorUtils::Create().Forget(); // the last save may take some seconds
        },
        {}, UIUtils::DEPTH_70);
    if (message)
        message->AddOnHide([] {
            State<End>().isTold = false;
            PopupManager::Instance()->SetBackSystemBlock(false);
        });
}
void TellAndQuit(std::string text, std::string source)
{
    if (Loop::IsEnding() || std::exchange(State<End>().isTold, true))
        return;
    GameTime::SetScale(0);
    PopupManager::Instance()->SetBackSystemBlock(true); // it would close what lies behind the message
    Tell(std::move(text), std::move(source)).Forget();
}
