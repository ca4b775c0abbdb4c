#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// A point in time, counted in steps of 100 ns from the first day of the year 1. A text gives the time on the wall, a number
// of milliseconds the time in UTC.
struct DateTime {
    std::int64_t ticks = 0;
    bool isUtc = false;

    // "2024-01-31", "2024-01-31 09:00:00" or milliseconds since 1970; everything else is the empty date.
    static DateTime Parse(std::string_view text);
    std::string Text() const; // "2024-01-31 09:00:00"
    bool IsEmpty() const { return ticks == 0; }
    friend bool operator==(DateTime, DateTime) = default;
};
