#pragma once
#include "data/MissionTables.h"

// The titles, icons and frames with which players show themselves.
namespace ProfileUtils {
const MetaProfileInfo* FindProfileInfo(ProfileType type, int id); // null: there is none
}
