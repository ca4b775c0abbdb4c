#include "start/FirebaseAuth.h"
#include "engine/Context.h"
#include "engine/DeviceSignIn.h"
#include "engine/Files.h"
#include "engine/Format.h"
#include "engine/KeptJson.h"
#include "network/NetworkHelper.h"
#include "network/OsCrypto.h"
#include "network/SignInAddress.h"
#include <algorithm>

namespace {
constexpr std::string_view sessionFile = "sign-in.json"; // nobody else on the machine can read it

struct Answer {
    Json value;
    AuthError error = AuthError::None;
    std::string message;
    AuthResult Failure() const { return { {}, error, message }; }
};

AuthError ErrorOf(std::string_view message)
{
    if (message.empty())
        return AuthError::None;
    if (message.starts_with("CREDENTIAL_TOO_OLD_LOGIN_AGAIN"))
        return AuthError::RequiresRecentLogin;
    return message.starts_with("FEDERATED_USER_ID_ALREADY_LINKED") ? AuthError::CredentialAlreadyInUse : AuthError::Refused;
}

Task<Answer> Ask(std::string operation, Json fields)
{
    constexpr double patience = 30; // seconds
    const std::string address = SignInAddress(operation, NetworkHelper::GetGlobalAuthUrl());
    const HttpAnswer answer = co_await State<NetworkTransport>().send({ .url = address, .json = fields.Text(), .timeLimit = patience });
    const auto value = Json::TryParse(answer.body);
    if (answer.end != HttpAnswer::End::Finished || !value)
        co_return Answer{ .error = AuthError::Unreachable, .message = answer.error };
    // That a proof belongs to somebody else is told by a success.
    std::string message = answer.IsSuccess() ? (*value)["errorMessage"].String() : (*value)["error"]["message"].String();
    if (message.empty() && !answer.IsSuccess())
        message = "HTTP " + std::to_string(answer.status);
    const AuthError error = ErrorOf(message);
    co_return Answer{ *value, error, std::move(message) };
}

// An account that the service has forgotten or closed.
bool IsGone(std::string_view message)
{
    constexpr std::string_view words[] = { "USER_NOT_FOUND", "USER_DISABLED", "TOKEN_EXPIRED", "INVALID_REFRESH_TOKEN", "INVALID_ID_TOKEN" };
    return std::ranges::any_of(words, [&](std::string_view word) { return message.starts_with(word); });
}

// Tokens consist of letters that a form may hold as they are.
Json ProofOf(const Credential& credential)
{
    std::string proof = "id_token=" + credential.idToken + "&providerId=" + credential.providerId;
    if (!credential.accessToken.empty())
        proof += "&access_token=" + credential.accessToken;
    if (!credential.rawNonce.empty())
        proof += "&nonce=" + credential.rawNonce;
    return Json::Object{ { "postBody", proof }, { "requestUri", "http://localhost" }, { "returnSecureToken", true }, { "returnIdpCredential", true } };
}
}

// The service's emulator reads a person's plain words, our own server only what was made with the key that it shares.
static const Fill standInsProof{ vouchForPerson, +[](std::string person) { return HasSignInService() ? person : Ostrelle::OsCrypto::EncryptData(person); } };

FirebaseAuth& FirebaseAuth::DefaultInstance() { return State<FirebaseAuth>(); }

FirebaseAuth::FirebaseAuth()
{
    const Json kept = ReadKeptJson(sessionFile);
    if (!kept.IsObject())
        return;
    user = FirebaseUser{ kept["userId"].String(), kept["email"].String(), kept["displayName"].String(), kept["isAnonymous"].Bool() };
    for (const Json& provider : kept["providers"].Items())
        user->providers.push_back(provider.String());
    refreshToken = kept["refreshToken"].String();
}

void FirebaseAuth::Keep() const
{
    if (!user) {
        Files::Delete(sessionFile);
        return;
    }
    const Json kept = Json::Object{ { "userId", user->userId }, { "email", user->email }, { "displayName", user->displayName },
        { "isAnonymous", user->isAnonymous }, { "providers", Json::Array(user->providers.begin(), user->providers.end()) }, { "refreshToken", refreshToken } };
    Files::Write(sessionFile, kept.Text());
}

void FirebaseAuth::TakeSession(const Json& refresh, const Json& id, const Json& seconds)
{
    constexpr double margin = 60;
    double lifetime = 0;
    ReadNumber(seconds.Plain(), lifetime);
    refreshToken = refresh.String();
    idToken = id.String();
    idTokenEnds = GameTime::RealSeconds() + lifetime - margin;
    Keep();
}

Task<FirebaseAuth::IdToken> FirebaseAuth::GetIdToken()
{
    if (!user)
        co_return IdToken{ .error = AuthError::Refused };
    if (!idToken.empty() && GameTime::RealSeconds() < idTokenEnds)
        co_return IdToken{ idToken };
    const Answer answer = co_await Ask("token", Json::Object{ { "grant_type", "refresh_token" }, { "refresh_token", refreshToken } });
    if (answer.error != AuthError::None) {
        if (IsGone(answer.message))
            SignOut();
        co_return IdToken{ .error = answer.error };
    }
    if (answer.value["id_token"].String().empty()) // not the service, whoever it was
        co_return IdToken{ .error = AuthError::Unreachable };
    TakeSession(answer.value["refresh_token"], answer.value["id_token"], answer.value["expires_in"]);
    co_return IdToken{ idToken };
}

// Signs in or links; then it's that user.
Task<AuthResult> FirebaseAuth::Enter(std::string operation, Json body, std::vector<std::string> providers)
{
    const Answer entered = co_await Ask(operation, body);
    if (entered.error != AuthError::None)
        co_return entered.Failure();
    const Json& account = entered.value;
    if (account["localId"].String().empty() || account["idToken"].String().empty())
        co_return AuthResult{ {}, AuthError::Refused, "the sign-in service named no user" };
    user = FirebaseUser{ account["localId"].String(), account["email"].String(), account["displayName"].String(), providers.empty(), std::move(providers) };
    TakeSession(account["refreshToken"], account["idToken"], account["expiresIn"]);
    co_return AuthResult{ user };
}

Task<AuthResult> FirebaseAuth::SignInAnonymously()
{
    if (user && user->isAnonymous) {
        const IdToken token = co_await GetIdToken();
        if (user)
            co_return token.error == AuthError::None ? AuthResult{ user } : AuthResult{ {}, token.error };
    }
    co_return co_await Enter("accounts:signUp", Json::Object{ { "returnSecureToken", true } }, {});
}

Task<AuthResult> FirebaseAuth::SignInWithCredential(Credential credential)
{
    return Enter("accounts:signInWithIdp", ProofOf(credential), { credential.providerId });
}

Task<AuthResult> FirebaseAuth::LinkWithCredential(Credential credential)
{
    const IdToken token = co_await GetIdToken();
    if (token.error != AuthError::None)
        co_return AuthResult{ {}, token.error };
    Json body = ProofOf(credential);
    body.Set("idToken", token.text);
    std::vector<std::string> providers = user ? user->providers : std::vector<std::string>();
    providers.push_back(credential.providerId);
    co_return co_await Enter("accounts:signInWithIdp", body, std::move(providers));
}

Task<AuthResult> FirebaseAuth::Reauthenticate(Credential credential)
{
    const Answer answer = co_await Ask("accounts:signInWithIdp", ProofOf(credential));
    if (answer.error != AuthError::None)
        co_return answer.Failure();
    if (!user || answer.value["localId"].String() != user->userId)
        co_return AuthResult{ {}, AuthError::Refused, "USER_MISMATCH" };
    TakeSession(answer.value["refreshToken"], answer.value["idToken"], answer.value["expiresIn"]);
    co_return AuthResult{ user };
}

Task<AuthResult> FirebaseAuth::Delete()
{
    const IdToken token = co_await GetIdToken();
    if (token.error == AuthError::None) {
        const Answer answer = co_await Ask("accounts:delete", Json::Object{ { "idToken", token.text } });
        const bool wasDeletedBefore = isDeletionUnsure && IsGone(answer.message);
        isDeletionUnsure |= answer.error == AuthError::Unreachable;
        if (answer.error != AuthError::None && !wasDeletedBefore)
            co_return answer.Failure();
    } else if (!isDeletionUnsure || user) // a user who was only just forgotten is gone
        co_return AuthResult{ {}, token.error };
    SignOut();
    co_return AuthResult{};
}

void FirebaseAuth::SignOut()
{
    user.reset();
    refreshToken.clear();
    idToken.clear();
    Keep();
}
