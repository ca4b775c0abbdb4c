#include "guild/GuildUtils.h"
#include "engine/DeveloperCommand.h"

double GuildUtils::ComputeGuildBuffEnhanceAmount() { return NotBuilt("GuildUtils::ComputeGuildBuffEnhanceAmount"), 0; }
