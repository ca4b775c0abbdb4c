#include "equipment/EquipUtils.h"
#include "engine/DeveloperCommand.h"

const MetaEquipmentInfo* EquipUtils::GetCurrentEquipInfo(EquipType) { return NotBuilt("EquipUtils::GetCurrentEquipInfo"), nullptr; }
