#pragma once
#include "data/SharedEnums.h"
#include <span>

// How many of its four tiers a critical hit has reached.
NAMED_ENUM(CriticalType, Normal, Critical_1, Critical_2, Critical_3, Critical_4)
// Where a hit comes from.
NAMED_ENUM(AttackMethod, NormalAttack, ActiveSkill, PassiveSkill, PetAttack, GuardianSkill)

// The elements of a hit: a view of the list that the row of its skill holds.
using ElementTypes = std::span<const ElementType>;

// One hit as the damage formula has worked it out.
struct AttackResult {
    double damage = 0;
    CriticalType criticalType{};
    ElementTypes elementTypes;
};
