#pragma once
#include <string>

// Scripts and developers steer the game server of their machine. The game stands still until it has answered.
namespace ServerOperator {
std::string Run(const std::string& command); // "clock 2d"; throws when it can't be done
// In a script time passes faster than on the machine: the server's clock is moved along.
void KeepTime();
}
