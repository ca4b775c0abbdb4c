#pragma once
#include "engine/GameObject.h"

// Skills that are being cast, and how long each still needs until the next time.
namespace ActiveSkillManager {
bool IsExpirationSkillCoolTime(Name skillId); // it can be used now
bool IsMythSkillUseLock();                    // a myth skill works, and no second one is cast by itself
void CreateSkill(Name skillId, GameObject& player, GameObject& target);
void AddSkillCoolTime(Name skillId, float coolTime);
}
