#pragma once
#include "data/EquipmentTables.h"
#include "player/ServerManager.h"

class CostumeInfo : public ServerInfo {
public:
    int costumeId = 0;
    Saved<int> awake_level;
    FIELDS(ServerInfo, costumeId, awake_level)
};
class CostumeInfoManager : public ServerManager<CostumeInfoManager, CostumeInfo, &CostumeInfo::costumeId> {};

// What a preset wears; -1: nothing.
class CostumeEquipInfo : public ServerInfo {
public:
    int preset = 0;
    Saved<int> weapon = -1, armor = -1;
    FIELDS(ServerInfo, preset, weapon, armor)
};
class CostumeEquipInfoManager : public ServerManager<CostumeEquipInfoManager, CostumeEquipInfo, &CostumeEquipInfo::preset> {};

// Garments and weapon skins. One owns each once, and all that are owned add their stats; what a preset wears is only the look.
namespace CostumeUtils {
const MetaCostumeInfo* FindMetaCostumeInfo(int id);
const MetaCostumeInfo* FindMetaCostumeInfo(Name dataId);
bool IsOwnCostume(int costumeId);
CostumeInfo* FindCostumeInfo(int costumeId);
CostumeInfo* FindCostumeInfo(Name dataId);
void AddCostume(int costumeId); // a second one changes nothing
void AddCostume(Name dataId);

int GetEquipCostumeId(CostumeType costumeType, int presetIndex); // -1: none
bool IsEquippedCostume(const MetaCostumeInfo* row, int presetIndex);
void EquipCostume(int costumeId, int presetId); // only what is owned
void UnEquipCostume(const MetaCostumeInfo* row, int presetIndex);

int GetAwakeLevel(int costumeId);
inline bool IsNonAwake(const MetaCostumeInfo& row) { return row.maxAwake < 1; }
bool CanAwakeLevelUp(const MetaCostumeInfo& row);                                     // and says why not
bool AwakeLevelUp(const MetaCostumeInfo& row);                                        // and pays for it
std::vector<const MetaCostumeInfo*> GetInOrder(CostumeType type = CostumeType::NONE); // as they are shown; NONE: both kinds

void ApplyOwnValuesToPlayerStat();
}
