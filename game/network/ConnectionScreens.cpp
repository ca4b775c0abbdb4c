#include "framework/InputBlockers.h"
#include "network/NetworkHelper.h"

static const Fill showing{ showRequestIndicator, &IndicatorUtils::Create };
static const Fill hiding{ hideRequestIndicator, &IndicatorUtils::HideIndicator };
