#pragma once
#include "engine/DateTime.h"
#include "engine/Fields.h"

// How a time is written. All but MORE_SIMPLE_TIME name their units, so that one has hours but no days; the ALL kinds show every unit
// from the largest down, the others two.
NAMED_ENUM(TIME_TYPE, COMMON_TIME, SIMPLE_TIME, MORE_SIMPLE_TIME, ALL_TIME_DISPLAY, ALL_TIME_SIMPLE_DISPLAY)

namespace TimerUtils {
inline constexpr std::int64_t SECOND_TICKS = TimeSpan::second;
inline constexpr int day = 86400, hour = 3600, minute = 60; // seconds

DateTime ConvertUTCToKSTTime(DateTime utcTime);

// Weeks begin on Monday. Week 1 is that of 25 July 2022.
int GetWeekNumber(DateTime dateTime);
DateTime WeekNumberToDateTime(int weekNumber); // its first moment
std::int64_t WeekNumberToTicks(int weekNumber);

// In the player's language. Under ten seconds the number stands alone, and "-" for a time that is over.
std::string GetTimeString(TimeSpan ts, TIME_TYPE timeType);
}
