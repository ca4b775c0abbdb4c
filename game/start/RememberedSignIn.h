#pragma once
#include "network/NetworkAPI.h"
#include "start/FirebaseAuth.h"

// Whom a touch on the title screen signs in again.
struct RememberedSignIn {
    FirebaseUser user;
    PlatformType platform;

    static void Keep(const FirebaseUser& user, PlatformType platform);
    static void Forget();
    static std::optional<RememberedSignIn> Find();
};
