#include "data/GlobalValueUtils.h"
#include "data/MetaInfoManager.h"
#include "dungeons/ContentsFailPopup.h"
#include "dungeons/ContentsPopup.h"
#include "engine/DeveloperCommand.h"
#include "framework/ConfirmPopup.h"
#include "framework/GameUtils.h"
#include "framework/MainUIButton.h"
#include "framework/PopupManager.h"
#include "framework/SettingUtils.h"
#include "framework/ToastPopup.h"
#include "growth/AlchemyRewardPopup.h"
#include "growth/CharacterTrainingPopup.h"
#include "hud/MainUIButtonPopup.h"
#include "hud/MainUIGuideQuestPanel.h"
#include "hud/MainUIPopup.h"
#include "hud/MainUI_LeftMenuPopup.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "hud/MainUI_TopInfoPopup.h"
#include "hud/TouchEffectUpdate.h"
#include "player/ContentsBlockUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/QuestLogPopup.h"
#include "start/LoadingLayer.h"
#include "start/TosPopup.h"
#include "tests/Guest.h"
#include "tests/network/TestServer.h"

namespace {
struct MainScreen : FakeServer {
    MainScreen()
    {
        BeginAsGuest();
        LayerManager::Instance()->ChangeLayer(MainLayer::FILE_PATH).Forget();
        PopupManager::Instance();
        ServerSaveUtils::SetSaveable(true);
        answer = [] { return Reply({ { "isSuccess", true }, { "code", 201 } }); };
        RunFrame();
    }
};
}

TEST_CASE_FIXTURE(MainScreen, "The back key asks whether to leave, which needs a connection for the last save")
{
    bool isUp = true;
    SUBCASE("with the server up") {}
    SUBCASE("with the server down") { isUp = false; }
    if (!isUp)
        answer = [] { return Status(503); };
    robot.Press(Key::Back);
    Tap("yesText");
    Advance(3);
    CHECK(Loop::IsQuitting() == isUp);
    CHECK(PopupManager::Instance()->IsOnPopup<ToastPopup>() == !isUp);
    CHECK((requests.back().data["User_PlayerInfo"].IsObject()) == isUp);
}

TEST_CASE_FIXTURE(MainScreen, "The sleep screen comes to who hasn't touched the game for five minutes, if he wants it")
{
    struct Opened {
        int count = 0;
    };
    const auto before = RightMenu::At(RightMenuButton::Sleep);
    RightMenu::Fill(RightMenuButton::Sleep, +[] { State<Opened>().count++; });
    const auto comesAfter = [&](double seconds) {
        State<Opened>().count = 0;
        Advance(seconds);
        return State<Opened>().count > 0;
    };
    TouchEffectUpdate::CurrSleepTime() = 299;
    CHECK_FALSE(comesAfter(0.9));
    robot.TapAt({ 540, 900 });
    CHECK_FALSE(comesAfter(0.5));
    Input::Press({ 540, 900 });
    RunFrame();
    TouchEffectUpdate::CurrSleepTime() = 299;
    CHECK_FALSE(comesAfter(1.5)); // the finger lies still
    Input::Lift();
    RunFrame();
    TouchEffectUpdate::CurrSleepTime() = 299;
    Input::KeyDown(Key::Left);
    CHECK_FALSE(comesAfter(1.5));
    Input::KeyUp(Key::Left);
    RunFrame();
    TouchEffectUpdate::CurrSleepTime() = 299;
    State<SettingUtils>().autoSleepOn = false;
    CHECK_FALSE(comesAfter(1.5));
    State<SettingUtils>().autoSleepOn = true;
    CHECK(comesAfter(0.1));
    PlayerUtils::CurrServerInfo()->isPrologue = false;
    CHECK_FALSE(comesAfter(0.1));
    RightMenu::Fill(RightMenuButton::Sleep, before);
}

TEST_CASE_FIXTURE(MainScreen, "The player's name and money stay above a page, and below what opens over it")
{
    const auto depthOf = [](CommonPopup& popup) { return popup.Object().Parent()->tag.Text(); };
    MainUI_TopInfoPopup::CreatePopup().Forget();
    auto& bar = *PopupManager::Instance()->FindPopup<MainUI_TopInfoPopup>();
    CHECK(depthOf(bar) == UIUtils::DEPTH_20);

    PopupManager::CreatePopup<TosPopup>(UIUtils::DEPTH_30).Forget();
    auto& popup = *PopupManager::Instance()->FindPopup<TosPopup>();
    Assets::Load<Template>("templates/parts/MenuPage")->Model().Copy(&popup.Object());
    Advance(0.1);
    CHECK(popup.Object().Parent()->Children() == std::vector{ &popup.Object(), &bar.Object() });
    MainUI_TopInfoPopup::CreatePopup().Forget(); // a dungeon ends behind the page
    CHECK(depthOf(bar) == UIUtils::DEPTH_30);
    PopupManager::Instance()->HidePopup(&popup);
    CHECK(depthOf(bar) == UIUtils::DEPTH_20);

    State<GlobalValues>()._curContentsId = 1; // a dungeon's own screen has no bar
    PopupManager::Instance()->HidePopup(&bar);
    PopupManager::CreatePopup<TosPopup>(UIUtils::DEPTH_30).Forget();
    Advance(0.1);
    CHECK(bar.Object().IsActive());
    PopupManager::Instance()->HidePopup(&popup);
    CHECK_FALSE(bar.Object().IsActive());
}

TEST_CASE_FIXTURE(MainScreen, "The menu's drawer closes once something in it was chosen")
{
    MainUI_RightMenuPopup::CreatePopup().Forget();
    Advance(0.1);
    Tap("menuButton");
    Advance(0.5);
    REQUIRE(MainUI_RightMenuPopup::IsSubMenuOpened());
    Tap("inventoryButton");
    CHECK_FALSE(MainUI_RightMenuPopup::IsSubMenuOpened());
    CHECK(PopupManager::Instance()->IsOnPopup("InventoryPopup"));
}

TEST_CASE_FIXTURE(MainScreen, "The guild has no button while the server has switched it off, also when the menu opens again")
{
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("MainUI_RightMenu_Guild"));
    for (const bool isOn : { true, false, false }) {
        answer = [isOn] {
            return Reply({ { "isSuccess", true },
                { "returnValue", Json::Array{ "Guild", Json::Object{ { "country", "KR" }, { "contentsId", "Guild" }, { "enabled", isOn } } } } });
        };
        ContentsBlockUtils::GetContentsBlockInfos().Forget();
        Advance(0.2);
        MainUI_RightMenuPopup::CreatePopup().Forget();
        Advance(0.1);
        REQUIRE(robot.Sees("menuButton"));
        CHECK(robot.Sees("guildButton") == isOn);
        PopupManager::Instance()->HidePopup<MainUI_RightMenuPopup>();
    }
}

TEST_CASE_FIXTURE(MainScreen, "No button leads into a menu that is still locked: it says what opens it, as the menu itself does")
{
    constexpr const char* menu = "MainUIButton_Training";
    PopupManager::Instance()->LeadTo("CharacterTrainingPopup");
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup("CharacterTrainingPopup"));
    CHECK(Read("ToastPopup/toastText") == ContentsLockUtils::GetLockMsg(menu));
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition(menu));
    PopupManager::Instance()->LeadTo("CharacterTrainingPopup");
    CHECK(PopupManager::Instance()->IsOnPopup("CharacterTrainingPopup"));
}

TEST_CASE_FIXTURE(MainScreen, "Who has to answer a question finds his defeat behind it, for as long as it always stays")
{
    for (const bool isAsked : { false, true }) {
        if (isAsked)
            YNPopup::CreatePopup("confirm", {}).Forget();
        ContentsFailPopup::CreatePopup(nullptr, 0).Forget();
        Advance(isAsked ? 8 : 4);
        CHECK(PopupManager::Instance()->IsOnPopup<ContentsFailPopup>());
        PopupManager::Instance()->HidePopup<YNPopup>();
        Advance(isAsked ? 4 : 0);
        CHECK(PopupManager::Instance()->IsOnPopup<ContentsFailPopup>());
        Advance(3);
        CHECK_FALSE(PopupManager::Instance()->IsOnPopup<ContentsFailPopup>());
    }
}

TEST_CASE_FIXTURE(MainScreen, "Nobody hears of a defeat while he reads an offer")
{
    DeveloperCommand::Run("open ShopProductAlarmPopup");
    REQUIRE(PopupManager::Instance()->IsOnPopup("ShopProductAlarmPopup"));
    ContentsFailPopup::CreatePopup(nullptr, 0).Forget();
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<ContentsFailPopup>());
}

TEST_CASE_FIXTURE(MainScreen, "One menu is open at a time, and its button is lit until the way back is taken")
{
    for (const char* menu : { "MainUIButton_Training", "MainUIButton_QuestLog" })
        GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition(menu));
    if (!QuestLogPopup::HasPages()) // then its menu isn't there
        QuestLogPages::Fill(QuestLogTab::Book, +[] { return "templates/growth/TrainingPage"; });
    MainUIButtonPopup::CreatePopup().Forget();
    RunFrame();
    const auto* popups = PopupManager::Instance();
    const auto isLit = [&](std::string_view entry) {
        return popups->FindPopup<MainUIButtonPopup>()->Object().FindChild(entry)->GetInChildren<MainUIButton>()->IsOn();
    };
    Tap("training");
    CHECK(popups->IsOnPopup<CharacterTrainingPopup>());
    Tap("quest");
    CHECK_FALSE(popups->IsOnPopup<CharacterTrainingPopup>());
    CHECK(popups->IsOnPopup<QuestLogPopup>());
    CHECK_FALSE(isLit("training"));
    CHECK(isLit("quest"));
    Tap("_returnButton");
    CHECK_FALSE(popups->IsOnPopup<QuestLogPopup>());
    CHECK_FALSE(isLit("quest"));
    CHECK(robot.Sees("_centerDeco"));
}

TEST_CASE_FIXTURE(MainScreen, "A page takes the windows along that were opened from it, but no question")
{
    MainUIButtonPopup::CreatePopup().Forget();
    CharacterTrainingPopup::CreatePopup().Forget();
    AlchemyRewardPopup::CreatePopup().Forget();
    YNPopup::CreatePopup("Really?").Forget();
    ContentsPopup::CreatePopup().Forget(); // by itself, as after a dungeon
    const auto* popups = PopupManager::Instance();
    CHECK_FALSE(popups->IsOnPopup<CharacterTrainingPopup>());
    CHECK_FALSE(popups->IsOnPopup<AlchemyRewardPopup>());
    CHECK(popups->IsOnPopup<YNPopup>());
}

TEST_CASE_FIXTURE(MainScreen, "What is there for a time, or until it is bought, leaves the menu on the left with that")
{
    static bool isBought;
    GameUtils::SetServerTime(DateTime::Of(2025, 6, 2, 12));
    LeftMenu::Fill(
        LeftMenuButton::PremiumDailyTicket, +[]() -> LeftMenuInfo {
            const DateTime end = DateTime::Of(2025, 6, 2, 14);
            return { .isOpen = !isBought && GameUtils::GetTime() < end, .picture = "icon/present", .endTime = end, .count = 2 };
        });
    const auto buy = [this](bool isDone) {
        isBought = isDone;
        EventUtils::TriggerEventListener(EventName::BuyProduct);
        RunFrame();
    };
    MainUI_LeftMenuPopup::CreatePopup().Forget();
    buy(true);
    CHECK_FALSE(robot.Sees("buttons/nameText"));
    buy(false);
    CHECK(Read("buttons/count") == "2");
    GameUtils::SetServerTime(DateTime::Of(2025, 6, 2, 14, 0, 1));
    Advance(1.1);
    CHECK_FALSE(robot.Sees("buttons/nameText"));
    LeftMenu::Fill(LeftMenuButton::PremiumDailyTicket, nullptr);
}

TEST_CASE_FIXTURE(MainScreen, "An event's banner leaves with the event, and a tap at that very moment opens nothing")
{
    GameUtils::SetServerTime(DateTime::Of(2025, 6, 2, 12));
    EventBanners::Fill(
        EventBanner::EventSeason, +[]() -> EventBannerInfo {
            const DateTime end = DateTime::Of(2025, 6, 2, 14);
            if (GameUtils::GetTime() >= end)
                return {};
            return { .isOpen = true, .picture = "icon/present", .name = "Lanterns", .endTime = end, .open = [] { FAIL("it is over"); } };
        });
    MainUIPopup::CreatePopup().Forget();
    RunFrame();
    CHECK(Read("banner/nameText") == "Lanterns");
    GameUtils::SetServerTime(DateTime::Of(2025, 6, 2, 14, 0, 1));
    Tap("banner");
    CHECK_FALSE(robot.Sees("banner/nameText"));
    EventBanners::Fill(EventBanner::EventSeason, nullptr);
}

TEST_CASE_FIXTURE(MainScreen, "Who touches the events' banner while it turns comes to the event that he saw")
{
    struct Opened {
        std::string events;
    };
    const auto festival = EventBanners::At(EventBanner::EventCollection);
    EventBanners::Fill(
        EventBanner::EventSeason, +[]() -> EventBannerInfo { return { .isOpen = true, .name = "A", .open = [] { State<Opened>().events += "A"; } }; });
    EventBanners::Fill(
        EventBanner::EventCollection, +[]() -> EventBannerInfo { return { .isOpen = true, .name = "B", .open = [] { State<Opened>().events += "B"; } }; });
    MainUIPopup::CreatePopup().Forget();
    for (const char* shown : { "A", "B" }) {
        while (Read("banner/nameText") != shown)
            RunFrame();
        Advance(0.6);
        Tap("banner"); // he was on his way to the other one
        Advance(1);
        Tap("banner");
    }
    CHECK(State<Opened>().events == "AAB");
    EventBanners::Fill(EventBanner::EventSeason, nullptr);
    EventBanners::Fill(EventBanner::EventCollection, festival);
}

TEST_CASE_FIXTURE(MainScreen, "A line takes what comes while it stands there, but never a piece of equipment, and pushes no other away")
{
    MainUIPopup::CreatePopup().Forget();
    const auto gain = [&](const char* item, double amount, double laterSeconds) {
        EventUtils::TriggerEventListener(EventName::DropItemGain, item, amount);
        Advance(laterSeconds);
    };
    const auto lines = [&] {
        std::vector<std::string> texts;
        for (const Widget& line : robot.List("DropLine/text"))
            texts.push_back(line.text);
        return texts;
    };
    gain("item_gold", 100, 0.5);
    gain("item_gold", 200, 0.7);
    CHECK(lines() == std::vector<std::string>{ "+300" });
    gain("item_gold", 50, 0.2); // the first one leaves by now
    CHECK(lines() == std::vector<std::string>{ "+300", "+50" });
    Advance(3);
    CHECK(lines().empty());
    for (const char* item : { "item_gold", "item_exp", "item_dia", "item_enhanceStone" })
        gain(item, 5, 0.2);
    CHECK(lines().size() == 4);
    Advance(3);
    gain("weapon_1", 1, 0.1);
    gain("weapon_1", 1, 0.5);
    CHECK(lines().size() == 2);
    CHECK(lines()[0] == lines()[1]);
    Advance(3);
    Tap("dpsDisplayBtnSpriteChanger"); // the damage meter opens over them
    gain("item_gold", 5, 0.1);
    gain("weapon_1", 1, 0.5);
    CHECK(lines().size() == 1);
}

TEST_CASE_FIXTURE(MainScreen, "A reward that waits stands on the quest line before what is still to do, and a hasty second tap at it leads nowhere")
{
    static bool isDone = false;
    QuestSources::Fill(
        QuestSource::Missions, +[](bool onlyClaimable) -> std::optional<QuestData> {
            if (onlyClaimable && !isDone)
                return {};
            return QuestData{ .title = "A mission", .rewardItemId = "item_dia", .canReceive = isDone, .click = [] {
                                 isDone = false;
                                 EventUtils::TriggerEventListener(EventName::RefreshMission);
                             } };
        });
    DeveloperCommand::Run("quest 1"); // the next one leads to the training
    MainUIPopup::CreatePopup().Forget();
    RunFrame();
    CHECK(Read("questPanel/titleText") != "A mission");
    isDone = true;
    EventUtils::TriggerEventListener(EventName::RefreshMission);
    CHECK(Read("questPanel/titleText") == "A mission");
    Tap("questPanel");
    CHECK_FALSE(isDone);
    const auto isLedAway = [this] {
        Tap("questPanel");
        Advance(0.3);
        return PopupManager::Instance()->IsPageOpen();
    };
    CHECK_FALSE(isLedAway());
    Advance(0.5);
    CHECK(isLedAway());
    QuestSources::Fill(QuestSource::Missions, nullptr);
}
