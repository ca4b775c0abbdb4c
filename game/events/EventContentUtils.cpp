#include "events/EventContentUtils.h"
#include "engine/DeveloperCommand.h"

Task<> EventContentUtils::RefreshEventContent() { return NotBuilt("EventContentUtils::RefreshEventContent"), Task<>(); }
