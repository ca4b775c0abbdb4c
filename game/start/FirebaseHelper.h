#pragma once
#include "network/NetworkAPI.h"
#include "start/FirebaseAuth.h"

// The sign-in service as the game uses it: behind the loading indicator, which is gone before the caller learns how it ended.
// What only the player has to know is told here; the rest is the caller's.
namespace FirebaseHelper {
inline constexpr const char *GOOGLE_PROVIDER_ID = "google.com", *APPLE_PROVIDER_ID = "apple.com";
inline constexpr std::string_view SAVE_KEY_DEVICE_ID = "SaveKeyDeviceId";

void InitAuth();                                  // by the start-up, and by whoever needs it
FirebaseAuth* auth();                             // none before
const std::optional<FirebaseUser>& CurrentUser(); // none before, too

PlatformType GetPlatformType(const std::optional<FirebaseUser>& user);
PlatformType GetPlatform(); // of the current user; a guest's without one
std::string GetDeviceId();  // stays the same until the player's preferences are deleted

Task<AuthResult> SignInAnonymously();
Task<AuthResult> SignInWithCredential(Credential credential);
Task<AuthResult> SignInWithAppleInOtherPlatform(); // on Apple's page
// With what the device has given.
Task<AuthResult> SignInWithApple(std::string idToken, std::string rawNonce, std::string accessToken);
void SignOut();

// Says itself that an account belongs to somebody else already.
Task<AuthResult> LinkWithAppleInOtherPlatform();
Task<AuthResult> LinkWithCredential(Credential credential);

// When the service wants to see the player again first, it asks him.
Task<AuthResult> DeleteUserAccount();
}
