#pragma once
#include <algorithm>
#include <charconv>
#include <string_view>
#include <type_traits>

// How numbers and lists are written in tables.
namespace CellText {
inline std::string_view Trim(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n\v\f";
    const std::size_t first = text.find_first_not_of(blanks);
    return first == std::string_view::npos ? std::string_view{} : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

// The whole text must be a number that fits, with blanks around it at most. False leaves 0.
template<class Number>
bool Parse(std::string_view text, Number& value)
{
    value = 0;
    text = Trim(text);
    if (text.starts_with('+'))
        text.remove_prefix(1);
    // "nan" and "inf" are no numbers here, nor is "+-1".
    if (text.empty() || (text.front() != '-' && text.front() != '.' && (text.front() < '0' || text.front() > '9'))
        || text.find_first_of("nN") != std::string_view::npos)
        return false;
    Number found{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), found);
    if (error != std::errc() || end != text.data() + text.size())
        return false;
    value = found;
    return true;
}

// Pieces stand between commas or blanks; empty ones don't count.
template<class Visit>
void ForEachPiece(std::string_view text, Visit&& visit)
{
    while (!text.empty()) {
        const std::size_t end = std::min(text.find_first_of(", "), text.size());
        if (end > 0)
            visit(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
}
inline bool IsNull(std::string_view piece) { return piece == "null" || piece == "Null"; }
}
