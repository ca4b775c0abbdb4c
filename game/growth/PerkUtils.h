#pragma once
#include "data/GrowthTables.h"
#include "player/ServerManager.h"

class PerkInfo : public ServerInfo {
public:
    int presetId = 0, perkId = 0;
    int stepIndex = 0, slotIndex = 0;
    Saved<int> perkLevel;
    FIELDS(ServerInfo, presetId, perkId, stepIndex, slotIndex, perkLevel)
};
class PerkInfoManager : public ServerManager<PerkInfoManager, PerkInfo, &PerkInfo::presetId, &PerkInfo::perkId> {};

// A tree of bonuses, bought with the points that promotion missions bring. Each preset spends all of them anew. What is chosen reaches the
// hero with the next stage.
namespace PerkUtils {
using Row = MetaPerkInfo;
inline constexpr int PERK_ITEM_INDEX = 120037; // the point's row among the items
inline constexpr const char* ITEM_ID_PERK_POINT = "item_perkPoint";

const Row* FindMetaPerkInfo(int id);
const Row* FindMetaPerkInfoByDataId(Name dataId);
std::vector<std::vector<const Row*>> GetPerkInfosGroupedByStep(); // the tree's rows from the root on
std::vector<const Row*> GetChildren(const Row& parent);

int GetSelectPerkPreset();
int GetSkillLevel(int presetId, int perkId);
int GetPresetPerkLevelSum(int presetId);
bool IsMaxLevel(const Row& row); // in the preset in force
bool IsPerkLocked(const Row& row);
bool LacksParents(const Row& row);       // those before it aren't at their top
std::string GetLockText(const Row& row); // empty: it is open
void ShowLockReason(const Row& row);

double GetReceivedPerkPoint();
double GetPresetUsedPoint(int presetId);
double GetRemainPerPoint(int presetId);
const Row* FindNext(); // the first for which there are points; null: none
std::string GetPerkDescText(int presetId, const Row& row);

bool TryLevelUp(const Row* row);
bool TryResetPreset(); // asks first
void RefreshPerkCache();
void ApplyPerkValuesToPlayerStat();
}
