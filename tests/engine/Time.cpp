#include "engine/DateTime.h"
#include <doctest/doctest.h>

TEST_CASE("Dates are read as the server and the tables write them; what is no date is none")
{
    struct {
        const char* text;
        DateTime time;
    } cases[] = {
        { "2024-01-02 03:04:05", DateTime::Of(2024, 1, 2, 3, 4, 5) },
        { " 2024-02-29 ", DateTime::Of(2024, 2, 29) },
        { "2024-01-02 03:04:05.678", DateTime::Of(2024, 1, 2, 3, 4, 5) },
        { "1700000000000", DateTime::Of(2023, 11, 14, 22, 13, 20) },
        { "2023-02-29", {} },
        { "2024-01-02 24:00:00", {} },
        { "2024-13-01", {} },
        { "2024-01-02x", {} },
        { "soon", {} },
        { "", {} },
    };
    for (const auto& [text, time] : cases) {
        CAPTURE(text);
        CHECK(DateTime::Parse(text) == time);
    }
}

TEST_CASE("Calendar sums keep the time of day, clamp the day and never overflow")
{
    const DateTime leapDay = DateTime::Of(2024, 2, 29, 23, 59, 59);
    CHECK(leapDay.AddMonths(12).Text() == "2025-02-28 23:59:59");
    CHECK(leapDay.AddMonths(-2).Text("yyMMdd") == "231229");
    CHECK(leapDay.AddDays(1).Date() == DateTime::Of(2024, 3, 1));
    CHECK(leapDay.DayOfWeek() == Weekday::Thursday);
    CHECK(DateTime::Of(2024, 3, 1).DayNumber() - leapDay.DayNumber() == 1);
    CHECK(DateTime::FromUnixMilliseconds(leapDay.UnixMilliseconds()) == leapDay);

    const DateTime none, last = DateTime::Of(9999, 12, 31, 23, 59, 59);
    CHECK(none.Text() == "0001-01-01 00:00:00");
    CHECK((none - TimeSpan::Days(1)).IsEmpty());
    CHECK(none.AddMonths(-1).IsEmpty());
    CHECK(none - last < TimeSpan{});
    for (const DateTime late : { last + TimeSpan::Seconds(1e300), last.AddMonths(2'000'000'000), last.AddDays(1), DateTime::FromUnixMilliseconds(INT64_MAX) })
        CHECK(late.Text() == "9999-12-31 23:59:59");
    CHECK(DateTime::FromUnixMilliseconds(INT64_MIN).IsEmpty());
}
