#pragma once
#include "data/EquipmentTables.h"

namespace CostumeUtils {
const MetaCostumeInfo* FindMetaCostumeInfo(int id);
const MetaCostumeInfo* FindMetaCostumeInfo(Name dataId);
int GetEquipCostumeId(CostumeType type, int preset); // -1: none
}
