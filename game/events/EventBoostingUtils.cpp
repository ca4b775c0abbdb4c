#include "events/EventBoostingUtils.h"
#include "engine/DeveloperCommand.h"

double EventBoostingUtils::GetStageDropBoostValue(Name) { return NotBuilt("EventBoostingUtils::GetStageDropBoostValue"), 1; }
