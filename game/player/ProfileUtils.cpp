#include "player/ProfileUtils.h"
#include "engine/FirstOf.h"

const MetaProfileInfo* ProfileUtils::FindProfileInfo(ProfileType type, int id)
{
    return FirstOf(MetaInfoManager::metaProfileInfos, [=](const MetaProfileInfo* row) { return row->profileType == type && row->id == id; });
}
