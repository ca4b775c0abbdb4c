#pragma once
#include "engine/Name.h"

struct MetaSkillInfo;
struct SkillCast;

// Turns one cast of an active skill into its objects on the field.
namespace SkillGeneratorUtils {
bool Generate(const SkillCast& cast); // no: the skill has nothing to show, like the hero's own lightning dash
void Make(Name path, SkillCast cast); // the objects of one template, as many as it asks for
}
