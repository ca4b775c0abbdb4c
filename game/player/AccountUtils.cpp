#include "player/AccountUtils.h"
#include "engine/DeveloperCommand.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/SaveUtils.h"
#include "player/FirebaseHelper.h"
#include "player/GoogleSignInUtils.h"
#include "player/RememberedSignIn.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"

static const DeveloperCommand account{ "account", "link google|apple, or delete: as the settings do it", [](const Arguments& arguments) {
    const std::string what = arguments.Text(0), provider = arguments.Text(1, "google");
    if (what == "link" && (provider == "google" || provider == "apple"))
        AccountUtils::Link(provider == "google" ? PlatformType::Google : PlatformType::Apple).Forget();
    else if (what == "delete")
        AccountUtils::Delete().Forget();
    else
        throw std::invalid_argument("an account can be linked with google or apple, or deleted");
} };

Task<bool> AccountUtils::Link(PlatformType platform)
{
    if (FirebaseHelper::GetPlatform() != PlatformType::Guest)
        co_return false;
    const bool isGoogle = platform == PlatformType::Google;
    const AuthResult linked = isGoogle ? co_await GoogleSignInUtils::LinkWithGoogle() : co_await FirebaseHelper::LinkWithAppleInOtherPlatform();
    if (!linked) {
        if (linked.error == AuthError::CredentialAlreadyInUse || linked.error == AuthError::Cancelled) // he knows
            co_return false;
        if (isGoogle)
            GoogleSignInUtils::SignOut();
        co_await ConfirmPopup::CreatePopup(isGoogle ? "loginFailed" : "firebaseLoginFailed");
        co_return false;
    }
    NetworkReturnObject changed;
    const FirebaseAuth::IdToken proof = co_await FirebaseAuth::DefaultInstance().GetIdToken();
    co_await NetworkAPI::ChangeUserAccount(linked.user->userId, linked.user->email, platform, proof.text, [&](const NetworkReturnObject& reply) { changed = reply; });
    constexpr int otherUser = 403;
    if (changed.isSuccess)
        RememberedSignIn::Keep(*linked.user, platform);
    const bool isDuplicate = !changed.isSuccess && changed.errorCode == otherUser;
    if (isDuplicate && isGoogle)
        GoogleSignInUtils::SignOut();
    co_await ConfirmPopup::CreatePopup(isDuplicate ? "DuplicateUserId" : !changed.isSuccess ? "firebaseLoginFailed"
        : isGoogle ? "ChangeGoogleAccountSuccess" : "ChangeAppleAccountSuccess");
    co_return changed.isSuccess;
}

Task<> AccountUtils::Delete()
{
    const std::string userId = UserUtils::GetUserId();
    const PlatformType platform = FirebaseHelper::GetPlatform();
    bool isDeleted = false;
    if (co_await FirebaseHelper::DeleteUserAccount())
        co_await NetworkAPI::DeleteUserAccount(userId, [&](const NetworkReturnObject& reply) { isDeleted = reply.isSuccess; });
    if (!isDeleted) {
        co_await ConfirmPopup::CreatePopup("removeUserFailed");
        co_return;
    }
    if (platform == PlatformType::Google)
        GoogleSignInUtils::SignOut();
    SaveUtils::DeleteAll();
    ServerSaveUtils::SetSaveable(false); // there is nobody left to save for
    co_await ConfirmPopup::CreatePopup("removeUserSuccess", [] { Loop::Quit(); });
    co_await GameTime::DelayReal(3);
    Loop::Quit();
}
