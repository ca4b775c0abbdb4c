#include "start/LoginLayer.h"
#include "data/GameConstantUtils.h"
#include "data/JsonUtils.h"
#include "device/FirebaseCloudMessageHelper.h"
#include "device/FirebaseInitializer.h"
#include "device/UserTrackingUtils.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "framework/Build.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/InputBlockers.h"
#include "framework/LocalUtils.h"
#include "framework/SaveUtils.h"
#include "framework/SoundManager.h"
#include "framework/ToastPopup.h"
#include "hud/LanguagePopup.h"
#include "network/ConnectionScreens.h"
#include "network/GlobalSettingUtils.h"
#include "network/ServerContext.h"
#include "player/UserUtils.h"
#include "start/AccountUtils.h"
#include "start/FirebaseHelper.h"
#include "start/GameDataCache.h"
#include "start/GoogleSignInUtils.h"
#include "start/LoadingLayer.h"
#include "start/RememberedSignIn.h"
#include "start/ServerSelectPopup.h"

COMPONENT(LoginLayer)
static const NeededTemplates screen{ [] { return std::vector{ NeededTemplate::With<LoginLayer>(LoginLayer::FILE_PATH) }; } };

// --- the screen ------------------------------------------------------------------------------------------------------

void LoginLayer::OnCreated()
{
    RefreshSettingUI();
    DontShowIndicatorUtils::Hide().Forget(); // the start-up is over
    AskPushAlarmSetting();
    WaitForServices(this).Forget();
}

Task<> LoginLayer::WaitForServices(Ref<LoginLayer> self)
{
    co_await FirebaseInitializer::WaitUntilInitialized(10000);
    co_await AccountUtils::FinishRemoval();
    if (self)
        self->RefreshStartLabel();
}

void LoginLayer::EnterLayer() { SoundManager::Instance()->PlayBgmWithLocalId("Bgm_Title", "BGM"); }
void LoginLayer::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefrechChangeLanguage, { this, &LoginLayer::RefreshSettingUI }); }

void LoginLayer::RefreshStartLabel()
{
    const bool isRemembered = RememberedSignIn::Find().has_value();
    buttonHolderObject->SetActive(!isRemembered);
    startLabelObject->SetActive(isRemembered);
    startLebelSeq.Kill();
    if (!isRemembered)
        return;
    startLabelText->SetAlpha(1);
    startLebelSeq = Tween::Start(Alive()).Interval(1).Append(To::Alpha(*startLabelText, 0.2f, 0.5f)).Append(To::Alpha(*startLabelText, 1, 0.5f)).Loops(0);
}

void LoginLayer::RefreshSettingUI()
{
    serverSelectTitle->SetText(Text("ServerSelect"));
    serverSelectText->SetText(GlobalSettingUtils::GetCurrentServerDisplayName());
    languageChangeText->SetText(LocalUtils::GetLocalText(GlobalSettingUtils::GetCurrentLanguageNameKey()));
    RefreshMainTitle();
}

// Once on each device, whatever becomes of the question.
void LoginLayer::AskPushAlarmSetting()
{
    if (SaveUtils::Get(SaveUtils::PUSH_FIRST_KEY, false))
        return;
    SaveUtils::Set(SaveUtils::PUSH_FIRST_KEY, true);
    YNPopup::CreatePopup(
        "pushNotiRequest", [] { FirebaseCloudMessageHelper::RegisterPushNotification().Forget(); },
        [] { FirebaseCloudMessageHelper::UnRegisterPushNotification().Forget(); })
        .Forget();
}

// Push messages follow the server and the language.
template<class Popup>
Task<> LoginLayer::Choose(Ref<LoginLayer> self)
{
    if (self->isLockLogin) // it would lie over what follows the sign-in
        co_return;
    const Ref<Popup> popup = co_await Popup::CreatePopup();
    if (!popup)
        co_return;
    popup->AddOnHide([self] {
        if (self)
            self->RefreshSettingUI();
    });
    popup->AddOnHide([] {
        if (FirebaseCloudMessageHelper::IsRegistered())
            FirebaseCloudMessageHelper::RegisterPushNotification().Forget();
    });
}
void LoginLayer::ClickServerSelectButton() { Choose<ServerSelectPopup>(this).Forget(); }
void LoginLayer::ClickLanguageChangeButton() { Choose<LanguagePopup>(this).Forget(); }

// --- signing in ------------------------------------------------------------------------------------------------------

void LoginLayer::Unlock()
{
    isLockLogin = false;
    RefreshStartLabel();
    RefreshSettingUI(); // by now his server may be known
}
void LoginLayer::Fail(const std::string& reason)
{
    Unlock();
    if (!IsEndTold()) // else the connection is lost
        ConfirmPopup::CreatePopup(reason).Forget();
}

static std::string ClosedServerText()
{
    const ServerContext& context = State<ServerContext>();
    const GameServerInfo* server = context.FindServer(context.CurrentServerId);
    if (!server || (server->state != GameServerInfo::StateMaintenance && server->state != GameServerInfo::StateClosed))
        return "loginFailed";
    return server->serverName + ": " + Text(server->state == GameServerInfo::StateMaintenance ? "serverStateMaintenance" : "serverStateClosed");
}

// Whether a sign-in may begin: none is under way, and there is a connection. Further touches don't count while that is found out.
Task<bool> LoginLayer::CheckConnection(Ref<LoginLayer> self)
{
    if (std::exchange(self->isLockLogin, true))
        co_return false;
    const bool isConnected = co_await NetworkAPI::CanReachServer();
    if (!self)
        co_return false;
    self->isLockLogin = false;
    if (!isConnected)
        ToastPopup::CreatePopup(LocalString::connectingCheck).Forget();
    co_return isConnected;
}

Task<> LoginLayer::AskAsGuest(Ref<LoginLayer> self)
{
    if (co_await CheckConnection(self))
        co_await YNPopup::CreatePopup("guest_ask_desc", [self] {
            if (self && !self->isLockLogin)
                SignInWith(self, &FirebaseHelper::SignInAnonymously, PlatformType::Guest).Forget();
        });
}

Task<> LoginLayer::SignInWithProvider(Ref<LoginLayer> self, SignIn signIn, PlatformType platform)
{
    if (co_await CheckConnection(self))
        co_await SignInWith(self, signIn, platform);
}
void LoginLayer::OnClickGoogleButton() { SignInWithProvider(this, &GoogleSignInUtils::SignInWithGoogle, PlatformType::Google).Forget(); }
void LoginLayer::OnClickAppleLoginButton() { SignInWithProvider(this, &FirebaseHelper::SignInWithAppleInOtherPlatform, PlatformType::Apple).Forget(); }

Task<> LoginLayer::SignInWith(Ref<LoginLayer> self, SignIn signIn, PlatformType platform)
{
    self->isLockLogin = true;
    AuthResult result;
    try {
        result = co_await signIn();
    } catch (const std::exception& error) {
        Log::Error(Format("[Login] {0} sign-in failed unexpectedly: {1}", EnumName(platform), error.what()));
    }
    if (!self)
        co_return;
    if (!result.user)
        co_return self->Fail();

    const bool hasTables = co_await ServerSaveUtils::RefreshGameData(); // those that have changed since the start are stored for the next one
    if (!self)
        co_return;
    if (!hasTables)
        co_return self->Unlock();
    const auto account = co_await GetUserInfo(*result.user, platform);
    if (!self)
        co_return;
    if (!account)
        co_return self->Unlock();
    if (!account->isSuccess)
        co_return self->Fail();
    RememberedSignIn::Keep(*result.user, platform);
    co_await CallbackSuccess(self, *account);
}

Task<> LoginLayer::SignInAgain(Ref<LoginLayer> self)
{
    const auto known = RememberedSignIn::Find();
    if (self->isLockLogin || !known)
        co_return;
    self->isLockLogin = true;
    const auto account = co_await GetUserInfo(known->user, known->platform);
    if (!self)
        co_return;
    if (!account) // nobody has said that he may not play
        co_return self->Unlock();
    // The server also refuses for troubles of its own, and a guest who signs in otherwise after one loses his hero. So only he is
    // forgotten whom the sign-in service no longer knows.
    const auto& user = FirebaseAuth::DefaultInstance().CurrentUser();
    if (!account->isSuccess && (!user || user->userId != known->user.userId))
        RememberedSignIn::Forget();
    co_await CallbackSuccess(self, *account);
}

// The game's account of a user. None when no answer has come, which he is told.
Task<std::optional<NetworkReturnObject>> LoginLayer::GetUserInfo(FirebaseUser user, PlatformType platform)
{
    std::optional<NetworkReturnObject> account;
    const FirebaseAuth::IdToken proof =
        co_await Behind(&IndicatorUtils::Create, &IndicatorUtils::HideIndicator, [] { return FirebaseAuth::DefaultInstance().GetIdToken(); });
    if (proof.error != AuthError::Unreachable)
        co_await NetworkAPI::GetUserInfo(user.userId, user.email, platform, proof.text, [&](const NetworkReturnObject& reply) { account = reply; });
    if (!account)
        connectionMissing();
    co_return account;
}

// From the account to the loading screen.
Task<> LoginLayer::CallbackSuccess(Ref<LoginLayer> self, NetworkReturnObject account)
{
    const Json row = account.returnValue[0];
    if (!account.isSuccess || !row.IsObject())
        co_return self->Fail();
    const bool isTooOld = co_await CheckBuildVersionLow();
    if (!self)
        co_return;
    if (isTooOld) // the next touch asks again
        co_return self->Unlock();
    NetworkSession& session = State<NetworkSession>();
    session.playerId = JsonUtils::GetString(row, "user_account_id");
    session.token = JsonUtils::GetInt(row, "token");
    UserUtils::SetAccountInfo(UserAccountInfo(row));
    const bool hasEntered = !State<ServerContext>().HasBootstrap || co_await NetworkAPI::EnterServer();
    if (!self)
        co_return;
    if (!hasEntered)
        co_return self->Fail(ClosedServerText());
    UserTrackingUtils::EventStartLogin();
    co_await LoadingLayer::ChangeLayer();
}

Task<bool> LoginLayer::CheckBuildVersionLow()
{
    bool isLow = false;
    co_await NetworkAPI::GetVersion([&](const NetworkReturnObject& reply) {
        if (!reply.isSuccess)
            return;
        for (const Json& row : reply.returnValue.Items()) {
            std::string& newest = State<BuildInfo>().cachedServerVersion;
            newest = JsonUtils::GetString(row, "android_version");
            isLow = Build::IsClientVersionLow(newest);
            if (isLow)
                YNPopup::CreatePopup("clientVersionLow", [] {
                    if (const std::string& store = GameConstantUtils::GetStoreLink(); !store.empty())
                        Device::OpenAddress(store);
                }).Forget();
        }
    });
    co_return isLow;
}
