#include "engine/Context.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/InputBlockers.h"
#include "network/NetworkHelper.h"

static const Fill showing{ showRequestIndicator, &IndicatorUtils::Create };
static const Fill hiding{ hideRequestIndicator, &IndicatorUtils::HideIndicator };
namespace { struct Loss { bool isTold = false; }; } // however many requests meet it

static const Fill losing{ connectionLost, +[](std::string source) {
    if (Loop::IsEnding() || std::exchange(State<Loss>().isTold, true))
        return;
    ConfirmPopup::CreatePopup("commonConnectFailDesc", [source] { NetworkHelper::QuitWithConnectionLog(source); }, {}, UIUtils::DEPTH_70).Forget();
} };
