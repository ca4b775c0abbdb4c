#pragma once
#include "data/GuildTables.h"

// What client and server must reckon alike, from the same rows.
namespace GuildRules {
int ComputeLevel(int guildExp); // at least 1
int ComputeMaxMembers(int guildExp);

// How far one fight gets with the raid's boss. Each level that he climbs counts as one defeat.
const MetaGuildRaidBossStatusInfo* FindRaidLevel(double dealAmount);
int CountDefeats(const std::vector<double>& dealAmounts);
const MetaGuildRaidBossInfo* FindRaidReward(int defeatCount);
}
