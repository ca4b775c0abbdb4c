#pragma once
#include "engine/Tween.h"
#include "start/FirebaseAuth.h"
#include "start/TitleLayer.h"

class Label;
struct NetworkReturnObject;
enum class PlatformType : int;

// The title screen: signs in as a guest, with Google or with Apple, and the next time with a single touch. One sign-in runs at
// a time; it outlives the layer only to find out that it is gone.
class LoginLayer : public TitleLayer {
public:
    static constexpr const char* FILE_PATH = "templates/layers/LoginLayer";
    static Task<Ref<CommonLayer>> ChangeLayer() { return LayerManager::Instance()->ChangeLayer(FILE_PATH); }

    Name FilePath() const override { return FILE_PATH; }
    void EnterLayer() override;

    void OnClickGuestButton() { AskAsGuest(this).Forget(); }
    void OnClickGoogleButton();
    void OnClickAppleLoginButton();
    void OnClickAutoLogin() { SignInAgain(this).Forget(); }
    void ClickServerSelectButton();
    void ClickLanguageChangeButton();

    void RefreshStartLabel(); // the buttons, or "tap to start" when this device remembers who plays
    void RefreshSettingUI();
    void AskPushAlarmSetting();
    static Task<bool> CheckBuildVersionLow(); // true: too old to play

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(TitleLayer, buttonHolderObject, startLabelObject, startLabelText, serverSelectTitle, serverSelectText, languageChangeText)
    OPERATIONS(LoginLayer, TitleLayer, OnClickGuestButton, OnClickGoogleButton, OnClickAppleLoginButton, OnClickAutoLogin, ClickServerSelectButton,
        ClickLanguageChangeButton)

private:
    using SignIn = Task<AuthResult> (*)();
    static Task<> WaitForServices(Ref<LoginLayer> self);
    static Task<bool> CheckConnection(Ref<LoginLayer> self);
    static Task<> AskAsGuest(Ref<LoginLayer> self);
    static Task<> SignInWithProvider(Ref<LoginLayer> self, SignIn signIn, PlatformType platform);
    static Task<> SignInWith(Ref<LoginLayer> self, SignIn signIn, PlatformType platform);
    static Task<std::optional<NetworkReturnObject>> GetUserInfo(FirebaseUser user, PlatformType platform);
    static Task<> SignInAgain(Ref<LoginLayer> self);
    static Task<> CallbackSuccess(Ref<LoginLayer> self, NetworkReturnObject account);
    template<class Popup> static Task<> Choose(Ref<LoginLayer> self);
    void Unlock();                                        // the next touch counts again
    void Fail(const std::string& reason = "loginFailed"); // the same, and the player is told

    Needed<GameObject> buttonHolderObject, startLabelObject;
    Needed<Label> startLabelText, serverSelectTitle, serverSelectText, languageChangeText;
    Tween startLebelSeq;
    bool isLockLogin = false; // a sign-in is under way
};
