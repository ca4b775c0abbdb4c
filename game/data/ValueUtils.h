#pragma once
#include "data/SharedEnums.h"
#include "engine/Format.h"

// Values whose kind says whether they are shares. 0.125 shows as "12.5%", or as "0.125" if it is none.
namespace ValueUtils {
constexpr bool IsPerType(AbilityValueType type) { return static_cast<int>(type) & 1; }
inline std::string GetDisplayValue(double value, bool isShare) { return FormatNumber(isShare ? value * 100 : value, "#,##0.###") + (isShare ? "%" : ""); }
inline std::string GetDisplayValue(double value, AbilityValueType valueType) { return GetDisplayValue(value, IsPerType(valueType)); }
}
