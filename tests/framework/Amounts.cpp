/*
 * Checks the helpers that turn amounts, cooldowns and colours into text, and the rounding beneath
 * such work, against tables of inputs and expected results. The tables hold the edge cases: exact
 * halves, negative zero, infinity, NaN and values past the range of the target type. The amount
 * test also swaps the function behind currentLanguage to see which style of units is chosen.
 */
#include "data/ValueUtils.h"
#include "engine/Device.h"
#include "engine/Rounding.h"
#include "framework/ColorUtils.h"
#include "framework/NumberUtils.h"
#include "framework/StringUtils.h"
#include "tests/TestGame.h"
#include <limits>

TEST_CASE("An amount shows its highest groups in the units of the language, and never more than there is")
{
    // English groups take three digits, Korean and Chinese four, and what lies below the last
    // group is cut off, not rounded: 1999999 in one group is 1M or 199만. Behind the named units
    // letters count on in base 26. Korean A stands for 10^72, so 2e176 lies (176 - 72) / 4 = 26
    // steps further and gets AA, the first pair after Z.
    struct {
        double value;
        int groups;
        const char* english;
        const char* korean;
        const char* chinese;
    } cases[] = {
        { 1234567, 2, "1M 234K", "123만 4567", "123萬 4567" },
        { 123456789, 2, "123M 456K", "1억 2345만", "1億 2345萬" },
        { 1000567, 2, "1M", "100만 567", "100萬 567" }, // a group of zero counts as shown
        { 100000000, 2, "100M", "1억", "1億" },
        { 9999, 2, "9K 999", "9999", "9999" },
        { 1999999, 1, "1M", "199만", "199萬" },
        { 999.9, 2, "999", "999", "999" },
        { 0.7, 2, "0", "0", "0" },
        { -0.0, 2, "0", "0", "0" },
        { 1000, 0, "", "", "" },
        { 5e15, 2, "5Qa", "5000조", "5000兆" },
        { 2e36, 1, "2aa", "2간", "2澗" },
        { 2e72, 1, "2am", "2A", "2A" }, // the first letter behind the named units
        { 2e176, 1, "200bu", "2AA", "2AA" },
        { std::numeric_limits<double>::max(), 1, "179dm", "1BH", "1BH" },
        { std::numeric_limits<double>::infinity(), 2, "∞", "∞", "∞" },
    };
    for (const auto& [value, groups, english, korean, chinese] : cases) {
        CAPTURE(value);
        CHECK(NumberUtils::ComputeNumberStringENG(value, groups) == english);
        CHECK(NumberUtils::ComputeNumberStringKOR(value, groups) == korean);
        CHECK(NumberUtils::ComputeNumberStringCN(value, groups) == chinese);
    }
    // Static, because a lambda turned into a plain function pointer can't capture a local; the
    // loop changes the language by writing here.
    static SystemLanguage language;
    const Fill choice{ currentLanguage, +[] { return language; } };
    struct {
        SystemLanguage language;
        const char* text;
    } languages[] = {
        { SystemLanguage::Korean, "1만" },
        { SystemLanguage::Chinese, "1萬" },
        { SystemLanguage::ChineseTraditional, "1萬" },
        { SystemLanguage::French, "10K" },
    };
    for (const auto& [chosen, text] : languages) {
        language = chosen;
        CHECK(NumberUtils::ComputeNumberString(10000) == text);
        // A negative amount gets no units in these languages and is rounded, its half away from
        // zero.
        CHECK(NumberUtils::ComputeNumberString(-1234.5) == "-1235");
    }
}

TEST_CASE("Rounding is named after what becomes of a half")
{
    // The values ending in .5 and 0.125 are exact in binary, so they are true halves. 1.005 is
    // stored slightly below its half and gives 1 both ways.
    struct {
        double value;
        int places;
        double away, even;
    } cases[] = {
        { 2.5, 0, 3, 2 },
        { 3.5, 0, 4, 4 },
        { -2.5, 0, -3, -2 },
        { 0.125, 2, 0.13, 0.12 },
        { 1.005, 2, 1, 1 },
        { 1.5e300, 2, 1.5e300, 1.5e300 },
    };
    for (const auto& [value, places, away, even] : cases) {
        CAPTURE(value);
        CHECK(RoundAwayFromZero(value, places) == away);
        CHECK(RoundToEven(value, places) == even);
    }
    CHECK(ToInteger(-2.9) == -2);
    // The fraction is dropped first, so this value still fits; beyond the range the result stops
    // at the nearer limit.
    CHECK(ToInteger(2147483647.5) == 2147483647);
    CHECK(ToInteger(1e300) == std::numeric_limits<int>::max());
    CHECK(ToInteger<std::int64_t>(-1e300) == std::numeric_limits<std::int64_t>::min());
    CHECK(ToInteger(std::nan("")) == 0);
}

TEST_CASE("Small texts of many screens")
{
    const TestGame game;
    const std::string& shown = CacheText::GetCacheCoolTimeText(2.25f);
    CHECK(shown == "2.2");
    // Compares addresses: both values round to 2.2 and must share one cached string.
    CHECK(&shown == &CacheText::GetCacheCoolTimeText(2.2f));
    CHECK(CacheText::GetCacheCoolTimeText(2.35f) == "2.3");
    CHECK(CacheText::GetCacheCoolTimeText(12) == "12.0");

    CHECK(ValueUtils::GetDisplayValue(0.125, AbilityValueType::PER_Q2) == "12.5%");
    CHECK(ValueUtils::GetDisplayValue(3, AbilityValueType::FIX) == "3");
    CHECK(NumberUtils::ComputeRomanNumber(9) == "IX");
    CHECK(NumberUtils::ComputeRomanNumber(11).empty());

    CHECK(StringUtils::IsNullOrEmpty("Null"));
    CHECK_FALSE(StringUtils::IsNullOrEmpty("NULL"));
    // Four closed placeholders with two different indices give 3, so neither of those counts may
    // replace this one.
    CHECK(StringUtils::GetParameterNumber("{0} of {1}, {0} {0:F1} {") == 3);
}

TEST_CASE("Colours are read and written as texts")
{
    CHECK(ColorUtils::HexToColor("#FF000080") == Color(Color32{ 255, 0, 0, 128 }));
    CHECK(ColorUtils::HexToColor("0xFF0000") == Color(1, 0, 0));
    CHECK(ColorUtils::ColorToHex(ColorUtils::HexToColor("866c50")) == "#866C50FF");
    CHECK(ColorUtils::ColorToHex(ColorUtils::GetCharacterLevelColor(19)) == "#1CF8EEFF");
    for (const char* wrong : { "", "#FF00", "#FF00G0", "red" })
        CHECK_THROWS(ColorUtils::HexToColor(wrong));
}
