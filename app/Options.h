#pragma once
#include "engine/StartOptions.h"

// Reads the program's arguments. Empty when they make no sense; what would has been printed then.
std::optional<StartOptions> ReadOptions(int count, char** arguments);
