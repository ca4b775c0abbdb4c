#include "data/ResetRules.h"
#include <algorithm>

// By the fields of the calendar, so that a clock which went back into another month begins anew, too.
bool ResetRules::IsNewMonth(DateTime before, DateTime now) { return before.Year() < now.Year() || before.Month() < now.Month(); }
bool ResetRules::IsNewDay(DateTime before, DateTime now) { return IsNewMonth(before, now) || before.Day() < now.Day(); }

static constexpr int days = 7; // of a week; the first day of all was a Monday
bool ResetRules::IsNewWeek(DateTime before, DateTime now)
{
    return before.Year() < now.Year() || (before.Year() == now.Year() && before.DayNumber() / days < now.DayNumber() / days);
}
DateTime ResetRules::NextWeek(DateTime now)
{
    return std::min(now.Date().AddDays(static_cast<double>(days - now.DayNumber() % days)), DateTime::Of(now.Year() + 1, 1, 1));
}
