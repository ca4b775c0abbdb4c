#include "engine/DateTime.h"
#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>

namespace {
namespace chrono = std::chrono;
constexpr std::int64_t inMillisecond = TimeSpan::second / 1000;

struct CalendarDay {
    int year, month, day;
};

chrono::year_month_day Chrono(CalendarDay day)
{
    return { chrono::year(day.year), chrono::month(static_cast<unsigned>(day.month)), chrono::day(static_cast<unsigned>(day.day)) };
}
constexpr std::int64_t Ticks(chrono::sys_days day) { return (day - chrono::sys_days(chrono::year(1) / 1 / 1)).count() * TimeSpan::day; }
constexpr std::int64_t unixStart = Ticks({}), lastTick = Ticks(chrono::year(10000) / 1 / 1) - 1;

CalendarDay Calendar(DateTime time)
{
    const chrono::year_month_day day = chrono::sys_days(chrono::days(time.DayNumber() - unixStart / TimeSpan::day));
    return { static_cast<int>(day.year()), static_cast<int>(static_cast<unsigned>(day.month())), static_cast<int>(static_cast<unsigned>(day.day())) };
}
// Of the month's last day when it is shorter.
DateTime Midnight(CalendarDay day)
{
    const auto wanted = Chrono(day);
    return { Ticks(wanted.ok() ? wanted : wanted.year() / wanted.month() / chrono::last) };
}

// Takes a number of up to so many digits off the front.
bool Take(std::string_view& text, std::size_t digits, int& number)
{
    const auto [end, error] = std::from_chars(text.data(), text.data() + std::min(digits, text.size()), number);
    text.remove_prefix(static_cast<std::size_t>(end - text.data()));
    return error == std::errc{} && number >= 0;
}
bool Take(std::string_view& text, std::string_view oneOf)
{
    const bool isThere = !text.empty() && oneOf.find(text.front()) != oneOf.npos;
    text.remove_prefix(isThere);
    return isThere;
}
std::string_view Trim(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n";
    const std::size_t first = std::min(text.find_first_not_of(blanks), text.size());
    return text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}
}

TimeSpan TimeSpan::Seconds(double seconds)
{
    const double ticks = seconds * second;
    return { std::abs(ticks) < 0x1p63 ? static_cast<std::int64_t>(ticks) : ticks > 0 ? INT64_MAX : INT64_MIN };
}

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second)
{
    return Midnight({ year, month, day }) + TimeSpan{ hour * TimeSpan::hour + minute * TimeSpan::minute + second * TimeSpan::second };
}

DateTime DateTime::FromUnixMilliseconds(std::int64_t milliseconds)
{
    const std::int64_t since = std::clamp(milliseconds, -unixStart / inMillisecond, lastTick / inMillisecond) * inMillisecond;
    return DateTime{ unixStart } + TimeSpan{ since };
}

std::int64_t DateTime::UnixMilliseconds() const { return (ticks - unixStart) / inMillisecond; }

DateTime DateTime::Parse(std::string_view text)
{
    text = Trim(text);
    std::int64_t milliseconds = 0;
    const char* const last = text.data() + text.size();
    if (const auto [end, error] = std::from_chars(text.data(), last, milliseconds); end == last && error == std::errc{})
        return FromUnixMilliseconds(milliseconds);

    CalendarDay day{};
    int hour = 0, minute = 0, second = 0, fraction = 0;
    if (!Take(text, 4, day.year) || !Take(text, "-/") || !Take(text, 2, day.month) || !Take(text, "-/") || !Take(text, 2, day.day))
        return {};
    if (Take(text, " T")) {
        if (!Take(text, 2, hour) || !Take(text, ":") || !Take(text, 2, minute))
            return {};
        if ((Take(text, ":") && !Take(text, 2, second)) || (Take(text, ".") && !Take(text, 9, fraction)))
            return {};
    }
    const bool isMoment = text.empty() && day.year >= 1 && Chrono(day).ok() && hour < 24 && minute < 60 && second < 60;
    return isMoment ? Of(day.year, day.month, day.day, hour, minute, second) : DateTime{};
}

int DateTime::Year() const { return Calendar(*this).year; }
int DateTime::Month() const { return Calendar(*this).month; }
int DateTime::Day() const { return Calendar(*this).day; }

DateTime DateTime::AddMonths(int months) const
{
    const auto day = Calendar(*this);
    const std::int64_t month = (day.year - 1) * 12 + day.month - 1 + std::int64_t{ months }; // since the earliest
    if (month < 0 || month >= 9999 * 12)
        return { month < 0 ? 0 : lastTick };
    return { Midnight({ static_cast<int>(month / 12 + 1), static_cast<int>(month % 12 + 1), day.day }).ticks + ticks % TimeSpan::day };
}

std::string DateTime::Text(std::string_view pattern) const
{
    const auto day = Calendar(*this);
    const struct {
        std::string_view name;
        int value;
    } fields[] = {
        { "yyyy", day.year },
        { "yy", day.year % 100 },
        { "MM", day.month },
        { "dd", day.day },
        { "HH", Hour() },
        { "mm", Minute() },
        { "ss", Second() },
    };
    std::string text;
    while (!pattern.empty()) {
        const auto* field = std::find_if(std::begin(fields), std::end(fields), [&](const auto& one) { return pattern.starts_with(one.name); });
        if (field == std::end(fields)) {
            text += pattern.front();
            pattern.remove_prefix(1);
            continue;
        }
        const std::string digits = std::to_string(field->value);
        text.append(field->name.size() - digits.size(), '0') += digits;
        pattern.remove_prefix(field->name.size());
    }
    return text;
}

DateTime operator+(DateTime time, TimeSpan span)
{
    if (span.ticks > 0)
        return { time.ticks + std::min(span.ticks, lastTick - time.ticks) };
    return { time.ticks + std::max(span.ticks, -time.ticks) };
}
