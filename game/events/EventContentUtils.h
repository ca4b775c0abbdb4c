#pragma once
#include "engine/Task.h"

// The server's calendar of events.
namespace EventContentUtils {
Task<> RefreshEventContent();
}
