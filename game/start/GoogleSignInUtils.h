#pragma once
#include "start/FirebaseAuth.h"

// Google accounts. One visit to Google's own screens at a time; it is given up 10 s after the player has come back to the game, or
// after two minutes.
namespace GoogleSignInUtils {
Task<AuthResult> SignInWithGoogle();
Task<AuthResult> LinkWithGoogle();                     // the signed-in guest keeps his progress under that account
Task<std::optional<Credential>> GetGoogleCredential(); // by a fresh sign-in

// While a visit is under way they wait for its end; of several the stronger one counts.
void SignOut();
void Disconnect();

std::string GetWebClientId(std::string_view packageId); // empty for a package that Google doesn't know
}
