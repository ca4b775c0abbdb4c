#pragma once
#include "engine/Label.h"
#include "engine/Tween.h"
#include "framework/LayerManager.h"
#include "framework/UIButton.h"
#include "engine/Slots.h"
#include "player/FirebaseHelper.h"

// The title screen: signs in as a guest, with Google or with Apple, and the next time with a single touch.
class LoginLayer : public CommonLayer {
public:
    static constexpr const char* FILE_PATH = "templates/layers/LoginLayer";
    static Task<Ref<CommonLayer>> ChangeLayer() { return LayerManager::Instance()->ChangeLayer(FILE_PATH); }

    Name FilePath() const override { return FILE_PATH; }
    void EnterLayer() override;

    void OnClickGuestButton() { AskAsGuest(this).Forget(); }
    void OnClickGoogleButton() { SignInWithProvider(this, FirebaseHelper::GOOGLE_PROVIDER_ID).Forget(); }
    void OnClickAppleLoginButton() { SignInWithProvider(this, FirebaseHelper::APPLE_PROVIDER_ID).Forget(); }
    void OnClickAutoLogin() { SignInAgain(this).Forget(); }
    void ClickServerSelectButton();
    void ClickLanguageChangeButton();

    void RefreshStartLabel();
    void RefreshSettingUI();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(CommonLayer, guestLoginButton, googleLoginButton, appleLoginButton, buttonHolderObject, startLabelObject, startLabelText, tabToStartText,
           serverSelectTitle, serverSelectText, languageChangeText, versionText)
    OPERATIONS(LoginLayer, CommonLayer, OnClickGuestButton, OnClickGoogleButton, OnClickAppleLoginButton, OnClickAutoLogin, ClickServerSelectButton, ClickLanguageChangeButton)

private:
    struct SignIn { std::string userId, email; PlatformType platform; };
    static Task<> AskAsGuest(Ref<LoginLayer> self);
    static Task<> SignInAsGuest(Ref<LoginLayer> self);
    static Task<> SignInWithProvider(Ref<LoginLayer> self, const char* provider);
    static Task<> SignInAgain(Ref<LoginLayer> self);
    static Task<> LookUp(Ref<LoginLayer> self, FirebaseHelper::Result result);
    static Task<> Complete(Ref<LoginLayer> self, NetworkReturnObject account);
    static Task<bool> CheckBuildVersionLow();
    static Task<bool> IsConnected();
    void Fail(); // the buttons work again, and the player is told

    Ref<GameObject> guestLoginButton, googleLoginButton, appleLoginButton;
    Ref<GameObject> buttonHolderObject; // shown when somebody new has to sign in
    Ref<GameObject> startLabelObject;   // or when a touch is enough
    Ref<Label> startLabelText, tabToStartText, serverSelectTitle, serverSelectText, languageChangeText, versionText;
    Tween startLebelSeq;
    bool isLockLogin = false; // a sign-in is under way
};

inline Slot<void()> openServerChoice{ "openServerChoice" };
inline Slot<void()> openLanguageChoice{ "openLanguageChoice" };
inline Slot<void()> openStore{ "openStore" }; // where a newer version is to be had

// How a provider's own sign-in ends. Without a device that has one, a stand-in answers as a script chooses: `do signin google cancel`.
inline Slot<Task<std::optional<Credential>>(std::string provider)> signInWithDevice{ "signInWithDevice" };
