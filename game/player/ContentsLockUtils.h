#pragma once
#include "data/ContentsTables.h"
#include <string>

// Which parts of the game the player has opened: each opens with the reward of a guide quest. Ids stand in the table
// "ContentsLockInfo". Features ask CanEnterContents, for which an id without a row is closed; few banners ask IsContentLocked,
// for which it is open.
namespace ContentsLockUtils {
inline constexpr std::string_view MainUIPrefix = "MainUI_", LockType_Lock = "Lock", LockType_Hide = "Hide";

const MetaContentsLockInfo* FindMetaInfo(Name dataId);
bool CanEnterContents(Name dataId);
bool OpensWithin(int quests, Name dataId); // or is open
bool IsContentLocked(Name dataId);
bool IsMainUIContentLocked(std::string_view name); // a part of the main screen
int GetCondition(Name dataId);                     // the guide quest; 0 without a row
Name GetSteleEquipLockDataId(int index);           // of a place for steles, from 0; the first three are always open

bool IsLockTypeHide(Name dataId); // isn't shown while it is closed; others are, with the text
std::string GetLockText(Name dataId);
std::string GetLockMsg(Name dataId); // and say this when they are touched
}

// What opens next, told on the main screen.
namespace ContentsAlarmUtils {
const MetaContentsAlarmInfo* FindMetaInfoWithId(int id);
const MetaContentsAlarmInfo* FindMetaInfoWithGuideQuestId(int guideQuestId); // null: nothing is near
}
