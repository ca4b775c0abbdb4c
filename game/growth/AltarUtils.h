#pragma once
#include "data/GrowthTables.h"
#include "engine/Task.h"
#include "player/ItemUtils.h"
#include "player/ServerManager.h"
#include <optional>

class AltarInfo : public ServerInfo {
public:
    int altarId = 0, grade = 0;
    Saved<double> level;
    FIELDS(ServerInfo, altarId, grade, level)
};
class AltarInfoManager : public ServerManager<AltarInfoManager, AltarInfo, &AltarInfo::altarId> {};

// What a summon of materials brought.
struct AltarSummonResult {
    ItemAmounts items;
    double mileage = 0;
    bool isPaidWithTickets = false;
};

// Altars raise one stat each, for materials of their own, which are drawn by chance. Those of the second grade come when the first is
// complete.
namespace AltarUtils {
using Rows = std::vector<const MetaAltarInfo*>;
inline constexpr int ALTAR_LARGE_SUMMON_AMOUNT = 10, ALTAR_HUGE_SUMMON_AMOUNT = 50;

Rows GetMetaAltarInfosByGrade(int grade);
Rows GetCanShowInfos();

double GetAltarLevel(int altarId);
bool IsAltarMaxLevel(const MetaAltarInfo* row); // never without a maximum
double ComputeAltarPrice(const MetaAltarInfo* row);
double ComputeAltarValue(const MetaAltarInfo* row);
std::string ComputeAltarDisplayValue(const MetaAltarInfo* row);
bool CanAltarLevelUp(const MetaAltarInfo* row);
int GetTotalLevel();
int GetTotalLevel(int grade);
bool IsAllAltarMaxLevel(int grade);

void AddAltarLevel(const MetaAltarInfo* row); // pays nothing
bool BuyAltarLevel(const MetaAltarInfo* row); // pays and saves
void AddAllAlterLevel(const Rows& rows);      // as far as the materials go; pays, saves and tells

// Materials that altars can still use, beyond those held.
double GetCanSummonAltarMaterialNumber(const MetaAltarInfo* row); // below 0: too many are held
double GetCanSummonAltarMaterialNumber(const Rows& rows);
double GetCanSummonAltarMaterialNumber();

std::pair<Name, double> ComputeSummonPriceData(const MetaAltarInfo* row, int count); // tickets, while there are enough
double ComputeRewardMileageAmount(const MetaAltarInfo* row, int count);
ItemAmounts ComputeRandomSummonAltarMaterial(int amount, const Rows& targets, double maximum);
// Pays and adds what comes. None when it was refused, which the player has been told, and while another one is under way.
Task<std::optional<AltarSummonResult>> SummonAltarMaterial(int amount, Rows targets);

void RefreshRedDots();
void ApplyAltarValuesToPlayerStat();
}
