#pragma once
#include "data/SummonRules.h"

// Summons of equipment raise the level of their kind, which draws better pieces and brings a reward for each level passed.
namespace SummonEquipmentUtils {
const MetaSummonEquipmentInfo* FindMetaInfo(EquipType equipType, int level);
const MetaSummonEquipmentInfo* GetCurrentMetaInfo(EquipType equipType); // null for a kind that isn't summoned
int GetSummonExp(EquipType equipType);                                  // summons so far
int ComputeLevel(EquipType equipType);
double ComputeRemainExp(EquipType equipType); // within the present level
double GetMaxExp(EquipType equipType);        // that ends it; 0 at the highest one

bool CanReceiveLevelReward(EquipType equipType);
ItemAmount GetLevelRewardItem(EquipType equipType); // the next one; empty: there is none
bool IsLevelRewardReceived(EquipType equipType, int level);
void ReceiveLevelReward(EquipType equipType);
void PassEmptyLevelRewards(); // levels that give nothing would hold up those after them
}
