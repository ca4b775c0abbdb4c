#pragma once
#include "events/RewardLadder.h"

// Gifts for the mileage that came with jade bought for money. What the player does with it afterwards doesn't matter.
extern const RewardLadder EventCashBackRewards;
namespace EventCashBackUtils {
double GetCurrentConditionAmount();
std::vector<LadderStep> GetListedSteps(); // some appear only once others are reached
void RefreshRedDot();
}
