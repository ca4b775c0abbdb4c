#pragma once
#include "data/SharedEnums.h"
#include "data/ShopTables.h"

// What client and server must reckon alike, from the same rows.
namespace SummonRules {
MetaRows<MetaSummonEquipmentInfo> GetLevels(EquipType equipType);                     // from 1 on
int ComputeLevel(EquipType equipType, int summonExp);                                 // 0 for a kind that isn't summoned
const MetaSummonTacticsInfo* FindMetaInfo(TacticsType tacticsType, int pickupItemId); // -1: the summon that favours nothing

// A ticket for each, while there are enough; else money, which brings mileage.
struct Price {
    Name itemId;
    double amount, mileage;
};
Price ComputePrice(const MetaSummonInfo& row, int count, double tickets);

const MetaImageInfo* FindPiece(EquipType equipType, int id);
const MetaImageInfo* FindPiece(TacticsType tacticsType, int id);

// A stele is chosen for the time up to the next Tuesday, and each choice counts its summons under a key of its own.
DateTime GetStelePickupResetTime(DateTime now);
std::string GetStelePickupKey(const std::string& eventKey, DateTime resetTime);
}
