#pragma once
#include "data/GrowthTables.h"
#include "player/ServerManager.h"

class OfferingInfo : public ServerInfo {
public:
    OfferingType offeringType{};
    Saved<int> grade, level; // the level within the grade
    FIELDS(ServerInfo, offeringType, grade, level)
};
class OfferingInfoManager : public ServerManager<OfferingInfoManager, OfferingInfo, &OfferingInfo::offeringType> {};

// Three tracks of gifts at the temple. The levels of a grade lead to the next one, whose gains take the place of the old ones; the
// last grade has no levels.
namespace OfferingUtils {
const MetaOfferingInfo* FindMetaInfo(OfferingType offeringType, int grade);
const MetaOfferingInfo* FindCurrentInfo(OfferingType offeringType);
int GetOfferingGrade(OfferingType offeringType);
std::pair<int, int> GetOfferingGradeAndLevel(OfferingType offeringType);
int GetGradeSum();
bool IsMaxGradeAndMaxLevel(OfferingType offeringType);
std::pair<Name, double> GetRequireLevelUpPriceItemInfo(OfferingType offeringType);

enum LevelUpCheck { Allowed = 1, NoRow = -1, LastGrade = -2, TooDear = -3 };
LevelUpCheck CanLevelUp(OfferingType offeringType);
bool LevelUp(OfferingType offeringType); // pays; false when it can't be
void RefreshRedDots();

std::string GetCurGradeStatText(OfferingType offeringType);
std::pair<std::string, std::string> GetCurLevelStatText(OfferingType offeringType); // now, and after the next step
void ApplyOfferingValuesToPlayerStat();
}
