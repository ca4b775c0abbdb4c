#include "framework/LocalUtils.h"
#include "framework/StringUtils.h"
#include "framework/TimerUtils.h"
#include "tests/TestGame.h"

TEST_CASE("A time shows its largest units in the style asked for")
{
    const TestGame game;
    const Fill texts{ findLocalText, +[](const std::string& id) -> std::string {
        constexpr std::pair<const char*, const char*> known[] = {
            { "TIME_SS", "{0}s" }, { "TIME_HH_MM", "{0}h {1}m" }, { "TIME_SIMPLE_MM_SS", "{0:00}:{1:00}" }, { "TIME_MORE_SIMPLE", "{0:00}:{1:00}" },
            { "ALL_TIME_DISPLAY_DHMS", "{0}d {1}h {2}m {3}s" }, { "ALL_TIME_SIMPLE_DISPLAY_HMS", "{0:00}:{1:00}:{2:00}" },
        };
        const auto* text = std::ranges::find(known, id, &std::pair<const char*, const char*>::first);
        return text == std::end(known) ? id : text->second;
    } };
    struct { double seconds; TIME_TYPE type; const char* text; } cases[] = {
        { -1, TIME_TYPE::COMMON_TIME, "-" },
        { -0.9, TIME_TYPE::COMMON_TIME, "0" },
        { 9.9, TIME_TYPE::ALL_TIME_DISPLAY, "9" },
        { 10, TIME_TYPE::COMMON_TIME, "10s" },
        { 45, TIME_TYPE::MORE_SIMPLE_TIME, "00:45" },
        { 60, TIME_TYPE::SIMPLE_TIME, "01:00" },
        { 86399, TIME_TYPE::COMMON_TIME, "23h 59m" },
        { 86399, TIME_TYPE::ALL_TIME_SIMPLE_DISPLAY, "23:59:59" },
        { 90061, TIME_TYPE::MORE_SIMPLE_TIME, "01:01" },
        { 40 * 86400.0 + 1, TIME_TYPE::ALL_TIME_DISPLAY, "40d 0h 0m 1s" },
    };
    for (const auto& [seconds, type, text] : cases) {
        CAPTURE(text);
        CHECK(TimerUtils::GetTimeString(TimeSpan::Seconds(seconds), type) == text);
    }
}

TEST_CASE("A date follows the language's order")
{
    const TestGame game;
    const Fill texts{ findLocalText, +[](const std::string&) -> std::string { return "{2}.{1:00}.{0} {3:00}:{4:00}"; } };
    CHECK(StringUtils::GetDateTimeText(DateTime::Of(2024, 3, 15, 7, 8, 9)) == "15.03.2024 07:08");
}

TEST_CASE("Weeks are counted from a Monday in July 2022")
{
    CHECK(TimerUtils::GetWeekNumber(DateTime::Of(2022, 7, 24)) == 1);
    CHECK(TimerUtils::GetWeekNumber(DateTime::Of(2022, 7, 31, 23, 59)) == 1);
    CHECK(TimerUtils::GetWeekNumber(DateTime::Of(2022, 8, 1)) == 2);
    CHECK(TimerUtils::GetWeekNumber(DateTime::Of(2022, 7, 18)) == 0);
    CHECK(TimerUtils::WeekNumberToDateTime(2) == DateTime::Of(2022, 8, 1));
    CHECK(TimerUtils::ConvertUTCToKSTTime(DateTime::Of(2022, 7, 31, 15)) == DateTime::Of(2022, 8, 1));
}
