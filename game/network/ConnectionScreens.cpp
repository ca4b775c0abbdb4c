#include "framework/ConfirmPopup.h"
#include "framework/InputBlockers.h"
#include "network/NetworkHelper.h"

static const Fill showing{ showRequestIndicator, &IndicatorUtils::Create };
static const Fill hiding{ hideRequestIndicator, &IndicatorUtils::HideIndicator };
static const Fill losing{ connectionLost, +[](std::string source) {
    ConfirmPopup::CreatePopup("commonConnectFailDesc", [source] { NetworkHelper::QuitWithConnectionLog(source); }, {}, UIUtils::DEPTH_70).Forget();
} };
