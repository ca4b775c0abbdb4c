#pragma once
#include "engine/Name.h"

// All that the game knows of a season: while the calendar has one, a thing of it may come with anything that falls.
namespace EventSeasonUtils {
Name DrawStageDrop(); // empty: nothing
}
