#pragma once
#include "data/SharedEnums.h"
#include "engine/Format.h"

// Values whose kind says whether they are shares. 0.125 shows as "12.5%", or as "0.125" if it is none.
namespace ValueUtils {
constexpr bool IsPerType(AbilityValueType type) { return static_cast<int>(type) & 1; }
inline std::string GetDisplayValue(double value, AbilityValueType valueType)
{
    return IsPerType(valueType) ? FormatNumber(value * 100, "0.###") + "%" : FormatNumber(value, "0.###");
}
}
