#include "data/MetaInfoManager.h"
#include "data/TextTables.h"
#include "framework/StringUtils.h"
#include "framework/TimerUtils.h"
#include "tests/TestGame.h"

namespace {
struct Texts : TestGame {
    Texts()
    {
        MetaInfoManager::Load({ &MetaInfoManager::META_LOCALIZING_INFO }, { { "LocalizingInfo", R"([
            {"localId":"TIME_SS","ko":"{0}s"}, {"localId":"TIME_HH_MM","ko":"{0}h {1}m"}, {"localId":"TIME_SIMPLE_MM_SS","ko":"{0:00}:{1:00}"},
            {"localId":"TIME_MORE_SIMPLE_HH","ko":"{0}h"}, {"localId":"TIME_MORE_SIMPLE","ko":"{0:00}:{1:00}"}, {"localId":"ALL_TIME_DISPLAY_DHMS","ko":"{0}d {1}h {2}m {3}s"},
            {"localId":"ALL_TIME_SIMPLE_DISPLAY_HMS","ko":"{0:00}:{1:00}:{2:00}"}, {"localId":"dateTimeText","ko":"{2}.{1:00}.{0} {3:00}:{4:00}"}])" } });
    }
};
}

TEST_CASE_FIXTURE(Texts, "A time shows its largest units in the style asked for")
{
    struct {
        double seconds;
        TIME_TYPE type;
        const char* text;
    } cases[] = {
        { -1, TIME_TYPE::COMMON_TIME, "-" },
        { -0.9, TIME_TYPE::COMMON_TIME, "0" },
        { 9.9, TIME_TYPE::ALL_TIME_DISPLAY, "9" },
        { 10, TIME_TYPE::COMMON_TIME, "10s" },
        { 45, TIME_TYPE::MORE_SIMPLE_TIME, "00:45" },
        { 60, TIME_TYPE::SIMPLE_TIME, "01:00" },
        { 86399, TIME_TYPE::COMMON_TIME, "23h 59m" },
        { 86399, TIME_TYPE::ALL_TIME_SIMPLE_DISPLAY, "23:59:59" },
        { 90061, TIME_TYPE::MORE_SIMPLE_TIME, "25h" },
        { 40 * 86400.0 + 1, TIME_TYPE::ALL_TIME_DISPLAY, "40d 0h 0m 1s" },
    };
    for (const auto& [seconds, type, text] : cases) {
        CAPTURE(text);
        CHECK(TimerUtils::GetTimeString(TimeSpan::Seconds(seconds), type) == text);
    }
}

TEST_CASE_FIXTURE(Texts, "A date follows the language's order")
{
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
