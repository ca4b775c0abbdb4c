#include "data/DateTime.h"
#include "data/CellText.h"
#include <chrono>
#include <cstdio>

using namespace std::chrono;

namespace {
constexpr std::int64_t ticksInSecond = 10'000'000;
constexpr sys_days firstDay = 1y / January / 1;
}

DateTime DateTime::Parse(std::string_view text)
{
    if (std::int64_t milliseconds; CellText::Parse(text, milliseconds))
        return { (sys_days() - firstDay) / seconds(1) * ticksInSecond + milliseconds * (ticksInSecond / 1000), true };

    int part[6] = {};
    const std::string whole(text.substr(0, text.find('.')));
    const int count = std::sscanf(whole.c_str(), "%4d-%2d-%2d%*[ T]%2d:%2d:%2d", part, part + 1, part + 2, part + 3, part + 4, part + 5);
    const year_month_day day{ year(part[0]), month(part[1]), std::chrono::day(part[2]) };
    if ((count != 3 && count != 6) || !day.ok() || part[0] < 1 || part[3] > 23 || part[4] > 59 || part[5] > 59)
        return {};
    const seconds time = sys_days(day) - firstDay + hours(part[3]) + minutes(part[4]) + seconds(part[5]);
    return { time.count() * ticksInSecond };
}

std::string DateTime::Text() const
{
    if (IsEmpty())
        return {};
    const seconds time(ticks / ticksInSecond);
    const year_month_day day(firstDay + floor<days>(time));
    const hh_mm_ss clock(time % days(1));
    char text[40];
    std::snprintf(text, sizeof text, "%04d-%02u-%02u %02d:%02d:%02d", int(day.year()), unsigned(day.month()), unsigned(day.day()),
        int(clock.hours().count()), int(clock.minutes().count()), int(clock.seconds().count()));
    return text;
}
