#include "skills/ActiveSkillManager.h"
#include "engine/DeveloperCommand.h"

bool ActiveSkillManager::IsExpirationSkillCoolTime(Name) { return NotBuilt("ActiveSkillManager::IsExpirationSkillCoolTime"), true; }
bool ActiveSkillManager::IsMythSkillUseLock() { return NotBuilt("ActiveSkillManager::IsMythSkillUseLock"), false; }
void ActiveSkillManager::CreateSkill(Name, GameObject&, GameObject&) { NotBuilt("ActiveSkillManager::CreateSkill"); }
void ActiveSkillManager::AddSkillCoolTime(Name, float) { NotBuilt("ActiveSkillManager::AddSkillCoolTime"); }
