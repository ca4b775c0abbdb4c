#pragma once
#include "engine/Task.h"
#include <string>

// What a player may do with his account. Each tells him how it ended.
namespace AccountUtils {
Task<bool> Link(std::string provider); // the guest's progress belongs to that provider's account from now on
Task<> Delete();                       // at the sign-in service and with the game, then the program ends
}
