#pragma once
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

// Numbers as texts and back, the same on every machine: a point before the decimals, whatever the device's own format.

// As requests and saved fields write them: at most 15 significant digits of a double and 7 of a float, no zeros at the end,
// and 1.5E+20 or 1E-05 once the number gets longer than that.
std::string PlainNumber(double number);
std::string PlainNumber(float number);
std::string PlainNumber(std::int64_t number);
inline std::string PlainNumber(int number) { return PlainNumber(std::int64_t{ number }); }

// By a pattern. Halves go away from zero.
//     F2 "1234.50"   N0 "1,235"   D3 "007"   G6 at most 6 digits   E4 "1.2345E+003"
//     0 a digit, # one only if it counts, a comma between them separates thousands: "#,##0.0#"; 0.#% counts in hundredths
std::string FormatNumber(double number, std::string_view pattern);
std::string FormatNumber(float number, std::string_view pattern);
std::string FormatNumber(std::int64_t number, std::string_view pattern);
inline std::string FormatNumber(int number, std::string_view pattern) { return FormatNumber(std::int64_t{ number }, pattern); }

// The whole text is one number that fits, with blanks around it at most; else false, and the number is 0.
bool ReadNumber(std::string_view text, int& number);
bool ReadNumber(std::string_view text, std::uint16_t& number);
bool ReadNumber(std::string_view text, std::int64_t& number);
bool ReadNumber(std::string_view text, float& number);
bool ReadNumber(std::string_view text, double& number);
// "1 0.5 3": how many stand there, or 0 when there are more than `most` or something else.
int ReadNumbers(std::string_view text, float* numbers, int most);

// What fills a placeholder: a number or a text.
class FormatArgument {
public:
    FormatArgument(std::string text) : value(std::move(text)) {}
    FormatArgument(std::string_view text) : value(std::string(text)) {}
    FormatArgument(const char* text) : value(std::string(text)) {}
    FormatArgument(double number) : value(number) {}
    FormatArgument(float number) : value(number) {}
    template<std::integral T>
        requires(!std::same_as<T, bool>)
    FormatArgument(T number) : value(static_cast<std::int64_t>(number))
    {
    }

    std::string Text(std::string_view pattern) const;

private:
    std::variant<std::string, std::int64_t, double, float> value;
};

// Fills the placeholders: Format("{0} / {1:F1} %", name, share). "{{" stands for a brace. A placeholder without an argument
// stays as it is, with a line in the log.
std::string FormatList(std::string_view format, const FormatArgument* arguments, std::size_t count);
template<class... A>
std::string Format(std::string_view format, const A&... arguments)
{
    const FormatArgument list[]{ arguments..., 0 };
    return FormatList(format, list, sizeof...(A));
}
