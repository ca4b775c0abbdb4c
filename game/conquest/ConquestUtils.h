#pragma once
#include "data/ConquestTables.h"

// The conquest map of the present week.
namespace ConquestUtils {
int GetCurrentSet();    // of the map
int GetCurrentSeason(); // weeks from the first one, 1; 0 before it
int GetSeasonIndex();   // whose rows hold now: the seasons of the table take turns

const MetaContentsConquestInfo* FindMetaInfo(int set, int nodeId);
const MetaContentsConquestSeasonInfo* FindSeasonMetaInfo(int season, int nodeId);
void ApplyConquestStats(); // the buffs of the nodes that the player holds
}
