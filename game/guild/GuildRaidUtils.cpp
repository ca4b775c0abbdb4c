#include "guild/GuildRaidUtils.h"
#include "engine/DeveloperCommand.h"

const MetaContentsInfo* GuildRaidUtils::FindCurrentRaid() { return NotBuilt("GuildRaidUtils::FindCurrentRaid"), nullptr; }
double GuildRaidUtils::GetMyRecord() { return NotBuilt("GuildRaidUtils::GetMyRecord"), 0; }
Task<bool> GuildRaidUtils::SubmitResult(double) { return NotBuilt("GuildRaidUtils::SubmitResult"), Task<bool>(); }
