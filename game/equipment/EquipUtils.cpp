#include "equipment/EquipUtils.h"
#include "engine/DeveloperCommand.h"

const MetaEquipmentInfo* EquipUtils::GetCurrentEquipInfo(EquipType) { return NotBuilt("EquipUtils::GetCurrentEquipInfo"), nullptr; }
int EquipUtils::GetAwakeLevel(Name) { return NotBuilt("EquipUtils::GetAwakeLevel"), 0; }
