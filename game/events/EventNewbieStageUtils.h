#pragma once
#include "engine/DateTime.h"
#include "events/RewardLadder.h"

// Rewards for the stages that a newcomer reaches. His time for them begins when a guide quest opens it; the steps open by the days of the
// calendar's entry, from 1.
namespace EventNewbieStageUtils {
void TryRecordContentsOpenTime();
DateTime GetEventEndDate(); // none: his time hasn't begun
bool IsEventOngoing();
int GetCurrentOpenDay();
int GetOpenDay(const LadderStep& step);
inline bool IsLockedByOpenDay(const LadderStep& step) { return GetCurrentOpenDay() < GetOpenDay(step); }
}
extern const RewardLadder EventNewbieStageRewards;
