#pragma once
#include "data/EquipmentTables.h"
#include "player/ServerManager.h"

class EquipmentMasteryInfo : public ServerInfo {
public:
    EquipType equip_type{};
    Saved<int> reinforce_lv, awake_lv;
    FIELDS(ServerInfo, equip_type, reinforce_lv, awake_lv)
};
class EquipmentMasteryInfoManager : public ServerManager<EquipmentMasteryInfoManager, EquipmentMasteryInfo, &EquipmentMasteryInfo::equip_type> {};

// What the player has learnt of each kind of equipment, whatever he owns of it. It rises to the last level of its rarity, and then awakens:
// it goes on with the next rarity's row, from level 0.
namespace EquipmentMasteryUtils {
using Row = MetaEquipmentMasteryInfo;
const Row* FindMetaInfo(EquipType type); // where the player is
int GetReinforceLv(EquipType type);
int GetAwakeLv(EquipType type);
double GetReinforcePriceAmount(const Row& row);
bool IsMaxLevel(const Row& row);        // of this rarity
bool IsMaxAwake(const Row& row);        // there is no further one
void AddReinforceLevel(EquipType type); // both pay nothing
void AddAwakeLevel(EquipType type);
bool CanBuyLevel(EquipType type); // the next one, or the awakening after the last
bool BuyLevel(EquipType type);
void ApplyStatValuesToPlayerStat();
}
