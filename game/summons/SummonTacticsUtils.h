#pragma once
#include "data/SummonRules.h"
#include "engine/Task.h"

// Events in which summons of one kind favour a piece. In some the player chooses it, for a week at a time.
struct SummonPickup {
    std::string eventKey;
    TacticsType tacticsType{};
    int pickupItemId = 0;  // 0: not chosen yet
    std::string recordKey; // under which its summons are counted; of a chosen piece it ends with the week
    DateTime endTime;      // of the event, or of the choice where that ends earlier
    bool isSelectable = false;
};

namespace SummonTacticsUtils {
int GetSummonExp(TacticsType tacticsType, const std::string& key); // the key is empty for the usual summons
int GetReceiveCount(TacticsType tacticsType, const std::string& key);
int GetSummonAllExp(TacticsType tacticsType); // of all keys

std::vector<SummonPickup> FindPickups();    // that run now
Name GetLockId(const SummonPickup& pickup); // what has to be open for its card
std::vector<const MetaSummonTacticsInfo*> FindSelectablePickupMetaInfos(TacticsType tacticsType);
Task<bool> SelectStelePickup(std::string eventKey, int pickupItemId); // once a week

// Copies of the favoured piece for so many summons.
std::vector<const MetaSummonTacticsPickupInfo*> FindMetaPickupInfos(TacticsType tacticsType);
int GetNextPickupGoal(TacticsType tacticsType, const std::string& key); // so many summons bring the next ones; 0: there are no more
bool CanReceivePickupReward(const SummonPickup& pickup);
void ReceivePickupRewards(const SummonPickup& pickup); // all that are open
void FollowCalendar();                                 // pays those of favours that are over; others may run now
}
