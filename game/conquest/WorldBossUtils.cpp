#include "conquest/WorldBossUtils.h"
#include "engine/DeveloperCommand.h"

bool WorldBossUtils::IsInBattle(WorldBossType) { return NotBuilt("WorldBossUtils::IsInBattle"), false; }
