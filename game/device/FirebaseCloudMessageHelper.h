#pragma once
#include "engine/Task.h"

// Push messages of the game's servers, in the player's language.
namespace FirebaseCloudMessageHelper {
Task<> RegisterPushNotification();
Task<> UnRegisterPushNotification();
bool IsRegistered(); // as the player has chosen on this device
}
