#pragma once
#include "engine/FeatureCalls.h"
#include <string>

enum class SystemLanguage : int;
inline FeatureCall<SystemLanguage()> currentLanguage{ "currentLanguage" }; // the player's choice

// Amounts as players read them, with the units of their language. Digits below the last group shown are dropped, never
// rounded: nobody should see more than there is.
//     1234567   1M 234K   123만 4567   123萬 4567
namespace NumberUtils {
// So many groups, the highest first; one that is zero is left out but counts. Below zero: the whole number alone.
std::string ComputeNumberString(double value, int displayGroupCount = 2);
std::string ComputeNumberStringENG(double value, int displayGroupCount = 2);
std::string ComputeNumberStringKOR(double value, int displayGroupCount = 2);
std::string ComputeNumberStringCN(double value, int displayGroupCount = 2);

std::string ComputeRomanNumber(int value); // 1 to 10, else empty
inline double Clamp(double doubleNumber, double min, double max) { return doubleNumber < min ? min : doubleNumber > max ? max : doubleNumber; }
}

namespace CacheText {
// Seconds with one decimal. Each is written once, for labels that change in every frame.
const std::string& GetCacheCoolTimeText(float value);
}
