#pragma once
#include "data/SharedEnums.h"
#include <string>
#include <string_view>

// A value that grows with a level. A table writes it as five items: "10,2,100,0,FIX" is 10 and 2 more a level, up to
// level 100, in whole numbers.
class ReinforceData {
public:
    ReinforceData() = default; // 0 at every level
    explicit ReinforceData(std::string_view column) { Read(column); }
    // Anything but five items gives 0 at every level, an item that cannot be read counts as 0. Then the answer is false.
    bool Read(std::string_view column);

    double GetValue(double lv) const; // the PER kinds give shares: 0.1 for 10 %
    std::string GetDisplayValue(double lv) const;
    std::string GetAddDisplayValue() const; // the growth
    bool IsPerType() const { return IsPerType(abilityValueType); }
    static bool IsPerType(AbilityValueType kind) { return static_cast<int>(kind) & 1; }
    bool IsMaxLevel(double level) const { return maxLv != 0 && level >= maxLv; }

    double initValue = 0;
    double addValue = 0;
    double maxLv = 0; // 0 or less: no cap
    int digits = 0;   // decimal places; the PER kinds keep two more
    AbilityValueType abilityValueType{};
};
