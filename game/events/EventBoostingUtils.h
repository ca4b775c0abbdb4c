#pragma once
#include "data/EventTables.h"
#include "events/RewardLadder.h"

// Two boosts of what falls on the road, one free and one bought. Each lasts for so many seconds of play, once. Whether their event runs doesn't
// matter: only their pass needs it.
namespace EventBoostingUtils {
using Row = MetaEventBoostingBuffInfo;
const Row* FindBuffInfo(bool isPremium);
bool IsPremiumPurchased();
bool IsNormalBoostOn(); // the player has started it, once and for all
bool IsBuffActive(const Row* row);
double GetBoostTime(bool isPremium); // seconds; 0: not begun
double GetRemainBoostTime(bool isPremium);
bool StartNormalBuff(); // false: it was started before

double GetStageDropBoostValue(Name statId); // a factor on what falls on the road; 1 elsewhere
double GetAccumulatedConnectTime();         // minutes of play that the present pass has counted
bool IsPassRewardWaiting();
void FollowCalendar(); // pays what a pass that is over still owes
}
// The boost pass: rewards for minutes of play, and more of them for those who have bought it.
extern const RewardLadder BoostingPassRewards, BoostingPassPremiumRewards;
