#include "data/ReinforceData.h"
#include "data/CellText.h"
#include "engine/Format.h"
#include <algorithm>
#include <cmath>

bool ReinforceData::Read(std::string_view column)
{
    *this = {};
    std::string_view items[5];
    int count = 0;
    CellText::ForEachPiece(column, [&](std::string_view item) {
        if (count < 5)
            items[count] = item;
        count++;
    });
    if (count != 5)
        return false;

    int wrong = 0, cap = 0, kind = 0;
    wrong += !ReadNumber(items[0], initValue);
    wrong += !ReadNumber(items[1], addValue);
    wrong += !ReadNumber(items[2], cap);
    wrong += !ReadNumber(items[3], digits);
    maxLv = cap;
    if (const auto named = EnumFromName<AbilityValueType>(items[4]))
        abilityValueType = *named;
    else {
        wrong += !ReadNumber(items[4], kind);
        abilityValueType = static_cast<AbilityValueType>(kind);
    }
    return wrong == 0;
}

namespace {
// Halves go away from zero. 1.005 is a little less in binary and becomes 1 with two places.
double Round(double value, int places)
{
    static constexpr double powers[] = { 1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15 };
    if (std::abs(value) >= 1e16)
        return value;
    const double power = powers[std::clamp(places, 0, 15)];
    double whole = 0;
    const double rest = std::modf(value * power, &whole);
    if (std::abs(rest) >= 0.5)
        whole += std::copysign(1, rest);
    return whole / power;
}
}

double ReinforceData::GetValue(double lv) const
{
    if (maxLv > 0 && lv > maxLv)
        lv = maxLv;
    double value = 0;
    switch (abilityValueType) {
    case AbilityValueType::FIX:
    case AbilityValueType::PER: value = initValue + lv * addValue; break;
    case AbilityValueType::FIX_Q:
    case AbilityValueType::PER_Q: value = initValue * std::pow(lv, addValue); break;
    case AbilityValueType::FIX_Q2:
    case AbilityValueType::PER_Q2: value = initValue * std::pow(addValue, lv); break;
    default: break; // the PERADD kinds have no value of their own
    }
    return IsPerType() ? Round(value * 0.01, digits + 2) : Round(value, digits);
}

std::string ReinforceData::GetDisplayValue(double lv) const { return Show(GetValue(lv) * (IsPerType() ? 100 : 1)); }
std::string ReinforceData::GetAddDisplayValue() const { return Show(addValue); }
std::string ReinforceData::Show(double value) const { return FormatNumber(value, "0.###") + (IsPerType() ? "%" : ""); }
