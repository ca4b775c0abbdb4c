#pragma once
#include "battle/PlayerStatUtils.h"
#include "data/MasteryTables.h"
#include "player/ServerManager.h"
#include <optional>

class SpiritLevelInfo : public ServerInfo {
public:
    SpiritType spiritType{};
    Saved<int> spiritLevel;     // its grade
    Saved<double> spiritProb;   // percent: of the next try
    Saved<int> spiritFailCount; // since the last success
    FIELDS(ServerInfo, spiritType, spiritLevel, spiritProb, spiritFailCount)
};
class SpiritLevelInfoManager : public ServerManager<SpiritLevelInfoManager, SpiritLevelInfo, &SpiritLevelInfo::spiritType> {};

// One of a spirit's stats, the same record in all grades.
class SpiritStatInfo : public ServerInfo {
public:
    int slotIndex = 0;
    SpiritType spiritType{};
    Saved<int> spiritLevel;     // the grade in which it was drawn
    Saved<int> spiritStatLevel; // what was drawn; 0 after a new grade
    Saved<bool> is_lock;        // failures leave it alone
    FIELDS(ServerInfo, slotIndex, spiritType, spiritLevel, spiritStatLevel, is_lock)
};
class SpiritStatInfoManager : public ServerManager<SpiritStatInfoManager, SpiritStatInfo, &SpiritStatInfo::spiritType, &SpiritStatInfo::slotIndex> {};

// Spirits rise by luck: each try is paid, and each failure makes the next one likelier. A failure draws the stats anew, except for the
// locked ones. A success leads to the next grade, where all of them begin at their lowest: the hero is weaker until the next draws.
namespace SpiritUtils {
using LevelRow = MetaSpiritLevelInfo;
using StatRow = MetaSpiritStatLevelInfo;

// --- the grade
const char* GetLockId(SpiritType spiritType);
SpiritLevelInfo& GetOrCreateLevelInfo(SpiritType spiritType);
int GetSpiritLevel(SpiritType spiritType);
int GetSpiritFailCount(SpiritType spiritType);
const LevelRow* FindMetaLevelInfo(SpiritType spiritType, int grade);
const LevelRow* FindFirstMetaLevelInfo(SpiritType spiritType);
bool IsLastStatGrade(SpiritType spiritType, int grade);
double GetGradeUpChance(SpiritType spiritType); // percent

// --- its stats. What is drawn is a whole number from 1 to the sum of the weights: rarity and value follow from it.
std::vector<const StatRow*> GetStatRows(SpiritType spiritType, int grade); // by slot
SpiritStatInfo& GetOrCreateSlotInfo(int slotIndex, SpiritType spiritType);
int GetSlotStatLevel(SpiritType spiritType, int slotIndex);
bool IsLocked(SpiritType spiritType, int slotIndex);
bool CreateMissingSlots(SpiritType spiritType); // of the present grade; whether there were any
bool IsAllSlotsStatMax(SpiritType spiritType, int grade);
bool HasOpenLegend(SpiritType spiritType); // which the next try may take

double GetRandomSpiritProbValue();
double GetRandomSpiritProbMaxValue();
int GetSpiritGradeByProbValue(double value); // from 1 on, the commonest first; the last one has one value more than its weight, the first one less
double GetSpiritGradeWeight(int grade);
std::string GetSpiritGradeRarityText(int grade);
double GetSlotStatNumericValue(const StatRow* row, double value);
std::string FormatSlotStatValue(const StatRow& row, double value);

// --- one try
enum class TryCheck { Allowed, NoRow, Full, AllLocked, TooDear };
TryCheck CanTry(SpiritType spiritType);
struct TryResult {
    bool isGradeUp = false;
    int failures = 0; // so many before it
};
TryResult Try(SpiritType spiritType); // pays; saves nothing

// --- what his dew is good for, by the chances of his tries
bool IsToKeep(SpiritType spiritType, int slotIndex); // the tries that he can pay are unlikely to bring better
double ExpectGain(SpiritType spiritType);            // how many times stronger his dew is likely to make him there
std::optional<SpiritType> FindToRaise();             // where it helps most; none: he had better save it

void ApplyValuesToPlayerStat();
}
