#include "battle/ContentsRuns.h"
#include "dungeons/ContentsClearPopup.h"
#include "dungeons/ContentsFailPopup.h"
#include "dungeons/ContentsPopup.h"
#include "dungeons/ElementContentsPopup.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "engine/Widgets.h"
#include "equipment/EquipmentPopup.h"
#include "framework/FadePopup.h"
#include "framework/LocalUtils.h"
#include "hud/ContentsPanel.h"
#include "player/ItemUtils.h"
#include "quests/Defeats.h"
#include "tests/Guest.h"
#include "tests/battle/TestRoad.h"
#include "tests/network/TestServer.h"

using Type = StageManager::Type;

static const MetaContentsInfo* FindContents(Name dataId)
{
    for (const MetaContentsInfo* row : MetaInfoManager::metaContentsInfos)
        if (row->dataId == dataId)
            return row;
    return nullptr;
}

TEST_CASE("Contents that have no such stage don't begin, and nothing changes")
{
    TestRoad game;
    game.Start();
    game.Advance(1);
    const EnemyGenerator* road = &game.Fight();
    CHECK(!game.Stages().StartContents(nullptr, 1));
    CHECK(!game.Stages().StartContents(FindContents("dungeon_tower"), 1000000));
    CHECK(!game.Stages().IsChangingStage());
    CHECK(&game.Fight() == road);
    CHECK(GlobalValueUtils::CurContentsId() == -1);
}

TEST_CASE("A fight's gauge doesn't run down from where the one before has ended")
{
    TestGame game;
    auto& panel = game.Show<MainUI_ContentsInfoPopup>("templates/hud/MainUI_ContentsInfoPopup");
    const auto lost = [&] { return panel.Object().FindChild("_followGauge")->Get<Slider>()->Value(); };
    panel.RefreshProcessGauge(0, 40, 40);
    panel.Object().SetActive(false);
    panel.Object().SetActive(true);
    panel.RefreshProcessGauge(0, 0, 40);
    CHECK(lost() == 0);
    panel.RefreshProcessGauge(0, 30, 40);
    panel.RefreshProcessGauge(0, 10, 40);
    CHECK(lost() == 0.75f); // within a fight what is lost stays behind for a moment
}

TEST_CASE("After a lost boss the message closes once, whatever is tapped, and the road goes on")
{
    TestRoad game;
    game.Start();
    game.UntilFight(Type::Boss);
    game.SetStat("atk", 0.001);
    game.UntilFight(Type::Stage);
    auto* popup = PopupManager::Instance()->FindPopup<ContentsFailPopup>();
    REQUIRE(popup);
    REQUIRE(popup->Object().IsActive());

    SUBCASE("closed by hand")
    {
        popup->OnClickCancelButton();
        CHECK(!popup->Object().IsActive());
        game.Advance(6);
        CHECK(!game.Stages().IsChangingStage()); // its countdown is over too
    }
    SUBCASE("left alone")
    {
        game.Until([&] { return game.Stages().IsChangingStage(); });
        game.UntilFight(Type::Stage);
        CHECK(!popup->Object().IsActive());
    }
    SUBCASE("still open when he goes into a tower, where he stays")
    {
        game.Advance(4.9);
        REQUIRE(game.Stages().StartContents(FindContents("dungeon_tower"), 1));
        game.Advance(6);
        CHECK(game.Stages().CurrentStageType() == Type::Contents);
        CHECK(GlobalValueUtils::CurContentsId() == FindContents("dungeon_tower")->id);
    }
    CHECK(game.Player().currentStageLevel == 1);
    CHECK(!PopupManager::Instance()->IsOnPopup<FadePopup>());
}

TEST_CASE("After a lost boss he reads how much of him was left, and whether he fell or was too slow")
{
    const std::pair<double, const char*> cases[] = { { 1, "contentsFail_fallen" }, { 1e9, "contentsFail_timeOut" } };
    for (const auto& [life, text] : cases) {
        CAPTURE(text);
        TestRoad game;
        game.Start();
        game.UntilFight(Type::Boss);
        game.SetStat("atk", 0.001);
        game.SetStat("hp", life);
        PlayerUtils::ResetMaxAndHP();
        game.UntilFight(Type::Stage);
        const auto* window = PopupManager::Instance()->FindPopup<ContentsFailPopup>();
        REQUIRE(window);
        CHECK(window->Object().FindChild("bossText")->Get<Label>()->Text() == Format(Text(text), 100));
    }
}

TEST_CASE("After a fight the dungeons' page shows the dungeon again in which it was")
{
    TestRoad game;
    game.Start();
    const auto leave = [&](const char* dungeon) {
        ContentsRuns::ReopenScreen(FindContents(dungeon), ContentsRuns::Parting::Won).Forget();
        game.Advance(1);
        return PopupManager::Instance()->FindPopup<ContentsPopup>()->Object().GetInChildren<ScrollView>()->NormalizedPosition().y;
    };
    CHECK(leave("dungeon_7") < 0.5); // among the last
    CHECK(leave("dungeon_1") == doctest::Approx(1));
}

TEST_CASE("Who switches the next run on after the road has begun again gets it, too")
{
    TestRoad game;
    game.Start();
    game.SetStat("atk", 1e12);
    const MetaContentsInfo* dungeon = FindContents("dungeon_1");
    ItemUtils::AddItemWithoutEvent(dungeon->enterItemId, 2);
    Defeats::Remember(dungeon);
    REQUIRE(game.Stages().StartContents(dungeon, 1));
    game.Until([] { return PopupManager::Instance()->IsOnPopup<ContentsClearPopup>(); });
    CHECK(Defeats::IsStrongerSince(dungeon)); // that defeat no longer counts
    game.Advance(12);
    REQUIRE(PlayerUtils::IsOnRoad());
    game.Tap("ContentsClearPopup/autoChallenge/_autoChallengeToggle");
    game.Until([] { return !PlayerUtils::IsOnRoad(); });
    CHECK(!PopupManager::Instance()->IsOnPopup<ContentsClearPopup>());
}

TEST_CASE("Who has opened a page during a dungeon's fight is still there after it")
{
    TestRoad game;
    game.Start();
    game.SetStat("atk", 1e12);
    const MetaContentsInfo* dungeon = FindContents("dungeon_1");
    ItemUtils::AddItemWithoutEvent(dungeon->enterItemId, 1);
    REQUIRE(game.Stages().StartContents(dungeon, 1));
    game.UntilFight(Type::Contents);
    EquipmentPopup::CreatePopup().Forget();
    game.Until([] { return PopupManager::Instance()->IsOnPopup<ContentsClearPopup>(); });
    PopupManager::Instance()->FindPopup<ContentsClearPopup>()->OnClickCancelButton();
    game.UntilFight(Type::Stage);
    CHECK(PopupManager::Instance()->IsOnPopup<EquipmentPopup>());
    CHECK(!PopupManager::Instance()->IsOnPopup<ContentsPopup>());
}

TEST_CASE("A run that begins from elsewhere closes the tower's window, too")
{
    TestRoad game;
    game.Start();
    ContentsElementTowerPopup::CreatePopup().Forget();
    game.Until([] { return PopupManager::Instance()->IsOnPopup<ContentsElementTowerPopup>(); });
    REQUIRE(game.Stages().StartContents(FindContents("dungeon_element1"), 1));
    game.UntilFight(Type::Contents);
    CHECK(!PopupManager::Instance()->IsOnPopup<ContentsElementTowerPopup>());
}

TEST_CASE("A fight that is over can't be left a second time")
{
    TestRoad game;
    game.Start();
    game.UntilFight(Type::Boss);
    CHECK(game.Stages().CanRetreat());
    game.Until([&] { return game.Fight().KillCount() == 1; });
    game.RunFrame();
    CHECK(!game.Stages().CanRetreat());
    game.UntilFight(Type::Stage);
    CHECK(game.Stages().CanRetreat());
    CHECK(game.Player().currentStageLevel == 2);
}

TEST_CASE("A daily dungeon costs its own ticket, else the one for all of them, and never one that isn't held")
{
    TestRoad game;
    const MetaContentsInfo* dungeon = FindContents("dungeon_1");
    REQUIRE(dungeon);
    const Name own = dungeon->enterItemId, any = "item_dungeon_AllEnterTicket";
    struct {
        double own, any;
        Name spent;
    } cases[] = { { 1, 1, own }, { 0, 1, any }, { 0, 0, {} } };
    for (const auto& [ownHeld, anyHeld, spent] : cases) {
        CAPTURE(spent.Text());
        for (const auto& [ticket, held] : { std::pair{ own, ownHeld }, { any, anyHeld } })
            ItemUtils::AddItemWithoutEvent(ticket, held - ItemUtils::GetItemAmount(ticket));
        CHECK(ContentsRuns::Clear(*dungeon, 1).spentTicket == spent);
        CHECK(ItemUtils::GetItemAmount(own) == (spent == own ? 0 : ownHeld));
        CHECK(ItemUtils::GetItemAmount(any) == (spent == any ? 0 : anyHeld));
    }

    const MetaContentsInfo& lake = *FindContents("dungeon_Boss");
    ItemUtils::AddItemWithoutEvent(any, 1);
    CHECK(ContentsRuns::FindTicket(lake) == lake.enterItemId); // who has only that other one isn't led there

    MetaContentsInfo tower = *FindContents("dungeon_tower"); // it asks for one, and a victory leaves it
    tower.enterItemId = own;
    ItemUtils::AddItemWithoutEvent(own, 1);
    CHECK(ContentsRuns::FindTicket(tower) == own);
    CHECK(!ContentsRuns::Clear(tower, 1).spentTicket);
    CHECK(ItemUtils::GetItemAmount(own) == 1);
}

TEST_CASE_FIXTURE(FakeServer, "The damage dealt to the dragon can be sent again when the server wasn't there")
{
    BeginAsGuest();
    answer = [] { return Status(503); };
    ContentsRuns::Clear(*FindContents("dungeon_Boss"), 1);
    Advance(70);
    CHECK_FALSE(robot.Sees("ConfirmPopup"));
    answer = [] { return Reply({ { "isSuccess", true } }); };
    Tap("yesText");
    Advance(0.5);
    CHECK(requests.back().data["rankWaitName"].String() == "RankDailyDealWaitInfo");
    CHECK_FALSE(robot.Sees("YNPopup"));
}
