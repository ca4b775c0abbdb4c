#include "start/AccountUtils.h"
#include "engine/DeveloperCommand.h"
#include "engine/Files.h"
#include "engine/KeptJson.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/OneAtATime.h"
#include "framework/SaveUtils.h"
#include "framework/ToastPopup.h"
#include "network/ConnectionScreens.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"
#include "start/AppleLoginManager.h"
#include "start/FirebaseHelper.h"
#include "start/GoogleSignInUtils.h"
#include "start/RememberedSignIn.h"

static const DeveloperCommand account{ "account", "link google|apple, or delete: as the settings do it",
    [](const Arguments& arguments) {
        const std::string what = arguments.Text(0), provider = arguments.Text(1, "google");
        if (what == "link" && (provider == "google" || provider == "apple"))
            AccountUtils::Link(provider == "google" ? PlatformType::Google : PlatformType::Apple).Forget();
        else if (what == "delete")
            AccountUtils::Delete().Forget();
        else
            throw std::invalid_argument("an account can be linked with google or apple, or deleted");
    } };

Task<> AccountUtils::Link(PlatformType platform)
{
    const OneAtATime<struct Linking> turn;
    if (!turn || FirebaseHelper::GetPlatform() != PlatformType::Guest)
        co_return;
    const bool isGoogle = platform == PlatformType::Google;
    const char* failed = isGoogle ? "loginFailed" : "firebaseLoginFailed";
    const AuthResult linked = isGoogle ? co_await GoogleSignInUtils::LinkWithGoogle() : co_await FirebaseHelper::LinkWithAppleInOtherPlatform();
    if (!linked) {
        if (isGoogle) // or the next try would end with the same account
            GoogleSignInUtils::SignOut();
        if (linked.error != AuthError::CredentialAlreadyInUse && linked.error != AuthError::Cancelled) // else he knows
            co_await ConfirmPopup::CreatePopup(failed);
        co_return;
    }
    NetworkReturnObject changed;
    const FirebaseAuth::IdToken proof = co_await FirebaseAuth::DefaultInstance().GetIdToken();
    co_await NetworkAPI::ChangeUserAccount(
        linked.user->userId, linked.user->email, platform, proof.text, [&](const NetworkReturnObject& reply) { changed = reply; });
    constexpr int otherUser = 403;
    if (changed.isSuccess)
        RememberedSignIn::Keep(*linked.user, platform);
    const bool isDuplicate = !changed.isSuccess && changed.errorCode == otherUser;
    if (!changed.isSuccess && isGoogle)
        GoogleSignInUtils::SignOut();
    co_await ConfirmPopup::CreatePopup(
        isDuplicate          ? "DuplicateUserId"
        : !changed.isSuccess ? failed
        : isGoogle           ? "ChangeGoogleAccountSuccess"
                             : "ChangeAppleAccountSuccess");
}

static void SignOutOf(PlatformType platform)
{
    if (platform == PlatformType::Google)
        GoogleSignInUtils::SignOut();
    else if (platform == PlatformType::Apple)
        AppleLoginManager::SignOut();
}

Task<> AccountUtils::LogOut()
{
    if (!co_await NetworkAPI::CanReachServer()) {
        co_await ToastPopup::CreatePopup(LocalString::connectingCheck);
        co_return;
    }
    Completion<bool> saved;
    ServerSaveUtils::UpdateServerInfos(
        std::string(ServerSaveUtils::url_common), { .onEnd = [saved](bool isStored) mutable { saved.TryComplete(isStored); }, .isIndicator = true });
    if (!co_await saved) {
        co_await ToastPopup::CreatePopup("save_failed");
        co_return;
    }
    ServerSaveUtils::SetSaveable(false); // he has gone
    SignOutOf(FirebaseHelper::GetPlatform());
    FirebaseHelper::SignOut();
    SaveUtils::DeleteAll();
    co_await GameTime::DelayReal(0.5);
    Loop::Quit();
}

// --- removing it ------------------------------------------------------------------------------------------------------

// Once the user is gone from the sign-in service, nobody could come back to what the game's server still has of him. So that half is
// remembered until it is done, also beyond the end of the program. Nobody else on the machine can read the file.
namespace {
constexpr std::string_view removalFile = "account-removal.json";

void KeepRemoval()
{
    const NetworkSession& session = State<NetworkSession>();
    const auto remembered = RememberedSignIn::Find();
    Files::Write(removalFile,
        Json(Json::Object{ { "userId", UserUtils::GetUserId() }, { "playerId", session.playerId }, { "token", session.token },
                 { "remembered", remembered ? remembered->user.userId : "" } })
            .Text());
}
}

// By now somebody else may play on this device. He keeps his session and what is remembered of him.
Task<bool> AccountUtils::FinishRemoval()
{
    const Json kept = ReadKeptJson(removalFile);
    if (!kept.IsObject())
        co_return true;
    bool isRemoved = false;
    co_await NetworkAPI::DeleteUserAccount(
        kept["playerId"].String(), kept["userId"].String(), static_cast<int>(kept["token"].Integer()), [&](const NetworkReturnObject& reply) {
            constexpr int noSuchSession = 400; // it was removed, and the answer got lost
            isRemoved = reply.isSuccess || reply.errorCode == noSuchSession;
        });
    if (!isRemoved)
        co_return false;
    Files::Delete(removalFile);
    if (const auto player = RememberedSignIn::Find(); !player || player->user.userId == kept["remembered"].String())
        SaveUtils::DeleteAll();
    co_return true;
}

bool AccountUtils::IsRemovalPending()
{
    const Json kept = ReadKeptJson(removalFile);
    return kept.IsObject() && kept["userId"].String() == UserUtils::GetUserId();
}

Task<> AccountUtils::Delete()
{
    const OneAtATime<struct Deleting> turn;
    if (!turn)
        co_return;
    const PlatformType platform = FirebaseHelper::GetPlatform();
    if (!IsRemovalPending() && co_await FinishRemoval() && co_await FirebaseHelper::DeleteUserAccount()) // one at a time
        KeepRemoval();
    if (!IsRemovalPending() || !co_await FinishRemoval()) {
        co_await ConfirmPopup::CreatePopup(IsRemovalPending() ? "removeUserBegun" : "removeUserFailed");
        co_return;
    }
    SignOutOf(platform);
    ServerSaveUtils::SetSaveable(false);                     // there is nobody left to save for
    TellAndQuit("removeUserSuccess", "AccountUtils.Delete"); // the only end he hears of: whatever still asks the server is refused by now
    co_await GameTime::DelayReal(3);
    Loop::Quit();
}
