#pragma once
#include "engine/Task.h"
#include "network/NetworkAPI.h"
#include <optional>
#include <string>
#include <vector>

// Who is signed in at the sign-in service. It outlives the program.
struct FirebaseUser {
    std::string userId, email;
    bool isAnonymous = false;
    std::vector<std::string> providers;
    std::string refreshToken;
};

// What a provider's own sign-in gives: proof for the sign-in service.
struct Credential { std::string providerId, idToken, accessToken, nonce; };

// Firebase Authentication through its public web interface. The address follows FIREBASE_AUTH_EMULATOR_HOST, or else the
// setting QUORVANE_AUTH_URL; without either it is the local server's. The project's key is QUORVANE_AUTH_KEY.
namespace FirebaseHelper {
inline constexpr const char *GOOGLE_PROVIDER_ID = "google.com", *APPLE_PROVIDER_ID = "apple.com";

struct Result {
    std::optional<FirebaseUser> user;
    std::string error; // the service's own word: "CREDENTIAL_TOO_OLD_LOGIN_AGAIN"; empty for a success or a lost connection
};
const std::optional<FirebaseUser>& CurrentUser();
PlatformType GetPlatformType(const std::optional<FirebaseUser>& user);
inline PlatformType GetPlatform() { return GetPlatformType(CurrentUser()); }
Task<std::string> GetIdToken(); // a fresh one; empty when nobody is signed in or the service doesn't answer

// Behind the loading indicator.
Task<Result> SignInAnonymously();
Task<Result> SignInWithCredential(Credential credential);
Task<Result> LinkWithCredential(Credential credential); // the signed-in guest becomes that account
Task<Result> DeleteUserAccount();
void SignOut();
}
