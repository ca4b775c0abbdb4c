#include "device/UserTrackingUtils.h"
#include "engine/DeveloperCommand.h"

void UserTrackingUtils::InitTrackSDK() { NotBuilt("UserTrackingUtils::InitTrackSDK"); }
void UserTrackingUtils::EventStartLogin() { NotBuilt("UserTrackingUtils::EventStartLogin"); }
