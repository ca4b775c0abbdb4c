#include "device/FirebaseInitializer.h"
#include "engine/Context.h"
#include "engine/Log.h"
#include "start/FirebaseHelper.h"

namespace {
struct Services {
    bool isInitialized = false;
};
}

Task<> FirebaseInitializer::InitializeFirebaseAsync()
{
    FirebaseHelper::InitAuth();
    State<Services>().isInitialized = true;
    Log::Info("Firebase initialized successfully.");
    co_return;
}

Task<> FirebaseInitializer::WaitUntilInitialized(int mostMilliseconds)
{
    const double end = GameTime::RealSeconds() + mostMilliseconds / 1000.0;
    co_await GameTime::Until([end] { return State<Services>().isInitialized || GameTime::RealSeconds() >= end; });
    if (!State<Services>().isInitialized)
        Log::Warning("[FirebaseInitializer] The services aren't ready yet");
}
