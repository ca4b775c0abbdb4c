#pragma once
#include "engine/DateTime.h"
#include <string>

// The game's clock keeps Korea's time. What a player gets to read is the time of the place where he is.
namespace PlayersTime {
DateTime Of(DateTime kstTime);
std::string Text(DateTime kstTime); // day and hour, as his language writes them
}
