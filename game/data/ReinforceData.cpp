#include "data/ReinforceData.h"
#include "data/CellText.h"
#include "data/ValueUtils.h"
#include "engine/Rounding.h"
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
    return IsPerType() ? RoundAwayFromZero(value * 0.01, digits + 2) : RoundAwayFromZero(value, digits);
}

std::string ReinforceData::GetDisplayValue(double lv) const { return ValueUtils::GetDisplayValue(GetValue(lv), abilityValueType); }
// A share is written as a percentage already.
std::string ReinforceData::GetAddDisplayValue() const { return FormatNumber(addValue, "0.###") + (IsPerType() ? "%" : ""); }
