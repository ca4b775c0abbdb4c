#include "player/ProfileUtils.h"
#include <algorithm>

const MetaProfileInfo* ProfileUtils::FindProfileInfo(ProfileType type, int id)
{
    const auto& rows = MetaInfoManager::metaProfileInfos;
    const auto found = std::ranges::find_if(rows, [=](const MetaProfileInfo* row) { return row->profileType == type && row->id == id; });
    return found == rows.end() ? nullptr : *found;
}
