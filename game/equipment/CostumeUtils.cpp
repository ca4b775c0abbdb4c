#include "equipment/CostumeUtils.h"
#include "engine/DeveloperCommand.h"

const MetaCostumeInfo* CostumeUtils::FindMetaCostumeInfo(int id) { return MetaInfoManager::metaCostumeInfos.Find(id); }
const MetaCostumeInfo* CostumeUtils::FindMetaCostumeInfo(Name dataId)
{
    for (const MetaCostumeInfo* row : MetaInfoManager::metaCostumeInfos)
        if (row->dataId == dataId)
            return row;
    return nullptr;
}
int CostumeUtils::GetEquipCostumeId(CostumeType, int) { return NotBuilt("CostumeUtils::GetEquipCostumeId"), -1; }
