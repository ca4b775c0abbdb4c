#include "framework/TimerUtils.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include <algorithm>

static DateTime StandardDate() { return DateTime::Of(2022, 7, 25); }

DateTime TimerUtils::ConvertUTCToKSTTime(DateTime utcTime) { return utcTime + TimeSpan{ 9 * TimeSpan::hour }; }

// The six days before week 1 count to it as well.
int TimerUtils::GetWeekNumber(DateTime dateTime) { return static_cast<int>((dateTime.DayNumber() - StandardDate().DayNumber()) / 7) + 1; }
DateTime TimerUtils::WeekNumberToDateTime(int weekNumber) { return StandardDate().AddDays(7.0 * weekNumber - 7); }
std::int64_t TimerUtils::WeekNumberToTicks(int weekNumber) { return WeekNumberToDateTime(weekNumber).ticks; }

std::string TimerUtils::GetTimeString(TimeSpan ts, TIME_TYPE timeType)
{
    const std::int64_t seconds = ts.WholeSeconds();
    if (seconds < 0)
        return "-";
    if (seconds < 10)
        return std::to_string(seconds);

    // By the largest unit that isn't zero: days, hours, minutes, seconds.
    static constexpr const char* formats[][4] = {
        { "TIME_DD_HH", "TIME_HH_MM", "TIME_MM_SS", "TIME_SS" },
        { "TIME_SIMPLE_DD_HH", "TIME_SIMPLE_HH_MM", "TIME_SIMPLE_MM_SS", "TIME_SIMPLE_SS" },
        { "TIME_MORE_SIMPLE_HH", "TIME_MORE_SIMPLE_HH", "TIME_MORE_SIMPLE", "TIME_MORE_SIMPLE" },
        { "ALL_TIME_DISPLAY_DHMS", "ALL_TIME_DISPLAY_HMS", "ALL_TIME_DISPLAY_MS", "ALL_TIME_DISPLAY_S" },
        { "ALL_TIME_SIMPLE_DISPLAY_DHMS", "ALL_TIME_SIMPLE_DISPLAY_HMS", "ALL_TIME_SIMPLE_DISPLAY_MS", "ALL_TIME_SIMPLE_DISPLAY_S" },
    };
    const bool hasUnits = timeType != TIME_TYPE::MORE_SIMPLE_TIME; // without them hours and minutes would look like minutes and seconds
    const FormatArgument parts[] = { seconds / day, hasUnits ? seconds / hour % 24 : seconds / hour, seconds / minute % 60, seconds % 60 };
    const int largest = seconds >= day ? 0 : seconds >= hour ? 1 : seconds >= minute ? 2 : 3;
    const int first = hasUnits ? largest : std::clamp(largest, 1, 2);
    return FormatList(Text(formats[static_cast<int>(timeType)][largest]), parts + first, 4 - first);
}
