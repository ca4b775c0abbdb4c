#pragma once
#include "engine/Fields.h"

NAMED_ENUM(WorldBossType, None, WorldBoss01, WorldBoss02, WorldBoss03, WorldBoss10 = 10)

namespace WorldBossUtils {
bool IsInBattle(WorldBossType type); // the fight against it is under way
}
