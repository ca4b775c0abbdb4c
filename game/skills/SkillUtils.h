#pragma once
#include "engine/Name.h"

struct MetaSkillInfo;

// The hero's active skills.
namespace SkillUtils {
const MetaSkillInfo* FindMetaInfo(Name dataId);
const MetaSkillInfo* FindMetaInfo(int id);
const MetaSkillInfo* GetEquipMetaInfo(int equipIndex, int presetIndex); // the slots are 0 to 5
int GetLevel(int id);
int GetAwakeLevel(int id);
float GetFinalCoolTime(const MetaSkillInfo* skill);
}
