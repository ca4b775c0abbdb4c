#include "conquest/ConquestUtils.h"
#include "engine/DeveloperCommand.h"
#include "framework/GameUtils.h"
#include <algorithm>

int ConquestUtils::GetCurrentSet() { return NotBuilt("ConquestUtils::GetCurrentSet"), 1; }

int ConquestUtils::GetCurrentSeason()
{
    static const DateTime first = DateTime::Of(2025, 2, 4);
    const DateTime now = GameUtils::GetTime();
    return now < first ? 0 : static_cast<int>((now - first).ticks / (7 * TimeSpan::day)) + 1;
}

int ConquestUtils::GetSeasonIndex()
{
    int count = 0;
    for (const MetaContentsConquestSeasonInfo* row : MetaInfoManager::metaContentsConquestSeasonInfos)
        count = std::max(count, row->season);
    const int index = count ? GetCurrentSeason() % count : 1;
    return index ? index : count;
}

const MetaContentsConquestInfo* ConquestUtils::FindMetaInfo(int set, int nodeId) { return MetaInfoManager::metaContentsConquestInfos.Find(set, nodeId); }
const MetaContentsConquestSeasonInfo* ConquestUtils::FindSeasonMetaInfo(int season, int nodeId) { return MetaInfoManager::metaContentsConquestSeasonInfos.Find(season, nodeId); }
void ConquestUtils::ApplyConquestStats() { NotBuilt("ConquestUtils::ApplyConquestStats"); }
