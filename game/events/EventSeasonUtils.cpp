#include "events/EventSeasonUtils.h"
#include "engine/DeveloperCommand.h"

Name EventSeasonUtils::DrawStageDrop() { return NotBuilt("EventSeasonUtils::DrawStageDrop"), Name(); }
void EventSeasonUtils::AddDailyEventPay(int) { NotBuilt("EventSeasonUtils::AddDailyEventPay"); }
