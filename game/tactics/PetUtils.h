#pragma once
#include "tactics/TacticsRules.h"

// The pets beside the hero: PetUtils.GetLevel(row->id).
using PetRules = TacticsRulesOf<MetaPetInfo, MetaInfoManager::metaPetInfos1, MetaInfoManager::metaPetInfos2, PetInfoManager, PetEquipInfoManager, void>;
extern const PetRules PetUtils;
