#pragma once
#include "player/ProfileUtils.h"
#include "player/ServerManager.h"

// A title, icon or frame that the player owns.
class ProfileInfo : public ServerInfo {
public:
    int profile_type = 0, profile_id = 0;
    FIELDS(ServerInfo, profile_id, profile_type)
};
class ProfileInfoManager : public ServerManager<ProfileInfoManager, ProfileInfo, &ProfileInfo::profile_type, &ProfileInfo::profile_id> {};

// What was counted for one kind of condition.
class ProfileConditionInfo : public ServerInfo {
public:
    Name condition_id;
    Saved<int> progress;
    FIELDS(ServerInfo, condition_id, progress)
};
class ProfileConditionInfoManager : public ServerManager<ProfileConditionInfoManager, ProfileConditionInfo, &ProfileConditionInfo::condition_id> {};

// What the player may wear in front of others: each part has its condition, is claimed once, and strengthens the hero from then on.
namespace ProfileUtils {
MetaRows<MetaProfileInfo> FindProfileInfos(ProfileType type); // in the table's order

bool IsOwnProfile(const MetaProfileInfo& row);
bool AddProfile(const MetaProfileInfo& row, bool showToastMsg); // false: he had it
int GetCondition(ProfileCondition condition, Name param);
inline int GetCondition(const MetaProfileInfo& row) { return GetCondition(row.conditionId, row.conditionParam); }
bool IsConditionComplete(const MetaProfileInfo& row); // also of what he owns
inline bool IsReady(const MetaProfileInfo& row) { return !IsOwnProfile(row) && IsConditionComplete(row); }
std::string ConditionText(const MetaProfileInfo& row);

bool IsEquipped(const MetaProfileInfo& row);
void EquipProfile(const MetaProfileInfo& row);
void UnEquippedProfile(const MetaProfileInfo& row);
}
