/*
 * Answers each question with one pass over a loaded guild table and keeps no state of its own.
 * Level and member limit take the greatest value among the reached rows, while the raid lookups
 * take the last reached row in list order. Counting defeats builds on the raid level lookup.
 */
#include "data/GuildRules.h"
#include <algorithm>

// Row order doesn't matter here. With levels 1, 2 and 3 at 0, 100 and 300 exp, 299 gives 2 and 300
// gives 3.
static int HighestReached(int guildExp, int MetaGuildLevelInfo::* column, int least)
{
    int highest = least;
    for (const MetaGuildLevelInfo* row : MetaInfoManager::metaGuildLevelInfos)
        if (row->require_level_up_exp <= guildExp)
            highest = std::max(highest, row->*column);
    return highest;
}
int GuildRules::ComputeLevel(int guildExp) { return HighestReached(guildExp, &MetaGuildLevelInfo::guild_level, 1); }
int GuildRules::ComputeMaxMembers(int guildExp) { return HighestReached(guildExp, &MetaGuildLevelInfo::member_max_count, 0); }

// The last row of a ladder whose step is reached; the top one when none is.
template<class Row, class Base, class Step>
static const Row* FindReached(const MetaList<Row>& ladder, Step Base::* step, Step value)
{
    const Row* reached = nullptr;
    const Row* last = nullptr;
    for (const Row* row : ladder) {
        last = row;
        if (row->*step <= value)
            reached = row;
    }
    // Null comes out only for an empty ladder.
    return reached ? reached : last;
}
const MetaGuildRaidBossStatusInfo* GuildRules::FindRaidLevel(double dealAmount)
{
    return FindReached(MetaInfoManager::metaGuildRaidBossStatusInfos, &MetaBossLevelInfo::dealAmount, dealAmount);
}
const MetaGuildRaidBossInfo* GuildRules::FindRaidReward(int defeatCount)
{
    return FindReached(MetaInfoManager::metaGuildRaidBossInfos, &MetaGuildRaidBossInfo::defeatCount, defeatCount);
}

int GuildRules::CountDefeats(const std::vector<double>& dealAmounts)
{
    // Fights that reach levels 4 and 1 add 3 and 0.
    int count = 0;
    for (const double dealAmount : dealAmounts)
        if (const auto* row = FindRaidLevel(dealAmount))
            count += row->level - 1;
    return count;
}
