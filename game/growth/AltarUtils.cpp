#include "growth/AltarUtils.h"
#include "engine/DeveloperCommand.h"

bool AltarUtils::IsAutoSummonTribute() { return NotBuilt("AltarUtils::IsAutoSummonTribute"), false; }
