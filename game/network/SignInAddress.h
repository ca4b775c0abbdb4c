#pragma once
#include <string>
#include <string_view>

// Where the sign-in service takes an operation: "accounts:signUp", "token". FIREBASE_AUTH_EMULATOR_HOST names the service's
// emulator, QUORVANE_AUTH_URL another address ("https:/" is the real service's), QUORVANE_AUTH_KEY the project's key. Without
// either the game server of `gameServer`, an address with a path, answers the same operations.
std::string SignInAddress(std::string_view operation, std::string_view gameServer);
std::string SignInKey();
bool HasSignInService(); // one of its own
