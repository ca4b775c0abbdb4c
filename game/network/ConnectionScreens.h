#pragma once
#include <string>

// The game stands still behind a message, and ends with it. There is one at a time, however many requests meet the same trouble.
void TellAndQuit(std::string text, std::string source);
bool IsEndTold(); // such a message stands there
