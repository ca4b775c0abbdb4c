#include "player/AccountUtils.h"
#include "engine/DeveloperCommand.h"
#include "engine/Loop.h"
#include "engine/Settings.h"
#include "framework/ConfirmPopup.h"
#include "framework/SaveUtils.h"
#include "network/OsCrypto.h"
#include "player/LoginLayer.h"
#include "player/UserUtils.h"

// --- a device without providers --------------------------------------------------------------------------------------

// This machine has no Google or Apple sign-in. A stand-in ends as a script has chosen.
namespace {
struct ProviderStandIn { std::string outcome = "cancel"; };

const DeveloperCommand signIn{ "signin", "success|cancel|silence: how the next sign-ins with Google or Apple end", [](const Arguments& arguments) {
    const std::string outcome = arguments.Text(0);
    if (outcome != "success" && outcome != "cancel" && outcome != "silence")
        throw std::runtime_error("success, cancel or silence");
    State<ProviderStandIn>().outcome = outcome;
} };

Task<std::optional<Credential>> SignInHere(std::string provider)
{
    const std::string outcome = State<ProviderStandIn>().outcome;
    constexpr double patience = 60; // seconds until a provider that says nothing is given up
    co_await GameTime::DelayReal(outcome == "silence" ? patience : 0.5);
    if (outcome != "success")
        co_return std::nullopt;
    const std::string person = Json(Json::Object{ { "sub", NetworkAPI::GetDeviceId() }, { "email", "hero@quorvane.test" } }).Text();
    // The official emulator reads the plain text, our server only what was made with the shared key.
    const bool isEmulator = !Setting("FIREBASE_AUTH_EMULATOR_HOST", "").empty();
    co_return Credential{ .providerId = provider, .idToken = isEmulator ? person : Ostrelle::OsCrypto::EncryptData(person) };
}
const Fill device{ signInWithDevice, &SignInHere };

const DeveloperCommand account{ "account", "link google|apple, or delete", [](const Arguments& arguments) {
    if (arguments.Text(0) == "link")
        AccountUtils::Link(arguments.Count() > 1 && arguments.Text(1) == "apple" ? FirebaseHelper::APPLE_PROVIDER_ID : FirebaseHelper::GOOGLE_PROVIDER_ID).Forget();
    else if (arguments.Text(0) == "delete")
        AccountUtils::Delete().Forget();
    else
        throw std::runtime_error("link or delete");
} };
}

// --- linking and deleting --------------------------------------------------------------------------------------------

Task<bool> AccountUtils::Link(std::string provider)
{
    if (FirebaseHelper::GetPlatform() != PlatformType::Guest)
        co_return false;
    const bool isGoogle = provider == FirebaseHelper::GOOGLE_PROVIDER_ID;
    const std::optional<Credential> credential = co_await signInWithDevice(provider);
    const auto linked = credential ? co_await FirebaseHelper::LinkWithCredential(*credential) : FirebaseHelper::Result{};
    if (!linked.user) {
        const bool isTaken = linked.error.starts_with("FEDERATED_USER_ID_ALREADY_LINKED");
        co_await ConfirmPopup::CreatePopup(isTaken ? "DuplicateUserId" : isGoogle ? "loginFailed" : "firebaseLoginFailed");
        co_return false;
    }
    const PlatformType platform = isGoogle ? PlatformType::Google : PlatformType::Apple;
    const std::string idToken = co_await FirebaseHelper::GetIdToken();
    NetworkReturnObject changed;
    co_await NetworkAPI::ChangeUserAccount(linked.user->userId, linked.user->email, platform, idToken, [&](const NetworkReturnObject& reply) { changed = reply; });
    constexpr int otherUser = 403;
    const char* message = changed.isSuccess ? isGoogle ? "ChangeGoogleAccountSuccess" : "ChangeAppleAccountSuccess"
        : changed.errorCode == otherUser ? "DuplicateUserId" : "commonConnectFailDesc";
    co_await ConfirmPopup::CreatePopup(message);
    co_return changed.isSuccess;
}

Task<> AccountUtils::Delete()
{
    const std::string userId = UserUtils::GetUserId();
    auto deleted = co_await FirebaseHelper::DeleteUserAccount();
    // The service wants to see the player again before it forgets him.
    if (deleted.error.starts_with("CREDENTIAL_TOO_OLD") && FirebaseHelper::GetPlatform() != PlatformType::Guest) {
        const bool isGoogle = FirebaseHelper::GetPlatform() == PlatformType::Google;
        const auto credential = co_await signInWithDevice(isGoogle ? FirebaseHelper::GOOGLE_PROVIDER_ID : FirebaseHelper::APPLE_PROVIDER_ID);
        if (credential && (co_await FirebaseHelper::SignInWithCredential(*credential)).user)
            deleted = co_await FirebaseHelper::DeleteUserAccount();
    }
    bool isForgotten = false;
    if (deleted.user)
        co_await NetworkAPI::DeleteUserAccount(userId, [&](const NetworkReturnObject& reply) { isForgotten = reply.isSuccess; });
    if (!isForgotten) {
        co_await ConfirmPopup::CreatePopup("removeUserFailed");
        co_return;
    }
    SaveUtils::DeleteAll();
    State<NetworkSession>().playerId.clear(); // nothing is left to save
    co_await ConfirmPopup::CreatePopup("removeUserSuccess", [] { Loop::Quit(); });
    co_await GameTime::DelayReal(3);
    Loop::Quit();
}
