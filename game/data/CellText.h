#pragma once
#include <algorithm>
#include <string_view>

// How numbers and lists are written in tables.
namespace CellText {
inline std::string_view Trim(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n\v\f";
    const std::size_t first = text.find_first_not_of(blanks);
    return first == std::string_view::npos ? std::string_view{} : text.substr(first, text.find_last_not_of(blanks) - first + 1);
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
