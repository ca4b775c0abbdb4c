#include "settings/SettingPopup.h"
#include "battle/StageUtils.h"
#include "data/GameConstantUtils.h"
#include "device/FirebaseCloudMessageHelper.h"
#include "device/LocalPushManager.h"
#include "device/ReviewUtils.h"
#include "displays/ProfileDisplay.h"
#include "engine/DeviceInfo.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/Widgets.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SettingUtils.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UIToggle.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"
#include "settings/CouponPopup.h"
#include "settings/SupportUtils.h"
#include "start/AccountUtils.h"
#include "start/FirebaseHelper.h"
#include "start/ServerSelectPopup.h"

COMPONENT(VolumeLever)
POPUP(SettingPopup)
static const RightMenu::Fill button{ RightMenuButton::Setting, +[] { SettingPopup::CreatePopup().Forget(); } };

// --- options ----------------------------------------------------------------------------------------------------------

void VolumeLever::SetInfo(Reactive<float>& volume)
{
    lever->onChange.Add([&volume](float share) { volume = share; });
    Alive().Keep(volume.Subscribe([this](float share) {
        lever->Object().GetInChildren<Slider>()->SetValue(share);
        amountText->SetText(FormatNumber(share * 100, "F0") + "%");
    }));
}

static void FollowPush(bool isOn)
{
    (isOn ? FirebaseCloudMessageHelper::RegisterPushNotification() : FirebaseCloudMessageHelper::UnRegisterPushNotification()).Forget();
    LocalPushManager::ScheduleAll();
}

const SettingPopup::Option SettingPopup::options[] = {
    { &SettingPopup::pushToggle, &SettingUtils::pushAlarmOn, &FollowPush },
    { &SettingPopup::camShakeToggle, &SettingUtils::camShakeOn, nullptr },
    { &SettingPopup::damageTextToggle, &SettingUtils::damageTextOn, nullptr },
    { &SettingPopup::autoSleepToggle, &SettingUtils::autoSleepOn, nullptr },
    { &SettingPopup::stageDownToggle, &SettingUtils::stageDownOn, nullptr },
    { &SettingPopup::simpleEffectToggle, &SettingUtils::simpleEffectOn, nullptr },
};

// Each shows once the game has that screen.
const SettingPopup::Way SettingPopup::ways[] = {
    { &SettingPopup::nicknameButton, "NicknameChangePopup", "" },
    { &SettingPopup::blockUserButton, "BlockUserPopup", "" },
    { &SettingPopup::challengePresetButton, "ContentsPresetPopup", "100" },
};

void SettingPopup::OnCreated()
{
    CommonPopup::OnCreated();
    SettingUtils& settings = State<SettingUtils>();
    bgmSlider->SetInfo(settings.bgmSound);
    sfxSlider->SetInfo(settings.sfxSound);
    for (const Option& option : options) {
        UIToggle& toggle = *(this->*option.toggle);
        Reactive<bool>& value = settings.*option.value;
        toggle.Init(0, [&value, follow = option.follow](UIToggle& turned) {
            value = turned.IsOn();
            if (follow)
                follow(value);
        });
        Alive().Keep(value.Subscribe([&toggle](bool isOn) { toggle.SetIsOn(isOn); }));
    }
    for (const Way& way : ways) {
        UIButton& opens = *(this->*way.button);
        const PopupRegistration* popup = PopupRegistration::Find(way.popup);
        opens.Object().SetActive(popup);
        opens.onClick.Add([popup, tab = way.tab] { popup->openAt(tab, "").Forget(); });
    }
    EventUtils::Listen(Alive(), EventName::RefreshNickname, { this, &SettingPopup::RefreshNickname });
    EventUtils::Listen(Alive(), EventName::RefreshStage, { this, &SettingPopup::RefreshCoupons }); // he fights on meanwhile
    cafeButton->SetActive(SupportUtils::HasCommunity());
    mailButton->SetActive(!SupportUtils::HasCommunity());
}

static bool AreCouponsOpen() { return StageUtils::GetCurrentStageHighLevel() >= GameConstantUtils::ConstantInfo().couponLimitStage; }

void SettingPopup::Show()
{
    CommonPopup::Show();
    const auto& account = UserUtils::AccountInfo();
    uidText->SetText("ID " + (account ? account->uid : ""));
    RefreshNickname();
    RefreshCoupons();
    if (const PlayerInfo* player = PlayerUtils::CurrServerInfo())
        profile->SetInfo(player->equipFrameId, player->equipIconId);
    RefreshLoginButtons();
}
void SettingPopup::RefreshCoupons() { couponButton->SetRefusing(!AreCouponsOpen()); }
void SettingPopup::RefreshNickname() { nicknameText->SetText(Label::Plain(UserUtils::GetUserNickname())); }

// --- buttons ----------------------------------------------------------------------------------------------------------

void SettingPopup::ClickSave()
{
    if (ServerSaveUtils::IsUpdateInFlight() && ServerSaveUtils::Hangs()) // else it waits for its turn behind the busy sign
        return ToastPopup::CreatePopup("save_in_progress").Forget();
    ServerSaveUtils::UpdateServerInfos(std::string(ServerSaveUtils::url_common),
        { .onEnd = [](bool isStored) { ToastPopup::CreatePopup(isStored ? "saveComplete" : "save_failed", { .isDone = isStored }).Forget(); } });
    ServerSaveUtils::ShowIndicator().Forget();
}

void SettingPopup::ClickCoupon()
{
    if (AreCouponsOpen())
        CouponPopup::CreatePopup().Forget();
    else
        ToastPopup::CreatePopup(Format(Text("canCouponUseDesc"), StageUtils::GetStageSimpleString(GameConstantUtils::ConstantInfo().couponLimitStage)))
            .Forget();
}

void SettingPopup::ClickUidCopy()
{
    const auto& account = UserUtils::AccountInfo();
    if (!account || account->uid.empty())
        return;
    Device::CopyText(account->uid);
    ToastPopup::CreatePopup("copySuccess", { .isDone = true }).Forget();
}

void SettingPopup::ClickReview()
{
    YNPopup::CreatePopup("reviewAsk", [] { ReviewUtils::RequestReview().Forget(); }).Forget();
}
void SettingPopup::ClickCafe() { SupportUtils::OpenCommunity(); }
void SettingPopup::ClickMail() { SupportUtils::WriteMail(); }
void SettingPopup::ClickServer() { ServerSelectPopup::CreatePopup().Forget(); }

// --- the account ------------------------------------------------------------------------------------------------------

void SettingPopup::RefreshLoginButtons()
{
    const bool isGuest = FirebaseHelper::GetPlatform() == PlatformType::Guest && !AccountUtils::IsRemovalPending();
    switchLogin->SetCase(isGuest ? "NeedLogin" : "LoginSuccess");
    guestMark->SetActive(isGuest);
    accountDeleteButton->SetActive(!isGuest);
}

Task<> SettingPopup::Link(Ref<SettingPopup> self, PlatformType platform)
{
    co_await AccountUtils::Link(platform);
    if (self) // also when the game's server has refused: at the sign-in service he is linked by then
        self->RefreshLoginButtons();
}
void SettingPopup::ClickGoogleLogin() { Link(this, PlatformType::Google).Forget(); }
void SettingPopup::ClickAppleLogin() { Link(this, PlatformType::Apple).Forget(); }

void SettingPopup::ClickLogout()
{
    YNPopup::CreatePopup(FirebaseHelper::GetPlatform() == PlatformType::Guest ? "guestLogoutDesc" : "logOutDesc", [] {
        AccountUtils::LogOut().Forget();
    }).Forget();
}
void SettingPopup::ClickAccountDeleteButton()
{
    YNPopup::CreatePopup("askRemoveUser", [] { AccountUtils::Delete().Forget(); }).Forget();
}
