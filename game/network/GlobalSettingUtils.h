#pragma once
#include <string>
#include <string_view>

// How settings call servers and languages. Keys are text ids.
namespace GlobalSettingUtils {
struct Language {
    std::string_view tabKey, nameKey;
};
// In the order in which players choose them.
inline constexpr Language languages[] = {
    { "한국어", "language_kr" }, { "English", "language_en" }, { "zht", "language_zht" }, { "zhs", "language_zhs" },
    { "ja", "language_ja" }, { "vi", "language_vi" }, { "th", "language_th" }, { "id", "language_in" },
};

std::string_view GetServerNameKey(std::string_view serverKey); // empty for an unknown one
std::string GetCurrentServerDisplayName();
std::string_view GetCurrentLanguageNameKey();
}
