#pragma once
#include "data/EquipmentTables.h"

namespace EquipUtils {
const MetaEquipmentInfo* GetCurrentEquipInfo(EquipType type); // what is worn there; null: nothing
int GetAwakeLevel(Name dataId);
}
