#pragma once
#include "data/GrowthTables.h"
#include "player/ServerManager.h"

class AlchemyInfo : public ServerInfo {
public:
    int alchemyId = 0;
    Saved<int> level;
    FIELDS(ServerInfo, alchemyId, level)
};
class AlchemyInfoManager : public ServerManager<AlchemyInfoManager, AlchemyInfo, &AlchemyInfo::alchemyId> {};

// Levels are bought by the batch, and each falls to a random entry that isn't full. All levels together make the grade, which sets the
// price and has gains of its own.
namespace AlchemyUtils {
int GetLevel(int id);
int GetTotalLevel();
int GetTotalMaxLevel();
bool IsMaxLevel(const MetaAlchemyInfo* row);
double GetMaxLevel(const MetaAlchemyInfo* row);
double GetStatValue(const MetaAlchemyInfo* row);

const MetaAlchemyGradeInfo* GetCurrentGradeInfo();
const MetaAlchemyGradeInfo* GetNextGradeInfo();
Name GetLevelUpPriceId();
double CalcTotalLevelUpCost(int count); // each level at the price of the grade that has then been reached; the largest double: can't be bought
enum LevelUpCheck { Allowed = 1, TooDear = -1, Full = -2 };
LevelUpCheck CanLevelUp(int count);
int GetMaxAffordableLevelUpCount(int bound);

std::vector<const MetaAlchemyInfo*> LevelUp(int count); // pays; whose levels rose, one entry for each level; none when it can't be
void RefreshRedDot();
void ApplyValuesToPlayerStat();
}
