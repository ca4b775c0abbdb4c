#pragma once
#include "data/ConquestTables.h"
#include "data/StageTables.h"
#include <optional>

// The conquest map of the present week.
namespace ConquestUtils {
int GetCurrentSet();    // of the map
int GetCurrentSeason(); // weeks from the first one, 1; 0 before it
int GetSeasonIndex();   // whose rows hold now: the seasons of the table take turns

const MetaContentsConquestInfo* FindMetaInfo(int set, int nodeId);
const MetaContentsConquestSeasonInfo* FindSeasonMetaInfo(int season, int nodeId);
double GetMyScore(int nodeId); // this season; 0: none yet

int GetStartStage(const MetaContentsConquestInfo* node); // of a run: a little below what the player has reached on the road
std::optional<MetaEnemyInfo> GetEnemyInfo(const MetaContentsConquestInfo& node, const std::vector<ElementType>& weaknessTypes, int stage, bool isBoss);
void ApplyConquestStats(); // the buffs of the nodes that the player holds
}
