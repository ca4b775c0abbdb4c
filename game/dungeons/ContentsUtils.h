#pragma once
#include "data/ContentsTables.h"
#include "data/StageTables.h"
#include <optional>

enum class GuideQuestType : int;

// The dungeons and all that is played like one.
namespace ContentsUtils {
const MetaContentsInfo* FindMetaInfo(int id);
const MetaContentsInfo* FindMetaInfo(Name dataId);
const MetaContentsInfo* FindAbyssMetaInfo(ElementType element); // of an element; null for None
const MetaContentsInfo* FindElementTowerMetaInfo(ElementType element);
bool IsNormalDungeon(Name dataId);                                             // one of the daily ones
const MetaContentsInfo* FindAskedMetaInfo(const std::string& condition);       // the daily one that "ReachDungeon3Level" asks for; null: none
ElementType GetElementTypeWithAbyssMetaInfo(const MetaContentsInfo& contents); // None: it is no abyss

// Where it stands in the quests that lead through the game.
std::optional<GuideQuestType> FindGuideQuest(const MetaContentsInfo& contents); // the one that asks for a victory there
Name GetLockId(const MetaContentsInfo& contents);                               // of "ContentsLockInfo"; empty: open from the start

// Both only rise, and end with the last stage, which can be played again and again.
int GetContentsStage(int id);                        // that the player plays next
int GetContentsClearStage(int id);                   // the highest one that he has cleared
int GetSweptStage(const MetaContentsInfo& contents); // whose goods a sweep brings; 0: none yet
void SetContentsStage(int id, int contentsStage);
void SetContentsClearStage(int id, int clearStage);

// An enemy of a stage: the road's from the first to the last level that the dungeon names, and stronger. Mobs accompany a boss.
double ComputeEnemyHp(int id, int stage, bool isMob);
double ComputeEnemyAtk(int id, int stage, bool isMob);

ItemAmounts GetRewardItemInfos(const MetaContentsInfo& contents, int contentsStage);   // as listed, nothing is granted
ItemAmounts ProcessClear(const MetaContentsInfo& contents, int stage, int clearCount); // grants them and says what came
ItemAmounts ProcessEventCollectionDungeonClear(const MetaContentsInfo& contents, int stage, int clearCount);

// After a victory the next run begins by itself. Kept on this device.
bool GetIsUseAutoChallenge(const MetaContentsInfo& contents);
void SetIsAutoChallenge(const MetaContentsInfo& contents, bool isOn);

// A dungeon may have a preset of its own, which is worn there while it is switched on.
int GetPresetIndex(const MetaContentsInfo* contents);
int GetCurrentPresetId(); // of what is played now
bool GetIsUsePreset(const MetaContentsInfo* contents);
void SetIsUsePreset(const MetaContentsInfo* contents, bool isOn);
bool GetIsUseCurContentsPreset();
}

// Towers are climbed floor by floor.
namespace ContentsTowerUtils {
const MetaContentsTowerInfo* GetMetaInfo(ContentsTowerType towerType, int floor);
ContentsTowerType GetContentsTowerTypeByContentsDataId(Name dataId); // Normal: it is no tower of an element
inline ContentsTowerType TowerOf(ElementType element) { return static_cast<ContentsTowerType>(element); }
int GetStartFloor(ContentsTowerType towerType);
int GetMaxFloor(ContentsTowerType towerType); // 0: there is no such tower

int GetCurFloor(ContentsTowerType towerType);             // that the player climbs next
int GetClearFloor(ContentsTowerType towerType);           // the highest one that was cleared
void SetCurFloor(ContentsTowerType towerType, int floor); // none beyond the last
bool IsAllFloorCleared(ContentsTowerType towerType);
ItemAmounts ProcessLastFloorClear(ContentsTowerType towerType);

std::optional<MetaEnemyInfo> GetEnemyInfo(ContentsTowerType towerType, int floor);             // none: there is no such floor
std::vector<const MetaEnemyThemeInfo*> GetEnemyThemeInfos(const MetaContentsTowerInfo* floor); // null for one without a row
}

// Seven endless falls, one for each element. Each week counts anew: what a run pays is what it has reached beyond the week's best.
namespace ContentsAbyssUtils {
int GetMaxStage(ElementType elementType);
int GetCurrentStage(ElementType elementType); // the best of this week, from 0; -1: none yet
int GetHighestRecord();                       // of all elements, through all weeks; -1: none
int GetMaxClearRecord(ElementType elementType);
int GetStartStage(ElementType elementType); // where the next run begins, a little below the best one ever
void ResetServerInfos();                    // a new week

ItemAmounts GetRewardItemInfos(ElementType elementType, int lastStage, int newStage);       // what the new one brings beyond the last
std::optional<MetaEnemyInfo> GetEnemyInfo(ElementType elementType, int stage, bool isBoss); // none beyond the last stage
ItemAmounts ProcessClear(ElementType elementType, int stage);
}
