#pragma once
#include "data/MissionTables.h"
#include "engine/FeatureCalls.h"

inline FeatureCall<void(const std::string& nickname, int rank)> openOtherProfile{ "OtherProfilePopup::Open" }; // of another player

// The titles, icons and frames with which players show themselves.
namespace ProfileUtils {
const MetaProfileInfo* FindProfileInfo(ProfileType type, int id); // null: there is none
}
