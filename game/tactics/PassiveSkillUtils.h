#pragma once
#include "tactics/TacticsRules.h"

// Passive skills, which answer the hero's attacks: PassiveSkillUtils.GetLevel(row->id).
using PassiveSkillRules = TacticsRulesOf<MetaPassiveSkillInfo, MetaInfoManager::metaPassiveSkillInfos1, MetaInfoManager::metaPassiveSkillInfos2,
    PassiveSkillInfoManager, PassiveSkillEquipInfoManager, PassiveSkillAlchemyInfoManager>;
extern const PassiveSkillRules PassiveSkillUtils;
