#pragma once
#include "engine/DateTime.h"

namespace StringUtils {
// The words "null" and "Null" count as empty: tables and replies write them for nothing.
inline bool IsNullOrEmpty(std::string_view str) { return str.empty() || str == "null" || str == "Null"; }
int GetParameterNumber(std::string_view stringFormat); // how many different placeholders; {0} and {0:F1} are two
std::string GetDateTimeText(DateTime dateTime);        // date, hour and minute in the player's language
}
