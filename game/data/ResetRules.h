#pragma once
#include "engine/DateTime.h"

// When counters begin anew, as client and server reckon alike: each day, each Monday and each month in Korea. A new year begins all three.
// `before` is when they last did, or when somebody counted last.
namespace ResetRules {
bool IsNewDay(DateTime before, DateTime now);
bool IsNewWeek(DateTime before, DateTime now);
DateTime NextWeek(DateTime now); // when the next one begins
bool IsNewMonth(DateTime before, DateTime now);
}
