#pragma once
#include "engine/Name.h"

namespace EventBoostingUtils {
double GetStageDropBoostValue(Name statId); // a factor on what falls on the road; 1 while no such event runs
}
