/*
 * Signs a player in with Apple and passes the result to Firebase, either as a new session or as a
 * credential to link. AppleAuthorizer is shared state: LoginProcess fills in its tokens and nonce,
 * and the manager's methods read them right after a successful AppleLogin. Each step is written to
 * the log.
 */
#include "start/AppleLoginManager.h"
#include "engine/Context.h"
#include "engine/Crypto.h"
#include "engine/DeviceSignIn.h"
#include "engine/Format.h"
#include "engine/Guid.h"
#include "framework/InputBlockers.h"
#include "framework/SaveUtils.h"
#include "framework/ToastPopup.h"
#include "start/FirebaseHelper.h"

static void Note(const std::string& text) { Log::Info("### AppleLoginManager." + text); }
static const char* Word(bool isTrue) { return isTrue ? "True" : "False"; }

// Apple gets only this hash and puts it into the identity token. Firebase later gets the raw
// value, hashes it and compares, which ties the token to this attempt.
std::string AppleAuthorizer::GenerateNonce(std::string_view rawNonce) { return Crypto::ToHex(Crypto::Sha256(rawNonce)); }

Task<bool> AppleAuthorizer::LoginProcess()
{
    if (!AppleSignIn::IsSupported())
        co_return false;
    // A new nonce for each attempt. Both ways of signing in below use it, so either answer fits
    // the RawNonce kept here.
    RawNonce = NewGuidWithHyphens();
    const std::string nonce = GenerateNonce(RawNonce);
    DeviceSignInAnswer answer = co_await AppleSignIn::QuickLogin(nonce);
    // If the quick login does not succeed, for whatever reason, the full Apple login gets its
    // turn.
    if (answer.end != DeviceSignInAnswer::End::Succeeded)
        answer = co_await AppleSignIn::LoginWithAppleId(nonce);
    if (answer.end != DeviceSignInAnswer::End::Succeeded)
        co_return false;
    // Reached only on success. After a failure RawNonce is already new while the tokens may be
    // older, so callers must not read them unless this returned true.
    IdToken = answer.idToken;
    AuthCode = answer.authorizationCode;
    SaveUtils::Set(SAVE_KEY_RAW_NONCE, RawNonce);
    co_return true;
}

Task<bool> AppleLoginManager::AppleLogin()
{
    Note("Init - AppleAuthorizer 초기화 시작");
    co_await IndicatorUtils::Create();
    co_await GameTime::Delay(0.5);
    co_await IndicatorUtils::HideIndicator();
    Note("Init - 초기화 완료");
    Note("AppleLogin - LoginProcess 시작");
    const bool isSuccess = co_await State<AppleAuthorizer>().LoginProcess();
    Note(Format("AppleLogin - LoginProcess 완료, IsLoginSuccess:{0}", Word(isSuccess)));
    co_return isSuccess;
}

Task<AuthResult> AppleLoginManager::AppleLoginWithFirebase()
{
    Note("AppleLoginWithFirebase - 시작");
    if (!co_await AppleLogin()) {
        Note("AppleLoginWithFirebase - AppleLogin 실패");
        // Every failure of the Apple step is reported as Cancelled, also a device that does not
        // support it. Errors of Firebase itself come back unchanged from the call below.
        co_return AuthResult{ {}, AuthError::Cancelled };
    }
    const AppleAuthorizer& apple = State<AppleAuthorizer>();
    // Logs only whether each value is present, not the value.
    Note(Format("AppleLoginWithFirebase - AppleLogin 성공, IdToken:{0}, RawNonce:{1}, AuthCode:{2}", Word(!apple.IdToken.empty()),
        Word(!apple.RawNonce.empty()), Word(!apple.AuthCode.empty())));
    const AuthResult result = co_await FirebaseHelper::SignInWithApple(apple.IdToken, apple.RawNonce, apple.AuthCode);
    Note(result ? "AppleLoginWithFirebase - Firebase SignIn 성공 userId:" + result.user->userId : "AppleLoginWithFirebase - Firebase SignIn 실패");
    co_return result;
}

Task<std::optional<Credential>> AppleLoginManager::GetAppleCredential()
{
    if (!co_await AppleLogin()) {
        ToastPopup::CreatePopup("login failed").Forget();
        co_return std::nullopt;
    }
    const AppleAuthorizer& apple = State<AppleAuthorizer>();
    co_return Credential{ FirebaseHelper::APPLE_PROVIDER_ID, apple.IdToken, apple.AuthCode, apple.RawNonce };
}

Task<AuthResult> AppleLoginManager::AppleLinkWithFirebase()
{
    const auto credential = co_await GetAppleCredential();
    // Without a credential the player has already seen the toast from GetAppleCredential.
    co_return credential ? co_await FirebaseHelper::LinkWithCredential(*credential) : AuthResult{ {}, AuthError::Cancelled };
}

void AppleLoginManager::SignOut() { FirebaseHelper::SignOut(); }
