#pragma once
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

// A length of time in ticks of 100 ns. Too long ones end at the longest there is.
struct TimeSpan {
    static constexpr std::int64_t second = 10'000'000, minute = 60 * second, hour = 60 * minute, day = 24 * hour;
    std::int64_t ticks = 0;

    static TimeSpan Seconds(double seconds);
    static TimeSpan Days(double days) { return Seconds(days * 86400); }
    double TotalSeconds() const { return static_cast<double>(ticks) / second; }
    std::int64_t WholeSeconds() const { return ticks / second; } // toward zero
    TimeSpan operator-() const { return { ticks == INT64_MIN ? INT64_MAX : -ticks }; }
    friend auto operator<=>(TimeSpan, TimeSpan) = default;
};

enum class Weekday { Monday = 1, Tuesday, Wednesday, Thursday, Friday, Saturday, Sunday };

// A moment as a calendar and a clock on the wall show it, without a time zone. The earliest one, midnight of 1 January of
// the year 1, also stands for "none". Sums stay between it and the end of the year 9999.
struct DateTime {
    std::int64_t ticks = 0; // of 100 ns since the earliest

    static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static DateTime FromUnixMilliseconds(std::int64_t milliseconds); // since 1970, as UTC
    // "2024-01-31", "2024-01-31 09:00:00", or digits alone as milliseconds since 1970. Anything else gives none.
    static DateTime Parse(std::string_view text);

    bool IsEmpty() const { return ticks == 0; }
    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return static_cast<int>(ticks / TimeSpan::hour % 24); }
    int Minute() const { return static_cast<int>(ticks / TimeSpan::minute % 60); }
    int Second() const { return static_cast<int>(ticks / TimeSpan::second % 60); }
    int Millisecond() const { return static_cast<int>(ticks / (TimeSpan::second / 1000) % 1000); }
    Weekday DayOfWeek() const { return static_cast<Weekday>(DayNumber() % 7 + 1); }
    std::int64_t DayNumber() const { return ticks / TimeSpan::day; } // whole days between two dates: the difference
    std::int64_t UnixMilliseconds() const;

    DateTime Date() const { return { ticks - ticks % TimeSpan::day }; } // its midnight
    DateTime AddDays(double days) const { return *this + TimeSpan::Days(days); }
    DateTime AddMonths(int months) const; // 31 January and one month give the last of February
    // yyyy yy MM dd HH mm ss; all else stands as it is written.
    std::string Text(std::string_view pattern = "yyyy-MM-dd HH:mm:ss") const;

    friend DateTime operator+(DateTime time, TimeSpan span);
    friend DateTime operator-(DateTime time, TimeSpan span) { return time + -span; }
    friend TimeSpan operator-(DateTime to, DateTime from) { return { to.ticks - from.ticks }; }
    friend auto operator<=>(DateTime, DateTime) = default;
};
