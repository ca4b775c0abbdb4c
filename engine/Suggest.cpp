#include "engine/Suggest.h"
#include <algorithm>
#include <cctype>
#include <numeric>

// How many letters have to be changed, added or left out; the case of a letter counts nothing.
static std::size_t Distance(std::string_view a, std::string_view b)
{
    std::vector<std::size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (std::size_t i = 0; i < a.size(); i++) {
        std::size_t diagonal = row[0]++;
        for (std::size_t j = 0; j < b.size(); j++) {
            const bool isSame = std::tolower(static_cast<unsigned char>(a[i])) == std::tolower(static_cast<unsigned char>(b[j]));
            const std::size_t best = std::min({ diagonal + !isSame, row[j] + 1, row[j + 1] + 1 });
            diagonal = row[j + 1];
            row[j + 1] = best;
        }
    }
    return row.back();
}

std::string DidYouMean(std::string_view wrong, const std::vector<std::string_view>& known)
{
    std::string_view closest;
    std::size_t least = wrong.size() / 3 + 2; // anything further away is another word
    for (const std::string_view name : known)
        if (const std::size_t distance = Distance(wrong, name); distance < least)
            closest = name, least = distance;
    return closest.empty() ? "" : "; did you mean " + std::string(closest) + "?";
}
