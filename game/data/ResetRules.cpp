#include "data/ResetRules.h"

// By the fields of the calendar, so that a clock which went back into another month begins anew, too.
bool ResetRules::IsNewMonth(DateTime before, DateTime now) { return before.Year() < now.Year() || before.Month() < now.Month(); }
bool ResetRules::IsNewDay(DateTime before, DateTime now) { return IsNewMonth(before, now) || before.Day() < now.Day(); }
bool ResetRules::IsNewWeek(DateTime before, DateTime now)
{
    constexpr int days = 7; // the first day of all was a Monday
    return before.Year() < now.Year() || (before.Year() == now.Year() && before.DayNumber() / days < now.DayNumber() / days);
}
