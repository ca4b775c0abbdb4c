#pragma once
#include "engine/DateTime.h"
#include <string>

// Alarms that the device itself rings while the game is closed. Nothing rings on this machine: `do alarms` lists them.
namespace LocalPushManager {
// An equal group at an equal time replaces the one before. What lies less than a minute ahead is left out.
void AddScheduleNotification(std::string title, std::string message, DateTime time, std::string group, bool isRepeated = false);
void LocalPushRemoveAllScheduled();
}
