#pragma once
#include "engine/Json.h"

// What the program has kept in a file of the player's folder; missing when there is none. One that can't be read is put aside as "FILE.broken", counts
// as none, and has a line in the log.
Json ReadKeptJson(std::string_view file);
