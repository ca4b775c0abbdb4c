#pragma once
#include "companions/GuardianInfo.h"
#include "tactics/TacticsRules.h"

// Guardians are bound once, for good, and raised level by level. One of them fights in each preset.
namespace GuardianUtils {
using Row = MetaGuardianInfo;
enum class Check { Allowed = 1, NoRow = -1, NotContracted = -2, Contracted = -3, Lacking = -4, Full = -5 };

inline const Row* FindMetaInfo(int id) { return MetaInfoManager::metaGuardianInfos1.Find(id); }
inline const Row* FindMetaInfo(Name dataId) { return MetaInfoManager::metaGuardianInfos2.Find(dataId); }
const Row* Neighbour(const Row& row, int step); // by number; the last one stands beside the first

inline bool IsContracted(int id) { return GuardianInfoManager::Instance()->Find(id); }
Check CanContract(const Row* row);
void Contract(const Row* row); // if it can be done; pays and saves

int GetLevel(int id); // 0 for those without a contract, too
inline int GetLevel(const Row* row) { return row ? GetLevel(row->id) : 0; }
int GetLevelSum();
inline bool IsMaxLevel(const Row* row) { return row && GetLevel(row->id) >= row->maxLevel; }
double GetLevelUpPriceAmount(const Row* row);
Check CanLevelUp(const Row* row);
bool AddLevel(const Row* row); // pays

int GetEquipGuardianId(int preset); // -1: nobody
inline const Row* GetEquipMetaInfo(int preset) { return FindMetaInfo(GetEquipGuardianId(preset)); }
inline bool IsEquipped(const Row* row, int preset) { return row && GetEquipGuardianId(preset) == row->id; }
const Row* FindToCall(int preset); // the strongest that he has bound, else the first one; null: he fights already, or can't be paid
void Equip(const Row* row, int preset);
void Unequip(int preset);

double GetWorth(const Row& row);                // of his blows, by the measure of CollectedPieces
double GetParam(const Row& row, int parameter); // of his skill at his level; they count from 1, as in the table
std::string GetSkillDescText(const Row* row);
void RefreshRedDots();
}

// What guardians bring the hero by being trained, also those that stay at home. A line's highest level rises with its guardian's.
namespace GuardianStatUtils {
using Row = MetaGuardianStatInfo;
std::vector<const Row*> FindMetaInfos(Name guardianDataId);
double GetStatLevel(const Row& row);
double GetMaxLevel(const Row& row);
double GetLevelUpPriceAmount(const Row& row);
const Row* FindToBless(); // which makes the hero most stronger for its price, or nearly so; its guardian may have yet to be bound. Null: none does
bool BuyStatLevel(const Row& row);
void ApplyStatValuesToPlayerStat();
}

// Blessings: each guardian has a few slots, which his level opens. A roll draws one of the slot's stats and how rare it is.
namespace GuardianOptionUtils {
using Row = MetaGuardianOptionInfo;
using Record = ContentsOptionGuardianInfo;
std::vector<const Row*> FindMetaInfos(Name guardianDataId, int slot);
std::vector<int> GetSlots(Name guardianDataId);
int GetSlotUnlockLevel(Name guardianDataId, int slot);
bool IsSlotUnlocked(Name guardianDataId, int slot);
Record* FindSlotOption(Name guardianDataId, int slot); // null before its first roll
const Row* FindMetaInfo(const Record* option);

const Row* GetSlotPriceMetaInfo(Name guardianDataId, int slot);
Record* RollSlot(Name guardianDataId, int slot); // pays; null when the player can't
void ApplyAndSaveChangedOptions();               // after rolls: once for all of them
void ToggleSlotLock(Record& option);
double GetRarityRatio(Name guardianDataId, int slot, RarityType rarity); // that a roll comes out so rare: 0 to 1
void ApplyOptionValuesToPlayerStat();
}
