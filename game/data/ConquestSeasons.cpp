#include "data/ConquestSeasons.h"
#include "data/ConquestTables.h"
#include <algorithm>

int ConquestSeasons::Number(DateTime now)
{
    static const DateTime first = DateTime::Of(2025, 2, 4);
    return now < first ? 0 : static_cast<int>((now - first).ticks / (7 * TimeSpan::day)) + 1;
}

int ConquestSeasons::Index(DateTime now)
{
    int count = 0;
    for (const MetaContentsConquestSeasonInfo* row : MetaInfoManager::metaContentsConquestSeasonInfos)
        count = std::max(count, row->season);
    const int index = count ? Number(now) % count : 1;
    return index ? index : count;
}

bool ConquestSeasons::IsRunning(DateTime now) { return now.DayOfWeek() != Weekday::Monday; }
bool ConquestSeasons::IsNodeOpen(DateTime now, int opentime) { return static_cast<int>(now.DayOfWeek()) >= opentime; }
