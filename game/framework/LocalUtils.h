#pragma once
#include "engine/Device.h"
#include "engine/FeatureCalls.h"
#include "engine/Name.h"
#include "engine/Reactive.h"
#include <string>

// Filled by the tables. A null text: the id has no row.
inline FeatureCall<const std::string*(Name localId, SystemLanguage language)> findLocalText{ "findLocalText" };

// One take of a sound, in the player's language.
struct LocalSound {
    Name path; // empty: there is none
    float volume = 1;
    float replayDelay = 0; // seconds in which it isn't begun again
};
inline FeatureCall<LocalSound(Name localId)> findLocalSound{ "findLocalSound" };

// The player's language, and all texts in it. An id without a text shows itself, so a finished text may be passed too.
namespace LocalUtils {
std::string GetLocalText(std::string_view localId);

SystemLanguage CurrLanguage();                         // Korean until the saved choice is applied
void InitLanguageType();                               // applies that of --lang, the saved choice, or at the first start the device's
void SetLanguageType(SystemLanguage language);         // chosen, saved and told to everybody
std::string GetLanguageTypeToString();                 // "ko"
std::string GetSelectedLanguageTypeString();           // of the one that InitLanguageType applies
std::string GetShortCode(SystemLanguage language);     // a language that the game doesn't speak counts as English
std::string GetCultureString(SystemLanguage language); // "ko-KR"
bool IsGreaterChina();
bool IsLocalizationOther(); // one of those that the game speaks
void RefreshLanguage();     // the texts that stand on the screen

[[nodiscard]] Subscription OnLanguageChanged(std::function<void(std::string code)> listener);
[[nodiscard]] Subscription OnComplete(std::function<void()> listener); // the language has been applied
}

inline std::string Text(Name localId) { return LocalUtils::GetLocalText(localId.Text()); } // of an id; GetLocalText also takes finished texts
