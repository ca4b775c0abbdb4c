#pragma once
#include "engine/Task.h"

// Starts the services behind sign-in and push messages.
namespace FirebaseInitializer {
Task<> InitializeFirebaseAsync();
Task<> WaitUntilInitialized(int mostMilliseconds);
}
