#include "mastery/SteleUtils.h"
#include "engine/DeveloperCommand.h"

double SteleUtils::GetDirectDmgRate(AttackMethod, ElementTypes) { return NotBuilt("SteleUtils::GetDirectDmgRate"), 0; }
double SteleUtils::GetSkillDmgRate(Name) { return NotBuilt("SteleUtils::GetSkillDmgRate"), 0; }
int SteleUtils::GetSkillExtraCount(Name) { return NotBuilt("SteleUtils::GetSkillExtraCount"), 0; }
float SteleUtils::GetJeonroegyeokjeonLightningRadius() { return NotBuilt("SteleUtils::GetJeonroegyeokjeonLightningRadius"), 1.5f; }
Name SteleUtils::GetStelePrefabPath(Name, int) { return NotBuilt("SteleUtils::GetStelePrefabPath"), Name(); }
bool SteleUtils::IsDirectDmgDebugLog() { return false; }
void SteleUtils::DirectDmgLog(const std::string&) { NotBuilt("SteleUtils::DirectDmgLog"); }
