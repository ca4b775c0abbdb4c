#pragma once
#include "data/ContentsTables.h"

// The dungeons and all that is played like one.
namespace ContentsUtils {
const MetaContentsInfo* FindMetaInfo(int id);
bool IsNormalDungeon(Name dataId); // one of the daily ones
ElementType GetElementTypeWithAbyssMetaInfo(const MetaContentsInfo& contents); // None: it is no abyss

int GetContentsStage(int id); // that the player plays next
void SetContentsStage(int id, int contentsStage);
void SetContentsClearStage(int id, int clearStage);

ItemAmounts GetRewardItemInfos(const MetaContentsInfo& contents, int contentsStage); // as listed, nothing is granted
ItemAmounts ProcessClear(const MetaContentsInfo& contents, int stage, int clearCount); // grants them and says what came
ItemAmounts ProcessEventCollectionDungeonClear(const MetaContentsInfo& contents, int stage, int clearCount);

// A dungeon may have a preset of its own, which is worn there while it is switched on.
int GetPresetIndex(const MetaContentsInfo* contents);
int GetCurrentPresetId(); // of what is played now
bool GetIsUsePreset(const MetaContentsInfo* contents);
void SetIsUsePreset(const MetaContentsInfo* contents, bool isOn);
bool GetIsUseCurContentsPreset();
}

namespace ContentsTowerUtils {
const MetaContentsTowerInfo* GetMetaInfo(ContentsTowerType towerType, int floor);
ContentsTowerType GetContentsTowerTypeByContentsDataId(Name dataId); // Normal: it is no tower of an element
int GetCurFloor(ContentsTowerType towerType);
int GetClearFloor(ContentsTowerType towerType); // the highest one that was cleared
ItemAmounts ProcessLastFloorClear(ContentsTowerType towerType);
}

namespace ContentsAbyssUtils {
ItemAmounts ProcessClear(ElementType elementType, int stage);
}
