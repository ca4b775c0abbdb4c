#include "start/FirebaseHelper.h"
#include "engine/Device.h"
#include "engine/DeviceSignIn.h"
#include "engine/Format.h"
#include "framework/ConfirmPopup.h"
#include "framework/InputBlockers.h"
#include "framework/SaveUtils.h"
#include "start/GoogleSignInUtils.h"

namespace {
struct Service {
    FirebaseAuth* auth = nullptr;
};

FirebaseAuth& Auth()
{
    FirebaseHelper::InitAuth();
    return *FirebaseHelper::auth();
}

Task<AuthResult> BehindIndicator(std::function<Task<AuthResult>()> operation)
{
    return Behind(&IndicatorUtils::Create, &IndicatorUtils::HideIndicator, std::move(operation));
}

// Whatever language the game speaks, the page opens in Korean.
Task<AuthResult> OnApplesPage(Task<AuthResult> (FirebaseAuth::*operation)(Credential))
{
    const DeviceSignInAnswer answer = co_await WebSignIn::Open(FirebaseHelper::APPLE_PROVIDER_ID, "ko");
    if (answer.end != DeviceSignInAnswer::End::Succeeded)
        co_return AuthResult{ {}, answer.end == DeviceSignInAnswer::End::Cancelled ? AuthError::Cancelled : AuthError::Refused, answer.error };
    co_return co_await BehindIndicator([&] { return (Auth().*operation)({ FirebaseHelper::APPLE_PROVIDER_ID, answer.idToken }); });
}

Task<AuthResult> TellDuplicate(AuthResult linked)
{
    if (linked.error == AuthError::CredentialAlreadyInUse)
        co_await ConfirmPopup::CreatePopup("DuplicateUserId");
    co_return linked;
}

// A guest has nothing to show again.
Task<AuthResult> Reauthenticate()
{
    switch (FirebaseHelper::GetPlatform()) {
    case PlatformType::Google: {
        const auto credential = co_await GoogleSignInUtils::GetGoogleCredential();
        if (!credential)
            co_return AuthResult{ {}, AuthError::Cancelled };
        const AuthResult again = co_await Auth().Reauthenticate(*credential);
        if (!again) // or the next try would end with the same account
            GoogleSignInUtils::SignOut();
        co_return again;
    }
    case PlatformType::Apple: co_return co_await OnApplesPage(&FirebaseAuth::Reauthenticate);
    default: co_return AuthResult{ {}, AuthError::RequiresRecentLogin };
    }
}

Task<AuthResult> ReauthenticateAndDelete()
{
    const AuthResult again = co_await Reauthenticate();
    if (again)
        co_return co_await Auth().Delete();
    if (!again.message.empty())
        Log::Error("재인증 실패: " + again.message);
    co_return again;
}
}

void FirebaseHelper::InitAuth() { State<Service>().auth = &FirebaseAuth::DefaultInstance(); }
FirebaseAuth* FirebaseHelper::auth() { return State<Service>().auth; }

const std::optional<FirebaseUser>& FirebaseHelper::CurrentUser()
{
    static const std::optional<FirebaseUser> nobody;
    return auth() ? auth()->CurrentUser() : nobody;
}

PlatformType FirebaseHelper::GetPlatformType(const std::optional<FirebaseUser>& user)
{
    if (!user)
        return PlatformType::NotLogin;
    if (user->isAnonymous)
        return PlatformType::Guest;
    for (const std::string& provider : user->providers)
        if (provider == GOOGLE_PROVIDER_ID || provider == APPLE_PROVIDER_ID)
            return provider == GOOGLE_PROVIDER_ID ? PlatformType::Google : PlatformType::Apple;
    return PlatformType::NotLogin;
}

PlatformType FirebaseHelper::GetPlatform() { return CurrentUser() ? GetPlatformType(CurrentUser()) : PlatformType::Guest; }

std::string FirebaseHelper::GetDeviceId()
{
    if (SaveUtils::Get(SAVE_KEY_DEVICE_ID, std::string()).empty())
        SaveUtils::Set(SAVE_KEY_DEVICE_ID, Device::Id());
    return SaveUtils::Get(SAVE_KEY_DEVICE_ID, std::string());
}

Task<AuthResult> FirebaseHelper::SignInAnonymously()
{
    return BehindIndicator([] { return Auth().SignInAnonymously(); });
}

Task<AuthResult> FirebaseHelper::SignInWithCredential(Credential credential)
{
    co_return co_await BehindIndicator([&] { return Auth().SignInWithCredential(credential); });
}

Task<AuthResult> FirebaseHelper::SignInWithAppleInOtherPlatform()
{
    const std::string log = "### FirebaseHelper.SignInWithAppleInOtherPlatform - ";
    Log::Info(log + "시작");
    const AuthResult result = co_await OnApplesPage(&FirebaseAuth::SignInWithCredential);
    if (result)
        Log::Info(log + "성공 userId:" + result.user->userId + ", DisplayName:" + result.user->displayName);
    else
        Log::Error(log + (result.error == AuthError::Cancelled ? "canceled" : "error: " + result.message));
    Log::Info(log + "완료");
    co_return result;
}

Task<AuthResult> FirebaseHelper::SignInWithApple(std::string idToken, std::string rawNonce, std::string accessToken)
{
    const std::string log = "### FirebaseHelper.SignInWithApple - ";
    Log::Info(log + "시작");
    const AuthResult result = co_await SignInWithCredential({ APPLE_PROVIDER_ID, std::move(idToken), std::move(accessToken), std::move(rawNonce) });
    if (result)
        Log::Info(log + "성공 userId:" + result.user->userId);
    else {
        Log::Info(log + Format("실패 IsCanceled:False, IsFaulted:True, Exception:{0}", result.message));
        co_await ConfirmPopup::CreatePopup(result.message);
    }
    Log::Info(log + "완료");
    co_return result;
}

void FirebaseHelper::SignOut() { Auth().SignOut(); }

Task<AuthResult> FirebaseHelper::LinkWithAppleInOtherPlatform() { co_return co_await TellDuplicate(co_await OnApplesPage(&FirebaseAuth::LinkWithCredential)); }

Task<AuthResult> FirebaseHelper::LinkWithCredential(Credential credential)
{
    co_return co_await TellDuplicate(co_await BehindIndicator([&] { return Auth().LinkWithCredential(credential); }));
}

Task<AuthResult> FirebaseHelper::DeleteUserAccount()
{
    if (!Auth().CurrentUser()) {
        Log::Warning("삭제할 사용자가 없습니다.");
        co_return AuthResult{ {}, AuthError::Refused };
    }
    AuthResult deleted = co_await BehindIndicator([] { return Auth().Delete(); });
    if (!deleted)
        Log::Error("계정 삭제 실패: " + deleted.message);
    if (deleted.error == AuthError::RequiresRecentLogin)
        deleted = co_await ReauthenticateAndDelete();
    if (deleted)
        Log::Info("계정이 성공적으로 삭제되었습니다.");
    co_return deleted;
}
