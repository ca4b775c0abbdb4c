#include "battle/skills/SkillGeneratorUtils.h"
#include "engine/DeveloperCommand.h"

bool SkillGeneratorUtils::Generate(const MetaSkillInfo&, GameObject&, GameObject&) { return NotBuilt("SkillGeneratorUtils::Generate"), false; }
