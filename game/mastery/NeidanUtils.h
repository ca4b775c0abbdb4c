#pragma once
#include "data/MasteryTables.h"
#include "player/ServerManager.h"

// One for each neidan that the player has formed; the highest is the present one.
class NeidanInfo : public ServerInfo {
public:
    int neidanId = 0;
    FIELDS(ServerInfo, neidanId)
};
class NeidanInfoManager : public ServerManager<NeidanInfoManager, NeidanInfo, &NeidanInfo::neidanId> {};

class NeidanBaseOptionInfo : public ServerInfo {
public:
    int neidanBaseOptionId = 0;
    Saved<int> level;
    FIELDS(ServerInfo, neidanBaseOptionId, level)
};
class NeidanBaseOptionInfoManager : public ServerManager<NeidanBaseOptionInfoManager, NeidanBaseOptionInfo, &NeidanBaseOptionInfo::neidanBaseOptionId> {};

class NeidanOptionInfo : public ServerInfo {
public:
    int neidanOptionId = 0;
    Saved<std::string> levelUpResult; // the tries from the first on: "1,0,1"
    FIELDS(ServerInfo, neidanOptionId, levelUpResult)

    std::vector<bool> GetLevelUpResult() const; // whatever isn't 0 counts as a success
    void SetLevelUpResult(const std::vector<bool>& results);
};
class NeidanOptionInfoManager : public ServerManager<NeidanOptionInfoManager, NeidanOptionInfo, &NeidanOptionInfo::neidanOptionId> {};

// The pearl that grows in the hero's body. Its base options are raised to their top, then the next neidan forms and lifts that top.
// Each neidan also opens options that are a matter of luck: ten tries, whose successes are the option's level.
namespace NeidanUtils {
using Row = MetaNeidanInfo;
using BaseOption = MetaNeidanBaseOptionInfo;
using Option = MetaNeidanOptionInfo;

int CurNeidanId(); // 0: none yet
const Row* FindMetaNeidanInfoWithId(int id);
inline const Row* CurNeidan() { return FindMetaNeidanInfoWithId(CurNeidanId()); }
std::string GetNeidanStatText(const Row* row);

// --- the next neidan
enum class LevelUpCheck { Allowed = 0, LastNeidan = -1, TooDear = -2, OptionsTooLow = -3 };
std::pair<Name, double> GetNeidanLevelPriceAmount();
bool IsCheckNeidanBaseOption(); // all base options are as high as the next neidan asks; never at the last one
LevelUpCheck CanNeidanLevelUp();
bool NeidanLevelUp();

// --- what each one raises
enum class BaseOptionCheck { Allowed = 0, NoNeidan = -1, Full = -2, TooDear = -3 };
int GetNeidanBaseOptionLevel(const BaseOption* row);
int GetBaseOptionLevelSum();
double GetNeidanBaseOptionLevelUpPriceAmount(const BaseOption* row);
BaseOptionCheck CanNeidanBaseOptionLevelUp(const BaseOption* row);
bool NeidanBaseOptionLevelUp(const BaseOption* row);
std::string GetNeidanBaseOptionStatText(const BaseOption* row);

// --- options by luck
enum class OptionCheck { Allowed = 0, NoRow = -1, Locked = -2, WrongTries = -3, TooDear = -4 }; // all are used up, or for a reset: not yet
int GetNeidanOptionLevel(const Option* row);
int GetNeidanOptionLevelMax();
std::vector<bool> GetNeidanOptionLevelUpResult(const Option* row);
double GetNeidanOptionLevelUpChance(const Option* row); // of the next try, as a share; the first always succeeds
int GetRemainNeidanOptionLevelUpCount(const Option* row);
double GetNeidanOptionLevelUpPriceAmount(const Option* row);
double GetNeidanOptionLevelUpPriceAmountForRemaining(const Option* row, int targetTryCount);
std::string GetNeidanOptionStatText(const Option* row);
OptionCheck CanNeidanOptionLevelUp(const Option* row);
OptionCheck CanNeidanOptionLevelReset(const Option* row);
bool NeidanOptionLevelUp(const Option* row);
struct Tries {
    int made = 0, successes = 0;
    OptionCheck last{}; // and why it ended there
};
Tries NeidanOptionLevelUpBatch(const Option* row, int targetTryCount); // until it has had so many tries in all
bool NeidanOptionLevelReset(const Option* row);                        // free

void RefreshRedDots();
void ApplyStatValuesToPlayerStat();
}
