#pragma once
#include <functional>
#include <string>

// Levels given back for diamonds. `question` is a text id: {0} is their name, {1} the price. The player learns why it can't be, and is asked
// before it happens. Whether he was asked.
bool AskForReset(const std::string& question, double price, std::function<bool()> hasLevels, std::function<void()> reset);
