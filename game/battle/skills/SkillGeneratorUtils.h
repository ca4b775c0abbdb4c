#pragma once
#include "engine/GameObject.h"

struct MetaSkillInfo;

// Turns one cast of an active skill into its objects on the field.
namespace SkillGeneratorUtils {
bool Generate(const MetaSkillInfo& row, GameObject& hero, GameObject& target); // no: there is nothing to make of it
}
