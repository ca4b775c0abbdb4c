#pragma once
#include "start/FirebaseAuth.h"

// The last sign-in with Apple on this device: State<AppleAuthorizer>().IdToken
struct AppleAuthorizer {
    std::string IdToken, AuthCode;
    std::string RawNonce;                                                        // of the last attempt; Apple gets only its hash
    static constexpr std::string_view SAVE_KEY_RAW_NONCE = "SAVE_KEY_RAW_NONCE"; // of the last success

    static std::string GenerateNonce(std::string_view rawNonce);
    Task<bool> LoginProcess(); // without asking the player, if he has allowed it before
};

// Sign in with Apple as the device itself offers it. The title screen takes Apple's page instead (FirebaseHelper).
namespace AppleLoginManager {
Task<bool> AppleLogin();
Task<AuthResult> AppleLoginWithFirebase();
Task<AuthResult> AppleLinkWithFirebase();
Task<std::optional<Credential>> GetAppleCredential();
void SignOut();
}
