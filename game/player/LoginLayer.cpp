#include "player/LoginLayer.h"
#include "data/JsonUtils.h"
#include "engine/Device.h"
#include "framework/Build.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/InputBlockers.h"
#include "framework/LocalUtils.h"
#include "framework/SaveUtils.h"
#include "framework/SoundManager.h"
#include "framework/ToastPopup.h"
#include "network/GlobalSettingUtils.h"
#include "network/ServerContext.h"
#include "player/GameDataCache.h"
#include "player/LoadingLayer.h"
#include "player/UserUtils.h"

COMPONENT(LoginLayer)
static const NeededTemplates screen{ [] { return std::vector{ NeededTemplate::With<LoginLayer>(LoginLayer::FILE_PATH) }; } };

// The sign-in that this device remembers.
static constexpr std::string_view SAVE_KEY_IS_LOGIN = "SaveKeyIsLogin", SAVE_KEY_USER_ID = "SaveKeyUserId", SAVE_KEY_EMAIL = "SaveKeyEmail", SAVE_KEY_PLATFORM = "SaveKeyPlatform",
                                  PUSH_FIRST_KEY = "PushFirstKey_1";

static void Remember(bool isLogin, const std::string& userId, const std::string& email, PlatformType platform)
{
    SaveUtils::Set(SAVE_KEY_IS_LOGIN, isLogin);
    SaveUtils::Set(SAVE_KEY_USER_ID, userId);
    SaveUtils::Set(SAVE_KEY_EMAIL, email);
    SaveUtils::Set(SAVE_KEY_PLATFORM, static_cast<int>(platform));
    SaveUtils::Save();
}

// --- the screen ------------------------------------------------------------------------------------------------------

void LoginLayer::OnCreated()
{
    if (appleLoginButton)
        appleLoginButton->SetActive(false);
    RefreshSettingUI();
    RefreshStartLabel();
    DontShowIndicatorUtils::Hide().Forget();
    // Asked once on each device, whatever becomes of the question.
    if (SaveUtils::Get(PUSH_FIRST_KEY, false))
        return;
    SaveUtils::Set(PUSH_FIRST_KEY, true);
    YNPopup::CreatePopup("pushNotiRequest", [] { SaveUtils::Set(SaveUtils::PUSH_KEY, true); }, [] { SaveUtils::Set(SaveUtils::PUSH_KEY, false); }).Forget();
}

void LoginLayer::EnterLayer() { SoundManager::Instance()->PlayBgmWithLocalId("Bgm_Title", "BGM"); }
void LoginLayer::OnEnabled() { EventUtils::AddEventListener(EventName::RefrechChangeLanguage, { this, &LoginLayer::RefreshSettingUI }); }
void LoginLayer::OnDisabled() { EventUtils::RemoveEventListener(EventName::RefrechChangeLanguage, { this, &LoginLayer::RefreshSettingUI }); }

void LoginLayer::RefreshSettingUI()
{
    const auto show = [](const Ref<Label>& label, std::string text) { if (label) label->SetText(text); };
    show(serverSelectTitle, LocalUtils::GetLocalText("ServerSelect"));
    show(serverSelectText, GlobalSettingUtils::GetCurrentServerDisplayName());
    show(languageChangeText, LocalUtils::GetLocalText(GlobalSettingUtils::GetCurrentLanguageNameKey()));
    show(tabToStartText, LocalUtils::GetLocalText("tab_to_start"));
    show(startLabelText, LocalUtils::GetLocalText("tab_to_start"));
    show(versionText, Device::Version());
}

void LoginLayer::RefreshStartLabel()
{
    const bool isKnown = SaveUtils::Get(SAVE_KEY_IS_LOGIN, false) && (!SaveUtils::Get(SAVE_KEY_USER_ID, std::string()).empty() || FirebaseHelper::CurrentUser());
    if (buttonHolderObject)
        buttonHolderObject->SetActive(!isKnown);
    if (startLabelObject)
        startLabelObject->SetActive(isKnown);
    startLebelSeq.Kill();
    if (!isKnown || !startLabelText)
        return;
    startLabelText->SetAlpha(1);
    startLebelSeq = Tween::Start(Alive())
        .Interval(1)
        .Append(To::Alpha(*startLabelText, 0.2f, 0.5f))
        .Append(To::Alpha(*startLabelText, 1, 0.5f))
        .Loops(0);
}

void LoginLayer::ClickServerSelectButton() { openServerChoice(); }
void LoginLayer::ClickLanguageChangeButton() { openLanguageChoice(); }

// --- signing in ------------------------------------------------------------------------------------------------------

void LoginLayer::Fail()
{
    isLockLogin = false;
    RefreshStartLabel();
    ConfirmPopup::CreatePopup("loginFailed").Forget();
}

Task<bool> LoginLayer::IsConnected()
{
    const bool isConnected = co_await NetworkAPI::IsConnectNetwork();
    if (!isConnected)
        ToastPopup::CreatePopup(LocalString::connectingCheck).Forget();
    co_return isConnected;
}

Task<> LoginLayer::AskAsGuest(Ref<LoginLayer> self)
{
    if (self->isLockLogin || !co_await IsConnected() || !self || self->isLockLogin)
        co_return;
    co_await YNPopup::CreatePopup("guest_ask_desc", [self] { SignInAsGuest(self).Forget(); });
}

Task<> LoginLayer::SignInAsGuest(Ref<LoginLayer> self)
{
    if (!self || self->isLockLogin)
        co_return;
    self->isLockLogin = true;
    co_await LookUp(self, co_await FirebaseHelper::SignInAnonymously());
}

Task<> LoginLayer::SignInWithProvider(Ref<LoginLayer> self, const char* provider)
{
    if (self->isLockLogin || !co_await IsConnected() || !self || self->isLockLogin)
        co_return;
    self->isLockLogin = true;
    const std::optional<Credential> credential = co_await signInWithDevice(provider);
    co_await LookUp(self, credential ? co_await FirebaseHelper::SignInWithCredential(*credential) : FirebaseHelper::Result{});
}

// The game's account of a user who has just signed in. Newer tables are stored on the way.
Task<> LoginLayer::LookUp(Ref<LoginLayer> self, FirebaseHelper::Result result)
{
    if (!self)
        co_return;
    if (!result.user)
        co_return self->Fail();
    NetworkReturnObject description;
    co_await NetworkAPI::GetChartFiles([&](const NetworkReturnObject& reply) { description = reply; });
    const bool hasTables = co_await GameDataCache::OnSuccessGameDataInfo(description);
    if (!self)
        co_return;
    if (!hasTables) {
        self->isLockLogin = false;
        co_return;
    }
    const PlatformType platform = FirebaseHelper::GetPlatformType(result.user);
    const std::string idToken = co_await FirebaseHelper::GetIdToken();
    NetworkReturnObject account;
    co_await NetworkAPI::GetUserInfo(result.user->userId, result.user->email, platform, idToken, [&](const NetworkReturnObject& reply) { account = reply; });
    if (!self)
        co_return;
    if (!account.isSuccess)
        co_return self->Fail();
    Remember(true, result.user->userId, result.user->email, platform);
    co_await Complete(self, account);
}

Task<> LoginLayer::SignInAgain(Ref<LoginLayer> self)
{
    if (self->isLockLogin || !SaveUtils::Get(SAVE_KEY_IS_LOGIN, false))
        co_return;
    SignIn known{ SaveUtils::Get(SAVE_KEY_USER_ID, std::string()), SaveUtils::Get(SAVE_KEY_EMAIL, std::string()),
                  static_cast<PlatformType>(SaveUtils::Get(SAVE_KEY_PLATFORM, static_cast<int>(PlatformType::NotLogin))) };
    if (known.userId.empty()) {
        const auto& user = FirebaseHelper::CurrentUser();
        if (!user)
            co_return;
        known = { user->userId, user->email, FirebaseHelper::GetPlatformType(user) };
    }
    self->isLockLogin = true;
    const std::string idToken = co_await FirebaseHelper::GetIdToken();
    NetworkReturnObject account;
    co_await NetworkAPI::GetUserInfo(known.userId, known.email, known.platform, idToken, [&](const NetworkReturnObject& reply) { account = reply; });
    if (!self)
        co_return;
    if (!account.isSuccess)
        Remember(false, "", "", PlatformType::NotLogin);
    co_await Complete(self, account);
}

// From the account to the loading screen.
Task<> LoginLayer::Complete(Ref<LoginLayer> self, NetworkReturnObject account)
{
    const Json row = account.returnValue[0];
    if (!account.isSuccess || !row.IsObject())
        co_return self->Fail();
    if (co_await CheckBuildVersionLow() || !self) // too old: its message is the only way on
        co_return;
    NetworkSession& session = State<NetworkSession>();
    session.playerId = JsonUtils::GetString(row, "user_account_id");
    session.token = JsonUtils::GetInt(row, "token");
    UserUtils::SetAccountInfo(UserAccountInfo(row));
    if (State<ServerContext>().HasBootstrap && !co_await NetworkAPI::EnterServer()) {
        if (self)
            self->Fail();
        co_return;
    }
    if (self)
        co_await LoadingLayer::ChangeLayer();
}

Task<bool> LoginLayer::CheckBuildVersionLow()
{
    bool isLow = false;
    co_await NetworkAPI::GetVersion([&](const NetworkReturnObject& reply) {
        for (const Json& row : reply.isSuccess ? reply.returnValue.Items() : Json::Array())
            isLow = Build::IsClientVersionLow(JsonUtils::GetString(row, "android_version"));
    });
    if (isLow)
        YNPopup::CreatePopup("clientVersionLow", [] { openStore(); }).Forget();
    co_return isLow;
}
