/*
 * Compares the formatting and reading of numbers, the filling of placeholders and the walk through
 * UTF-8 with results written out in tables. Rounding goes by the decimal digits one would write
 * down, not by the exact binary value, and floats keep fewer digits than doubles. Reading is
 * strict: a text is a number as a whole or not at all.
 */
#include "engine/Context.h"
#include "engine/Format.h"
#include "engine/Log.h"
#include "engine/Utf8.h"
#include <doctest/doctest.h>
#include <limits>

TEST_CASE("Numbers follow their pattern, and halves go away from zero")
{
    // 1.005 is stored as slightly less, yet counts as a half and gives 1.01. In the same way 0.1 +
    // 0.2 doesn't show the 4 that a double has at the 17th decimal. What rounds to zero loses its
    // minus, and D2 doesn't count the minus as a digit.
    struct {
        double number;
        const char* pattern;
        const char* text;
    } cases[] = {
        { 2.5, "F0", "3" },
        { -2.5, "F0", "-3" },
        { 1.005, "F2", "1.01" },
        { 0.1 + 0.2, "F17", "0.30000000000000000" },
        { -0.4, "F0", "0" },
        { 999.95, "F1", "1000.0" },
        { 9007199254740992, "F0", "9007199254740992" },
        { 1e21, "F0", "1000000000000000000000" },
        { 1234567.5, "N0", "1,234,568" },
        { 999, "N0", "999" },
        { -123456.789, "N2", "-123,456.79" },
        { 7, "D2", "07" },
        { -7, "D2", "-07" },
        { 123, "D2", "123" },
        { 7, "00", "07" },
        { 1234567, "#,##0", "1,234,567" },
        { 0, "#,##0", "0" },
        { 3, "0.0", "3.0" },
        { 12.04, "0.#", "12" },
        { 0.123456, "0.#####", "0.12346" },
        { 0.285, "0.###%", "28.5%" },
        { 0.00001, "0.###%", "0.001%" },
        { 1234.5678, "G6", "1234.57" },
        { 1234567, "G6", "1.23457E+06" },
        { 0.5, "G4", "0.5" },
        { 12345.678, "E4", "1.2346E+004" },
        { 0, "E4", "0.0000E+000" },
    };
    for (const auto& [number, pattern, text] : cases) {
        CAPTURE(text);
        CHECK(FormatNumber(number, pattern) == text);
    }
    // Widened to a double this is 2.3499999, which would give 2.3.
    CHECK(FormatNumber(2.35f, "F1") == "2.4");
    // Its magnitude is one more than an int64 can hold, so negating it to get rid of the sign
    // would overflow.
    CHECK(FormatNumber(std::numeric_limits<std::int64_t>::min(), "N0") == "-9,223,372,036,854,775,808");
}

TEST_CASE("Plain numbers keep 15 digits of a double and 7 of a float")
{
    // The form is chosen after rounding to 15 digits: 999999999999999.9 becomes 1E+15, while 1e14
    // with its 15 digits is written out.
    struct {
        double number;
        const char* text;
    } cases[] = {
        { 0.1, "0.1" },
        { 1e14, "100000000000000" },
        { 1e15, "1E+15" },
        { 1.5e20, "1.5E+20" },
        { 0.0001, "0.0001" },
        { 0.00001, "1E-05" },
        { 999999999999999.9, "1E+15" },
        { -0.0, "0" },
        { 1.0 / 3, "0.333333333333333" },
        { 1e-300, "1E-300" },
        { 123456.5, "123456.5" },
    };
    for (const auto& [number, text] : cases)
        CHECK(PlainNumber(number) == text);
    CHECK(PlainNumber(0.1f) == "0.1");
    // Eight digits are one too many for a float, hence the exponent and the rounded end.
    CHECK(PlainNumber(16777216.0f) == "1.677722E+07");
}

TEST_CASE("Placeholders are filled; one without an argument stays and is logged")
{
    const Context context;
    Log::SetEcho(false);
    // What was filled in isn't searched again, so the {0} inside the argument stays.
    CHECK(Format("{0:00}:{1:D2} {{{2}}} {0}", 5, std::size_t{ 7 }, "a{0}") == "05:07 {a{0}} 5");
    CHECK(Format("{0:F1}% {1}", 12.25f, 1e15) == "12.3% 1E+15");
    CHECK(Log::Lines().empty());
    CHECK(Format("{1} {x} {", "a") == "{1} {x} {");
    // One each for the index without an argument, the name that is no index, and the brace left
    // open.
    CHECK(Log::Count(Log::Level::Error) == 3);
}

TEST_CASE("Only a whole text that is a number is read as one")
{
    double number = 0;
    for (const char* text : { "1.5", " +1.5\t", "15e-1", "1.5E0" }) {
        CAPTURE(text);
        CHECK((ReadNumber(text, number) && number == 1.5));
    }
    for (const char* text : { "", " ", "1,5", "1.5x", "nan", "-inf", "+-1", "--1", "0x10", "1 5", "1e999" }) {
        CAPTURE(text);
        CHECK_FALSE(ReadNumber(text, number));
        // The loop above left 1.5 here, so a failed read has to set the number to 0.
        CHECK(number == 0);
    }
    int whole = 0;
    CHECK_FALSE(ReadNumber("2147483648", whole));
    CHECK_FALSE(ReadNumber("1.0", whole));
}

TEST_CASE("A text is walked by letters of any script, broken bytes included")
{
    std::string_view text = "a검\xF0\x9F\x90\xAF\xE2\x82z";
    // Not the number of letters taken below, which is five.
    CHECK(Utf8::Length(text) == 6);
    std::u32string letters;
    while (!text.empty())
        letters += Utf8::TakeLetter(text);
    CHECK((letters == U"a검🐯\uFFFDz"));
    // The range includes the zero that closes the literal.
    for (const char32_t letter : U"a검ỗไ7_")
        CHECK((letter == 0 || Utf8::IsWordLetter(letter)));
    for (const char32_t letter : U" -🐯。")
        CHECK_FALSE(Utf8::IsWordLetter(letter));
}
