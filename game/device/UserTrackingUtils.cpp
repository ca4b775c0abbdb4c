#include "device/UserTrackingUtils.h"

// There is nobody who wants to know.
void UserTrackingUtils::InitTrackSDK() {}
void UserTrackingUtils::EventStartLogin() {}
