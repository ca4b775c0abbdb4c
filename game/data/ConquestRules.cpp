#include "data/ConquestRules.h"
#include "data/ConquestTables.h"
#include <algorithm>

static int Day(DateTime time) { return static_cast<int>(time.DayOfWeek()); }

int ConquestRules::GetCurrentSeason(DateTime now)
{
    static const DateTime first = DateTime::Of(2025, 2, 4);
    return now < first ? 0 : static_cast<int>((now - first).ticks / (7 * TimeSpan::day)) + 1;
}

int ConquestRules::GetSeasonIndex(DateTime now, int count)
{
    const int index = count ? GetCurrentSeason(now) % count : 1;
    return index ? index : count;
}
int ConquestRules::GetSeasonIndex(DateTime now)
{
    int count = 0;
    for (const MetaContentsConquestSeasonInfo* row : MetaInfoManager::metaContentsConquestSeasonInfos)
        count = std::max(count, row->season);
    return GetSeasonIndex(now, count);
}

bool ConquestRules::GetIsStartSeason(DateTime now) { return now.DayOfWeek() != Weekday::Monday; }
DateTime ConquestRules::GetRemainSeasonTime(DateTime now) { return now.Date().AddDays(8 - Day(now)); }
DateTime ConquestRules::GetRemainStartSeasonTime(DateTime now) { return GetIsStartSeason(now) ? GetRemainSeasonTime(now).AddDays(1) : now.Date().AddDays(1); }

std::optional<DateTime> ConquestRules::GetNextRankAggregationTime(DateTime now)
{
    const DateTime today = now.Date() + TimeSpan{ 5 * TimeSpan::minute };
    if (now < today && now.DayOfWeek() != Weekday::Tuesday)
        return today;
    return GetIsStartSeason(now) ? std::optional(today.AddDays(1)) : std::nullopt;
}

bool ConquestRules::IsNodeOpen(DateTime now, int opentime) { return Day(now) >= opentime; }
bool ConquestRules::TakesScores(DateTime now, int opentime)
{
    return GetIsStartSeason(now) ? IsNodeOpen(now, opentime) : GetNextRankAggregationTime(now).has_value();
}
DateTime ConquestRules::GetNodeOpenTime(DateTime now, int opentime) { return IsNodeOpen(now, opentime) ? now : now.Date().AddDays(opentime - Day(now)); }

double ConquestRules::GetMedals(const MetaContentsConquestInfo& node, int rank)
{
    for (const MetaContentsConquesNodeRankInfo* band : MetaInfoManager::metaContentsConquesNodeRankInfos.Find(node.nodeId))
        if (band->startRank <= rank && rank <= band->endRank)
            return node.rewardItemAmount + band->rewardItemAmount;
    return node.rewardItemAmount;
}
