#pragma once
#include <span>
#include <string>
#include <string_view>

enum class NameFault { None, TooShort, Signs, Words };

// What names may not hold, of players and of guilds.
struct NameRule {
    std::u32string_view signs;                  // beside those that no name may hold
    std::span<const std::string_view> reserved; // words, also inside others
    bool mindsCase = false;                     // of the reserved words
    int fewestLetters = 2;
};
namespace NameRules {
inline constexpr std::string_view reserved[] = { "GM", "영자", "운영자", "운영", "브람로", "BRAMLOW" };
inline constexpr NameRule nickname{ U"?", reserved }, guildRename{ U"?Ⅹ", reserved };
// Cyrillic small letters are refused only when a guild is founded.
inline constexpr NameRule guildFounding{ U"Ⅹабвгдеёжзийклмнопрстуфхцчшщъыьэюя", { reserved, 4 }, true, 1 };

NameFault Check(const std::string& name, const NameRule& rule);
}
