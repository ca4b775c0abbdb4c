#pragma once
#include "engine/Device.h"
#include <string>
#include <string_view>

// How settings call servers and languages. Keys are text ids.
namespace GlobalSettingUtils {
struct Language {
    SystemLanguage language;
    std::string_view tabKey, nameKey;
};
// In the order in which players choose them.
inline constexpr Language languages[] = {
    { SystemLanguage::Korean, "한국어", "language_kr" },
    { SystemLanguage::English, "English", "language_en" },
    { SystemLanguage::ChineseTraditional, "zht", "language_zht" },
    { SystemLanguage::ChineseSimplified, "zhs", "language_zhs" },
    { SystemLanguage::Japanese, "ja", "language_ja" },
    { SystemLanguage::Vietnamese, "vi", "language_vi" },
    { SystemLanguage::Thai, "th", "language_th" },
    { SystemLanguage::Indonesian, "id", "language_in" },
};
const Language& GetCurrentLanguage(); // English for one that the game doesn't speak

std::string_view GetServerNameKey(std::string_view serverKey); // empty for an unknown one
std::string GetCurrentServerDisplayName();
inline std::string_view GetCurrentLanguageNameKey() { return GetCurrentLanguage().nameKey; }
}
