/*
 * Turns numbers into text and back, and fills the placeholders of a format. A number that gets a
 * pattern becomes a Decimal first, is rounded on its decimal digits and is then written by Fixed
 * or Scientific, as the pattern asks. The other way, Read trims the blanks and accepts a text when
 * the whole of it is one number. FormatList uses both: it reads the place out of a placeholder and
 * lets that FormatArgument write itself.
 */
#include "engine/Format.h"
#include "engine/Log.h"
#include <algorithm>
#include <charconv>
#include <cmath>

namespace {
// 0.DIGITS times ten to the power of `point`, without zeros at the end.
struct Decimal {
    // 1234.5 is "12345" with a point of 4, and 0.05 is "5" with a point of -1. Zero has no digits,
    // a point of 0 and no sign.
    std::string digits;
    int point = 0;
    bool isNegative = false;

    // The digit behind the last one kept decides.
    void Round(int kept)
    {
        // The number is then less than a tenth of the last place wanted, as 0.04 is for whole
        // numbers.
        if (kept < 0)
            digits.clear();
        else if (kept < static_cast<int>(digits.size())) {
            const bool goesUp = digits[kept] >= '5';
            digits.resize(kept);
            if (goesUp) {
                // A nine that goes up becomes a zero, and zeros at the end aren't kept. 9.99 with
                // two digits loses both nines and turns into "1" with a point of 2, which is 10.
                // With nothing kept, 0.6 becomes 1 in the same way.
                while (!digits.empty() && digits.back() == '9')
                    digits.pop_back();
                if (digits.empty()) {
                    digits = "1";
                    point++;
                } else
                    digits.back()++;
            }
        }
        digits.erase(digits.find_last_not_of('0') + 1);
        // Forgets the sign too, so -0.001 with two decimals is 0.00 and not -0.00.
        if (digits.empty())
            *this = {};
    }
};

Decimal ToDecimal(std::int64_t number)
{
    // Working on the text spares the lowest int64, which has no positive counterpart, a case of
    // its own.
    std::string digits = std::to_string(number);
    const bool isNegative = digits.front() == '-';
    digits.erase(0, isNegative);
    // Taken before the zeros go: 1200 is "12" with a point of 4.
    const int point = static_cast<int>(digits.size());
    digits.erase(digits.find_last_not_of('0') + 1);
    return digits.empty() ? Decimal{} : Decimal{ digits, point, isNegative };
}

// More digits than 15 would only show how the machine keeps the number: 0.1 + 0.2 is 0.30000000000000004 there.
Decimal ToDecimal(double number, int significant)
{
    char written[64];
    const char* const text = written;
    // The number must be finite, or there is no exponent to find. 1.005 is written as 1.005 and
    // zeros, so two decimals later make 1.01 of it, though the double itself lies a little lower.
    const char* const end = std::to_chars(written, written + sizeof written, std::abs(number), std::chars_format::scientific, significant - 1).ptr;
    const char* const mark = std::find(text, end, 'e');
    Decimal decimal{ std::string(text, mark), 0, number < 0 };
    std::erase(decimal.digits, '.');
    // from_chars takes a minus but no plus, so a plus is stepped over.
    std::from_chars(mark + (mark[1] == '+' ? 2 : 1), end, decimal.point);
    // The text has one digit before its point, a Decimal none: 1.2345e+03 is 0.12345 times ten to
    // the power of 4.
    decimal.point++;
    decimal.Round(significant);
    return decimal;
}

struct Layout {
    int wholeDigits = 1; // at least
    int fewestDecimals = 0, mostDecimals = 0;
    bool hasThousands = false;
};

std::string Fixed(Decimal number, const Layout& layout)
{
    // Comes first, as a carry can move the point. 1234.567 with two decimals keeps 4 + 2 digits.
    number.Round(number.point + layout.mostDecimals);
    const int length = static_cast<int>(number.digits.size());
    // Places outside the digits are zeros: the last two of 1200, or those around the point of
    // 0.05.
    const auto digit = [&](int place) { return place >= 0 && place < length ? number.digits[place] : '0'; };

    std::string text(number.isNegative, '-');
    const int whole = std::max(number.point, layout.wholeDigits);
    for (int left = whole; left > 0; left--) {
        text += digit(number.point - left);
        // `left` counts this digit and those after it, so in 1234 the comma follows the 1, where
        // `left` is 4.
        if (layout.hasThousands && left > 1 && left % 3 == 1)
            text += ',';
    }
    const int decimals = std::max(layout.fewestDecimals, length - number.point);
    for (int i = 0; i < decimals; i++) {
        if (i == 0)
            text += '.';
        text += digit(number.point + i);
    }
    return text;
}

std::string Scientific(const Decimal& number, int fewestDecimals, std::size_t exponentDigits)
{
    // Writes the digits as they are, so the caller has to round before.
    std::string text = (number.isNegative ? "-" : "") + (number.digits.empty() ? "0" : number.digits.substr(0, 1));
    std::string decimals = number.digits.substr(std::min<std::size_t>(1, number.digits.size()));
    decimals.resize(std::max<std::size_t>(decimals.size(), fewestDecimals), '0');
    if (!decimals.empty())
        text += '.' + decimals;
    const int exponent = number.digits.empty() ? 0 : number.point - 1;
    const std::string power = std::to_string(std::abs(exponent));
    text += exponent < 0 ? "E-" : "E+";
    // The min keeps the unsigned difference from wrapping when the exponent is longer than asked,
    // as in 1E+100.
    return text.append(exponentDigits - std::min(exponentDigits, power.size()), '0') + power;
}

std::string General(Decimal number, int significant)
{
    // Rounding can lengthen the number, so it comes before the choice of form: 999999.5 with 6
    // digits becomes 1000000 and is written 1E+06.
    number.Round(significant);
    const int exponent = number.point - 1;
    if (!number.digits.empty() && (exponent >= significant || exponent < -4))
        return Scientific(number, 0, 2);
    return Fixed(number, { .mostDecimals = 99 });
}

// "#,##0.0#" and the like, with any letters around.
std::string Drawn(Decimal number, std::string_view pattern)
{
    const std::size_t first = std::min(pattern.find_first_of("0#."), pattern.size());
    const std::size_t end = std::min(pattern.find_first_not_of("0#.,", first), pattern.size());
    const std::string_view drawn = pattern.substr(first, end - first), whole = drawn.substr(0, drawn.find('.')),
                           decimals = drawn.substr(std::min(whole.size() + 1, drawn.size()));
    // 0.256 with "0.#%" becomes 25.6%. Zero keeps its point of 0, or it would show two whole
    // digits.
    if (pattern.find('%') != pattern.npos && !number.digits.empty())
        number.point += 2;
    const auto count = [](std::string_view text, char letter) { return static_cast<int>(std::count(text.begin(), text.end(), letter)); };
    // "#,##0.0#" gives at least one whole digit, one to two decimals and commas: 1234.5 becomes
    // 1,234.5.
    const Layout layout{ count(whole, '0'), count(decimals, '0'), static_cast<int>(decimals.size()), whole.find(',') != whole.npos };
    return std::string(pattern.substr(0, first)) + Fixed(number, layout) + std::string(pattern.substr(end));
}

std::string ByPattern(const Decimal& number, std::string_view pattern)
{
    int digits = 0;
    const char* const end = pattern.data() + pattern.size();
    // A pattern like "00" passes here as well, but matches no case below and ends in Drawn.
    const bool hasDigits = pattern.size() > 1 && std::from_chars(pattern.data() + 1, end, digits).ptr == end;
    digits = std::clamp(digits, 0, 99);
    if (pattern.size() == 1 || hasDigits)
        switch (pattern.front()) {
        case 'F':
        case 'N': digits = hasDigits ? digits : 2; return Fixed(number, { 1, digits, digits, pattern.front() == 'N' });
        case 'D': return Fixed(number, { .wholeDigits = std::max(digits, 1) });
        case 'G': return General(number, digits ? digits : 15);
        case 'E': {
            digits = hasDigits ? digits : 6;
            Decimal rounded = number;
            // One digit more than the decimals, for the one before the point.
            rounded.Round(digits + 1);
            return Scientific(rounded, digits, 3);
        }
        }
    return Drawn(number, pattern);
}

// NaN is asked for first, since it compares false with 0 and would come out as Infinity.
std::string Endless(double number) { return std::isnan(number) ? "NaN" : number < 0 ? "-Infinity" : "Infinity"; }

std::string ByPattern(double number, int significant, std::string_view pattern)
{
    if (!std::isfinite(number))
        return Endless(number);
    // The limit makes sure that the cast fits. The float 16777216 keeps its eight digits this way,
    // where rounding to 7 would give 16777220.
    const bool isWhole = std::abs(number) < 0x1p63 && std::trunc(number) == number; // keeps all its digits
    return ByPattern(isWhole ? ToDecimal(static_cast<std::int64_t>(number)) : ToDecimal(number, significant), pattern);
}

template<class Number>
bool Read(std::string_view text, Number& number)
{
    constexpr std::string_view blanks = " \t\r\n\v\f";
    // Set before anything can fail, so that a failure leaves 0.
    number = 0;
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    text.remove_suffix(text.size() - (text.find_last_not_of(blanks) + 1));
    // from_chars knows no plus. "+-5" keeps its plus and fails, instead of passing as -5.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    const bool isWord = text.find_first_of("nN") != text.npos; // "nan", "inf"
    Number found{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), found);
    // "12px" fails because its end isn't reached, and 70000 for a uint16 because it is out of
    // range.
    if (isWord || error != std::errc{} || end != text.data() + text.size())
        return false;
    number = found;
    return true;
}
}

std::string PlainNumber(double number) { return std::isfinite(number) ? General(ToDecimal(number, 15), 15) : Endless(number); }
std::string PlainNumber(float number) { return std::isfinite(number) ? General(ToDecimal(number, 7), 7) : Endless(number); }
std::string PlainNumber(std::int64_t number) { return std::to_string(number); }

std::string FormatNumber(double number, std::string_view pattern) { return ByPattern(number, 15, pattern); }
std::string FormatNumber(float number, std::string_view pattern) { return ByPattern(number, 7, pattern); }
std::string FormatNumber(std::int64_t number, std::string_view pattern) { return ByPattern(ToDecimal(number), pattern); }

bool ReadNumber(std::string_view text, int& number) { return Read(text, number); }
bool ReadNumber(std::string_view text, std::uint16_t& number) { return Read(text, number); }
bool ReadNumber(std::string_view text, std::int64_t& number) { return Read(text, number); }
bool ReadNumber(std::string_view text, float& number) { return Read(text, number); }
bool ReadNumber(std::string_view text, double& number) { return Read(text, number); }

int ReadNumbers(std::string_view text, float* numbers, int most)
{
    int count = 0;
    while (!text.empty()) {
        const std::size_t start = text.find_first_not_of(' ');
        if (start == std::string_view::npos)
            break;
        const std::size_t end = std::min(text.find(' ', start), text.size());
        // What was read before a failure stays in the list: "1 x" returns 0 and leaves 1 and 0
        // there.
        if (count == most || !ReadNumber(text.substr(start, end - start), numbers[count]))
            return 0;
        count++;
        text = text.substr(end);
    }
    return count;
}

std::string FormatArgument::Text(std::string_view pattern) const
{
    return std::visit(
        [&]<class T>(const T& it) -> std::string {
            // Decided while compiling, as no number function takes a text. A text ignores the
            // pattern.
            if constexpr (std::same_as<T, std::string>)
                return it;
            else
                return pattern.empty() ? PlainNumber(it) : FormatNumber(it, pattern);
        },
        value);
}

std::string FormatList(std::string_view format, const FormatArgument* arguments, std::size_t count)
{
    std::string text;
    for (std::size_t at = 0; at < format.size(); at++) {
        const char letter = format[at];
        if ((letter == '{' || letter == '}') && format.substr(at + 1).starts_with(letter))
            at++;
        else if (letter == '{') {
            // Ends before the closing brace: "{1:F1" has its colon at 2, which gives the place 1
            // and the pattern "F1".
            const std::string_view placeholder = format.substr(at, format.find('}', at) - at);
            const std::size_t colon = std::min(placeholder.find(':'), placeholder.size());
            int place = 0;
            if (ReadNumber(placeholder.substr(1, colon - 1), place) && place >= 0 && static_cast<std::size_t>(place) < count) {
                text += arguments[place].Text(placeholder.substr(std::min(colon + 1, placeholder.size())));
                // Lands on the closing brace, which the loop then steps over. The text filled in
                // isn't searched for placeholders.
                at += placeholder.size();
                continue;
            }
            Log::ErrorOnce("[Format] Nothing fills " + std::string(placeholder) + "} in \"" + std::string(format) + '"');
        }
        text += letter;
    }
    return text;
}
