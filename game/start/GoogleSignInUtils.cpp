/*
 * Turns one visit to the device's Google sign-in into an ID token, wraps it as a credential and
 * gives that to Firebase, to sign in or to link. Both ways go through GetGoogleCredential, where a
 * missing token ends in a toast and an empty result. The visit under way is kept in Native, where
 * it holds off a second visit and postpones sign-out and disconnect. EndWith runs beside the
 * waiting caller, clears that state when the visit really ends and then carries out what was
 * postponed.
 */
#include "start/GoogleSignInUtils.h"
#include "engine/Context.h"
#include "engine/Device.h"
#include "engine/DeviceSignIn.h"
#include "engine/Format.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Settings.h"
#include "framework/ToastPopup.h"
#include "start/FirebaseHelper.h"

namespace {
constexpr double SignInTimeout = 120, SignInResumeGrace = 10; // seconds

NAMED_ENUM(NativeSessionAction, None, SignOut, Disconnect) // the stronger ones last

struct Native {
    // Stays set after the caller has given up at the time limit, until the device's sign-in itself
    // ends.
    std::optional<Completion<DeviceSignInAnswer>> pendingGoogleSignIn;
    NativeSessionAction pendingNativeSessionAction{}; // until it has ended
};

void Execute(NativeSessionAction action)
{
    if (action == NativeSessionAction::None || !GoogleSignIn::IsConfigured())
        return;
    Loop::Guard("GoogleSignIn", [&] { action == NativeSessionAction::SignOut ? GoogleSignIn::SignOut() : GoogleSignIn::Disconnect(); });
}

void Request(NativeSessionAction action)
{
    Native& native = State<Native>();
    if (!native.pendingGoogleSignIn)
        return Execute(action);
    // The order of the enum decides: SignOut and Disconnect together leave Disconnect, whichever
    // came first.
    native.pendingNativeSessionAction = std::max(native.pendingNativeSessionAction, action);
    Log::Info(Format("[GoogleSignIn] {0} deferred until the pending sign-in completes.", EnumName(action)));
}

// However late it ends, and whether anybody still waits.
Task<> EndWith(Completion<DeviceSignInAnswer> signIn)
{
    co_await GameTime::Until([signIn] { return signIn.IsComplete(); });
    Native& native = State<Native>();
    native.pendingGoogleSignIn.reset();
    // The exchange puts None back, so an old request can't also end the session of the next visit.
    Execute(std::exchange(native.pendingNativeSessionAction, NativeSessionAction::None));
}

bool ConfigureGoogleSignIn()
{
    if (GoogleSignIn::IsConfigured())
        return true;
    const std::string webClientId = GoogleSignInUtils::GetWebClientId(Device::PackageId());
    if (!webClientId.empty())
        GoogleSignIn::SetConfiguration({ .WebClientId = webClientId });
    return !webClientId.empty();
}

// Empty when the player gets none.
Task<std::string> GetGoogleSignInIdToken()
{
    if (!ConfigureGoogleSignIn()) {
        Log::Error("[GoogleSignIn] Unsupported package id: " + Device::PackageId());
        co_return std::string();
    }
    Native& native = State<Native>();
    // This also meets a new try after a timeout, as long as the old visit hasn't ended.
    if (native.pendingGoogleSignIn) {
        Log::Warning("[GoogleSignIn] A previous sign-in request is still pending.");
        co_return std::string();
    }
    double end = GameTime::RealSeconds() + SignInTimeout;
    bool leftApplication = false, isBack = false;
    // The first return to the game replaces the limit: back after 20 s, the wait ends at 30 s;
    // back after 115 s, at 125 s. Later returns change nothing, because isBack is set by then.
    const Subscription focus = Loop::OnFocus([&](bool hasFocus) {
        if (!hasFocus)
            leftApplication = true;
        else if (leftApplication && !std::exchange(isBack, true))
            end = GameTime::RealSeconds() + SignInResumeGrace;
    });
    // EndWith gets its own copy and starts before the wait, so the pending state is cleared even
    // if this method gives up first.
    const auto signIn = native.pendingGoogleSignIn.emplace(GoogleSignIn::SignIn());
    EndWith(signIn).Forget();
    co_await GameTime::Until([&] { return signIn.IsComplete() || GameTime::RealSeconds() >= end; });

    if (!signIn.IsComplete()) {
        Log::Warning("[GoogleSignIn] Sign-in did not complete after returning to the app.");
        co_return std::string();
    }
    // The answer is there already, so it is taken without another wait.
    const DeviceSignInAnswer answer = signIn.await_resume();
    if (answer.end == DeviceSignInAnswer::End::Failed)
        Log::Error("[GoogleSignIn] SignIn failed: " + answer.error);
    else if (answer.end == DeviceSignInAnswer::End::Succeeded && answer.idToken.empty())
        Log::Error("[GoogleSignIn] SignIn succeeded without an ID token.");
    co_return answer.end == DeviceSignInAnswer::End::Succeeded ? answer.idToken : std::string();
}
}

std::string GoogleSignInUtils::GetWebClientId(std::string_view packageId)
{
    // Two packages share one client. An unknown package gets an empty id, which ends the sign-in
    // before Google is asked.
    if (packageId == "com.ferrowisp.bramlow" || packageId == "com.ferrowisp.rudovazudi")
        return Setting("QUORVANE_GOOGLE_CLIENT_KOREA", "korea.quorvane.test");
    return packageId == "com.ferrowisp.quorvane" ? Setting("QUORVANE_GOOGLE_CLIENT", "global.quorvane.test") : "";
}

Task<std::optional<Credential>> GoogleSignInUtils::GetGoogleCredential()
{
    const std::string idToken = co_await GetGoogleSignInIdToken();
    if (!idToken.empty())
        co_return Credential{ FirebaseHelper::GOOGLE_PROVIDER_ID, idToken };
    ToastPopup::CreatePopup("loginFailed").Forget();
    co_return std::nullopt;
}

Task<AuthResult> GoogleSignInUtils::SignInWithGoogle()
{
    const auto credential = co_await GetGoogleCredential();
    // Cancelled covers each way of getting no token, a timeout or an unknown package included.
    if (!credential)
        co_return AuthResult{ {}, AuthError::Cancelled };
    const AuthResult result = co_await FirebaseHelper::SignInWithCredential(*credential);
    if (!result)
        Log::Error("[FirebaseAuth] Google credential sign-in failed: " + result.message);
    co_return result;
}

Task<AuthResult> GoogleSignInUtils::LinkWithGoogle()
{
    const auto credential = co_await GetGoogleCredential();
    co_return credential ? co_await FirebaseHelper::LinkWithCredential(*credential) : AuthResult{ {}, AuthError::Cancelled };
}

void GoogleSignInUtils::SignOut() { Request(NativeSessionAction::SignOut); }
void GoogleSignInUtils::Disconnect() { Request(NativeSessionAction::Disconnect); }
