#pragma once
#include "engine/Json.h"
#include "engine/Task.h"
#include <optional>
#include <string>
#include <vector>

// Who is signed in.
struct FirebaseUser {
    std::string userId, email, displayName; // a guest has only an id
    bool isAnonymous = false;               // a guest
    std::vector<std::string> providers;     // that he can sign in with, the first ones first: "google.com"
};

// A provider's own sign-in, as the service takes it for proof.
struct Credential {
    std::string providerId, idToken, accessToken, rawNonce;
};

enum class AuthError {
    None,
    Cancelled,              // by the player
    Unreachable,            // the service didn't answer
    Refused,                // it did, with a word of its own
    RequiresRecentLogin,    // the last sign-in is too long ago for what was asked
    CredentialAlreadyInUse, // by another account
};

struct AuthResult {
    std::optional<FirebaseUser> user;
    AuthError error = AuthError::None;
    std::string message; // the service's word
    explicit operator bool() const { return error == AuthError::None; }
};

// Firebase Authentication through its public web interface. FIREBASE_AUTH_EMULATOR_HOST names its emulator, QUORVANE_AUTH_URL
// another address ("https:/" is the real service's) and QUORVANE_AUTH_KEY the project's key; without them the game's server
// answers for it. Whoever has signed in stays so when the program starts again.
class FirebaseAuth {
public:
    static FirebaseAuth& DefaultInstance();

    const std::optional<FirebaseUser>& CurrentUser() const { return user; }
    // What proves to a server who is signed in. Without a user it is refused.
    struct IdToken {
        std::string text;
        AuthError error = AuthError::None;
    };
    Task<IdToken> GetIdToken();

    Task<AuthResult> SignInAnonymously(); // who is a guest already stays the same one
    Task<AuthResult> SignInWithCredential(Credential credential);
    Task<AuthResult> LinkWithCredential(Credential credential); // the present user can sign in with it from now on
    Task<AuthResult> Reauthenticate(Credential credential);     // the present user signs in again
    Task<AuthResult> Delete();                                  // the present user's account
    void SignOut();

    FirebaseAuth();

private:
    Task<AuthResult> Enter(std::string operation, Json body, std::vector<std::string> providers);
    void TakeSession(const Json& refreshToken, const Json& idToken, const Json& seconds);
    void Keep() const;

    std::optional<FirebaseUser> user;
    std::string refreshToken, idToken;
    bool isDeletionUnsure = false; // the answer to one got lost
    double idTokenEnds = 0;        // real seconds since the start
};
