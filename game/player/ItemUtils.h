#pragma once
#include "data/SharedEnums.h"
#include "engine/Name.h"
#include <utility>

// Everything that a player can own, by its id.
namespace ItemUtils {
double GetItemAmount(Name dataId);
inline bool HasItem(Name dataId, double amount) { return amount <= GetItemAmount(dataId); }
double AddItemWithEvent(Name dataId, double amount); // a negative amount is spent; answers what was really added
std::pair<RarityType, Name> FindDropItemInfo(Name dataId); // how it lies on the field
}
