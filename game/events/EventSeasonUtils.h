#pragma once
#include "engine/Name.h"

namespace EventSeasonUtils {
// What a successful drop brings besides: with a chance of `value_2` in a thousand the item with the number `value_1`, both of the
// event "EVENT_SEASON_STAGEDROP", as long as that runs and isMaximumAmountObtainedPerDay() is false. Empty: nothing.
Name DrawStageDrop();
void AddDailyEventPay(int amount);
}
