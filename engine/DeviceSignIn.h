#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Task.h"
#include <string>

// How a visit to another company's sign-in ended.
struct DeviceSignInAnswer {
    enum class End { Succeeded, Cancelled, Failed } end = End::Failed;
    std::string idToken, authorizationCode; // what a sign-in service takes as proof
    std::string error;
};

// The sign-ins that a phone has of its own. This machine has none, so a stand-in answers as a script has chosen, for the person
// who owns the device:
//     do signin cancel
namespace GoogleSignIn {
struct GoogleSignInConfiguration {
    std::string WebClientId; // the program, as Google knows it
    bool UseGameSignIn = false, RequestEmail = true, RequestIdToken = true;
};
// Once, before all else.
void SetConfiguration(GoogleSignInConfiguration configuration);
bool IsConfigured();
Completion<DeviceSignInAnswer> SignIn(); // Google's own screens come before the game's, and may close without an answer
void SignOut();                          // the next sign-in asks for the account again
void Disconnect();                       // and for the permission, too
}

namespace AppleSignIn {
bool IsSupported();
// With a permission that was given earlier, and asking for it. `nonce` comes back inside the proof.
Completion<DeviceSignInAnswer> QuickLogin(std::string nonce);
Completion<DeviceSignInAnswer> LoginWithAppleId(std::string nonce);
}

// A provider's own page in the browser. It always answers: whoever closes it has cancelled.
namespace WebSignIn {
Completion<DeviceSignInAnswer> Open(std::string providerId, std::string locale);
}

// The proof of the stand-in's person, whom the sign-in service must believe.
inline FeatureCall<std::string(std::string person)> vouchForPerson{ "vouchForPerson" };
