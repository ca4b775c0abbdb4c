#pragma once
#include "engine/DateTime.h"
#include "engine/FeatureCalls.h"
#include <string>

// Who has something to ring for. Each adds what he knows now.
enum class AlarmSource { Reminders, Hideout, Count };
using AlarmSources = FeatureCalls<AlarmSource, void()>;

// Alarms that the device itself rings while the game is closed. Nothing rings on this machine: `do alarms` lists them.
namespace LocalPushManager {
void ScheduleAll(); // anew, for who wants them: at each start, and when one of the sources has changed
// An equal group at an equal time replaces the one before. What lies less than a minute ahead is left out.
void AddScheduleNotification(std::string title, std::string message, DateTime time, std::string group, bool isRepeated = false);
void LocalPushRemoveAllScheduled();
}
