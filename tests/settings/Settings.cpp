#include "data/MetaInfoManager.h"
#include "engine/Audio.h"
#include "engine/DeveloperCommand.h"
#include "engine/ScrollView.h"
#include "framework/ConfirmPopup.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SaveUtils.h"
#include "framework/SettingUtils.h"
#include "framework/ToastPopup.h"
#include "framework/UIRoot.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "network/SocialRequests.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/TutorialDialogPopup.h"
#include "settings/CouponPopup.h"
#include "settings/LiveNoticePopup.h"
#include "settings/NoticePopup.h"
#include "settings/SettingPopup.h"
#include "settings/SleepPopup.h"
#include "social/NicknameChangePopup.h"
#include "start/AccountUtils.h"
#include "start/LoadingLayer.h"
#include "start/ServerSelectPopup.h"
#include "tests/network/TestServer.h"

namespace {
struct Settings : FakeServer {
    Settings()
    {
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
        Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
        LayerManager::Instance()->ChangeLayer(MainLayer::FILE_PATH).Forget();
        ServerSaveUtils::SetSaveable(true);
        answer = [] { return Reply({ { "isSuccess", true }, { "code", 201 } }); };
        RunFrame();
    }
    static NetworkReturnObject Answer(bool isSuccess, Json value, int errorCode = 0)
    {
        return NetworkReturnObject(Json::Object{ { "isSuccess", isSuccess }, { "returnValue", std::move(value) }, { "errorCode", errorCode } });
    }
    static int TimesHeard(Name sound) { return static_cast<int>(std::ranges::count(Audio::TakePlayed(), sound, &Audio::Played::sound)); } // since the last time
    template<class T> static bool Shows() { return PopupManager::Instance()->IsOnPopup<T>(); }
};
}

TEST_CASE_FIXTURE(Settings, "A coupon's goods reach the bag, and each refusal says why in words")
{
    const double held = ItemUtils::GetItemAmount("item_dia");
    CouponPopup::ProcessUseCoupon(Answer(true, Json::Object{ { "rewardIds", "item_dia,item_goldBox" }, { "rewardAmounts", "300,2" } }));
    CHECK(ItemUtils::GetItemAmount("item_dia") == held + 300);
    for (const int code : { 2, 77 }) {
        CAPTURE(code);
        answer = [this, code] { return Reply({ { "isSuccess", !requests.back().url.ends_with("UseCoupon.php") }, { "code", 201 }, { "errorCode", code } }); };
        Audio::TakePlayed();
        NetworkAPI::UseCoupon("LATE", &CouponPopup::ProcessUseCoupon).Forget();
        Advance(1);
        CHECK(Read("descText").find("coupon_error") == std::string::npos);
        CHECK(Shows<ConfirmPopup>());
        CHECK_FALSE(Shows<ToastPopup>()); // once is enough
        CHECK(TimesHeard("sounds/Sfx_UI_ToastPopup") == 0);
    }
}

TEST_CASE_FIXTURE(Settings, "Each live notice crosses the screen once, one after the other, and again after there was none")
{
    const auto poll = [](const char* rows) { LiveNoticeUtils::ProcessSuccessGetLiveNotice(Answer(true, Json::Parse(rows))); };
    const char* two = R"([{"id":1,"body":"First"},{"id":2,"body":"Second"}])";
    poll(two);
    Advance(1);
    CHECK(Read("liveText") == "First");
    poll(R"([{"id":1,"body":"Premier"},{"id":2,"body":"Second"}])"); // in another language: the line runs on
    CHECK(Read("liveText") == "Premier");
    Advance(20);
    CHECK(Read("liveText") == "Second");
    Advance(21);
    poll(two);
    Advance(1);
    CHECK_FALSE(Shows<LiveNoticePopup>());
    poll("[]");
    poll(two);
    Advance(1);
    CHECK(Shows<LiveNoticePopup>());

    TutorialDialogPopup::CreatePopup("Start").Forget(); // who speaks isn't run over; it comes again
    Advance(1);
    CHECK_FALSE(Shows<LiveNoticePopup>());
    PopupManager::Instance()->HidePopup<TutorialDialogPopup>();
    Advance(1);
    CHECK(Read("liveText") == "First");

    poll(R"([{"id":2,"body":"Second"}])"); // the first one is over
    Advance(1);
    CHECK(Read("liveText") == "Second");
    Advance(21);
    poll(two); // and new again
    Advance(1);
    CHECK(Read("liveText") == "First");
}

TEST_CASE_FIXTURE(Settings, "The sleep screen counts what comes in, saves once, and leaves after half a second of holding")
{
    Advance(1);
    const std::size_t before = requests.size();
    for (int frame = 0; frame < 3; frame++)
        RightMenu::At(RightMenuButton::Sleep)();
    Advance(1);
    CHECK(requests.size() == before + 1);
    CHECK(UIRoot::IsSleepModeOn());
    ItemUtils::AddItemWithEvent("item_dia", 30);
    ItemUtils::AddItemWithEvent("item_exp_atk_ad", 1);
    Deeds::Report(Deed::EnemyBeaten, {}, 5);
    Deeds::Report(Deed::StageCleared);
    Advance(0.5);
    CHECK(Read("enemyKillCountText").find('5') != std::string::npos);
    CHECK(robot.List("ItemSlot/amount").size() == 1);
    Input::Press({ 540, 1640 });
    Advance(0.4);
    CHECK(Shows<SleepPopup>());
    Advance(0.3);
    CHECK_FALSE(Shows<SleepPopup>());
    Advance(0.1);
    CHECK_FALSE(UIRoot::IsSleepModeOn());
}

TEST_CASE_FIXTURE(Settings, "Who turns alarms off has none left, and nobody is signed out whose save didn't arrive")
{
    SettingUtils::Init();
    LoadSteps::At(LoadStep::Alarms)().Forget();
    CHECK(DeveloperCommand::Run("alarms") != "");
    SettingPopup::CreatePopup().Forget();
    Advance(0.5);
    Tap("pushToggle/_gbjOn");
    CHECK_FALSE(State<SettingUtils>().pushAlarmOn);
    CHECK(DeveloperCommand::Run("alarms") == "");

    SaveUtils::Set("kept", 1);
    answer = [] { return Status(503); };
    AccountUtils::LogOut().Forget();
    Advance(60);
    CHECK(SaveUtils::Get("kept", 0) == 1);
    CHECK_FALSE(Loop::IsQuitting());
}

TEST_CASE_FIXTURE(Settings, "Whoever wants to change the server without a connection is told so, and plays on")
{
    answer = [] { return Status(503); };
    ServerSelectPopup::MoveToServer(2).Forget();
    Advance(4);
    CHECK(Shows<ToastPopup>());
    Advance(60);
    CHECK_FALSE(Shows<ConfirmPopup>());
}

TEST_CASE_FIXTURE(Settings, "A new name stands at once in the settings, where it was asked for")
{
    ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_NICKNAME_TICKET, 1);
    SettingPopup::CreatePopup().Forget();
    Advance(0.5);
    PopupManager::CreatePopup<NicknameChangePopup>().Forget();
    Advance(0.5);
    robot.Type("nicknameInputField", "Brookheron");
    const auto change = [&](int errorCode) {
        answer = [this, errorCode] {
            return Reply({ { "isSuccess", !errorCode || !requests.back().url.ends_with("UseItem.php") }, { "code", 201 }, { "errorCode", errorCode } });
        };
        PopupManager::Instance()->FindPopup<NicknameChangePopup>()->OnClickChange();
        Advance(1);
    };
    Audio::TakePlayed();
    change(302); // somebody else has it: told once
    CHECK(Read("toastText") == Text("duplicateNickname"));
    CHECK(TimesHeard("sounds/Sfx_UI_ToastPopup") == 1);
    change(0);
    CHECK(Read("SettingPopup/nicknameText") == "Brookheron");
}

TEST_CASE_FIXTURE(Settings, "The board of notices begins with the newest one, also after it was left further down")
{
    const Json notice = Json::Object{ { "title", "Fair" }, { "body", "Tonight" }, { "create_time", "2025-05-01 09:00:00" } };
    answer = [&] { return Reply({ { "isSuccess", true }, { "code", 201 }, { "returnValue", Json::Array(20, notice) } }); };
    for (int opening = 0; opening < 2; opening++) {
        NoticePopup::CreatePopup().Forget();
        Advance(1);
        REQUIRE(Shows<NoticePopup>());
        auto* list = PopupManager::Instance()->FindPopup<NoticePopup>()->Object().GetInChildren<ScrollView>();
        CHECK(list->NormalizedPosition().y == 1);
        list->SetNormalizedPosition({ 0, 0 });
        REQUIRE(list->NormalizedPosition().y < 1);
        PopupManager::Instance()->HidePopup<NoticePopup>();
    }
}
