#pragma once
#include "data/MissionTables.h"
#include "engine/Name.h"
#include <optional>
#include <vector>

struct MetaCharacterStatInfo;

// The stats that the player raises level by level: in training for gold, in tempering for level points, of which each level of the
// hero brings ten.
namespace CharacterUtils {
enum StatType { Training = 0, Tempering = 1 };
inline constexpr const char *CharcterStatKey_GoldAtkUpKey = "gold_atk", *CharcterStatKey_GoldHpUpKey = "gold_hp",
                            *CharcterStatKey_GoldHealOnHit = "gold_healOnHit", *CharcterStatKey_TrainingAtkUpKey = "level_atkRate";

const MetaCharacterStatInfo* FindMetaCharacterStatInfo(Name dataId);
const MetaCharacterStatInfo* FindMetaCharacterStatInfo(int id, int characterUpgradeType);
std::optional<GuideQuestType> GetGuideQuestType(const MetaCharacterStatInfo* row); // the one that its level serves
std::vector<const MetaCharacterStatInfo*> GetCanShowStatInfos(int upgradeType);    // with those whose lock is told

double GetStatLevel(const MetaCharacterStatInfo* row); // 0: never trained
double GetStatLevel(int id, int type);
double GetMaxLevel(const MetaCharacterStatInfo* row); // 0: without end
bool IsStatMaxLevel(const MetaCharacterStatInfo* row);
bool IsShowStat(const MetaCharacterStatInfo* row);                                // others have the levels that open it
double ComputeRequirePrice(const MetaCharacterStatInfo* row, double levelMargin); // of so many levels from here on, up to the maximum
bool CanLevelUp(const MetaCharacterStatInfo* row);
bool AnyStatCanLevelUp(int statType);
const MetaCharacterStatInfo* FindToTemper();                                                            // whose next level makes him strongest
const MetaCharacterStatInfo* FindToRaise(int statType, const MetaCharacterStatInfo* present = nullptr); // or his gold, by StatType. `present`: is raised now
// The cheapest, by so many levels; attack until it costs so many times as much as another. Null: all are full. The present one until it has caught up.
const MetaCharacterStatInfo* FindToTrain(double patience, const MetaCharacterStatInfo* present = nullptr, double levels = 1);

bool BuyStatLevel(const MetaCharacterStatInfo* row, double levels); // false when it can't be
void AddStatLevel(const MetaCharacterStatInfo* row, double level);  // pays nothing
void ResetExpStat();                                                // all level points come back; pays nothing
int ComputeLevelPointStatLevelSum();                                // level points spent
void RefreshLevelStatRedDot();
void ApplyStatValuesToPlayerStat(); // also what a stat is worth before any training
}
