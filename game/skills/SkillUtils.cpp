#include "skills/SkillUtils.h"
#include "battle/PlayerStatUtils.h"
#include "data/SkillTables.h"
#include "engine/DeveloperCommand.h"

const MetaSkillInfo* SkillUtils::FindMetaInfo(Name dataId) { return MetaInfoManager::metaSkillInfos2.Find(dataId); }
const MetaSkillInfo* SkillUtils::FindMetaInfo(int id) { return MetaInfoManager::metaSkillInfos1.Find(id); }
const MetaSkillInfo* SkillUtils::GetEquipMetaInfo(int, int) { return NotBuilt("SkillUtils::GetEquipMetaInfo"), nullptr; }
int SkillUtils::GetLevel(int) { return NotBuilt("SkillUtils::GetLevel"), 0; }
int SkillUtils::GetAwakeLevel(int) { return NotBuilt("SkillUtils::GetAwakeLevel"), 0; }

float SkillUtils::GetFinalCoolTime(const MetaSkillInfo* skill)
{
    return (skill ? skill->coolTime : 1) * static_cast<float>(PlayerStatUtils::CoolTimeRate.ComputeValue());
}
