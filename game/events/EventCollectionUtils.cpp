#include "events/EventCollectionUtils.h"
#include "engine/DeveloperCommand.h"

void EventCollectionUtils::AddExp(double) { NotBuilt("EventCollectionUtils::AddExp"); }
