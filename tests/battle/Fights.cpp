#include "battle/ContentsRuns.h"
#include "battle/FightPanel.h"
#include "conquest/WorldBossController.h"
#include "data/ConstantTables.h"
#include "dungeons/ContentsRecords.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "framework/FadePopup.h"
#include "network/KeptRead.h"
#include "player/ItemUtils.h"
#include "tests/battle/TestRoad.h"
#include "tests/network/TestServer.h"

using Type = StageManager::Type;

// The road with a player whom every dungeon lets in.
struct TestContents : TestRoad {
    TestContents()
    {
        Player().currentStageLevel = Player().currentHighLevel = 100;
        Start();
        Advance(1);
    }
    void Enter(int id, int level = 1)
    {
        const MetaContentsInfo* row = ContentsUtils::FindMetaInfo(id);
        REQUIRE(row);
        if (row->enterItemId)
            ItemUtils::AddItemWithoutEvent(row->enterItemId, 1);
        REQUIRE(Stages().StartContents(row, level));
        UntilFight(Type::Contents);
    }
    static int EnemyCount() { return static_cast<int>(EnemyGenerator::GetEnemyList().size()); }
};

TEST_CASE("Every fight ends once and leads back to the road, whatever ends it")
{
    struct {
        int id, level;
    } fights[] = { { 1, 1 }, { 2, 1 }, { 3, 1 }, { 5, 1 }, { 8, 1 }, { 10, 1 }, { 10, 10 }, { 12, 1 }, { 31, 1 }, { 21, 1 }, { 11, 1 }, { 2001, 1 },
        { 3000, 1 }, { 3000, 3 }, { 3000, 5 }, { 4001, 1 }, { 5000, 1 } };
    enum class End { Won, TimeOut, PlayerDead, Retreat };
    for (const auto& [id, level] : fights)
        for (const End end : { End::Won, End::TimeOut, End::PlayerDead, End::Retreat }) {
            CAPTURE(id);
            CAPTURE(level);
            CAPTURE(static_cast<int>(end));
            TestContents game;
            game.SetStat("atk", end == End::Won ? 1e15 : 0.001);
            game.SetStat("hp", end == End::PlayerDead ? 0.001 : 1e18);
            game.Enter(id, level);
            CHECK(FightPanel::Open());
            CHECK(TestContents::EnemyCount() > 0);
            if (end == End::Retreat)
                game.Fight().Retreat();

            // A window that tells the result leads on by itself after some seconds.
            double waited = 0;
            for (; waited < 200 && (game.Stages().CurrentStageType() != Type::Stage || game.Stages().IsChangingStage()); waited += 1.0 / 60)
                game.RunFrame();
            CHECK(waited < 200);
            CHECK(GlobalValueUtils::CurContentsId() == -1);
            CHECK(!PopupManager::Instance()->IsOnPopup<FadePopup>());
            game.SetStat("atk", 1e15);
            game.Until([&] { return game.Fight().KillCount() > 0; }); // the hero doesn't stand still
        }
}

TEST_CASE("The abyss pays for the stage that he came to, also when he falls there at once, and ends with its last one")
{
    using enum ElementType;
    TestContents game;
    const int last = ContentsAbyssUtils::GetMaxStage(Fire), abyss = ContentsUtils::FindAbyssMetaInfo(Fire)->id;
    ContentsAbyssInfoManager::Instance()->FindOrAdd(Fire).maxClearRecord =
        last + MetaInfoManager::metaGameConstantInfo->abyssStartStageOffset; // he begins below it
    game.SetStat("hp", 0.001);
    game.Enter(abyss);
    CHECK(game.Fight().LosesByRetreat()); // until the end, nothing is paid
    CHECK(ContentsAbyssUtils::GetCurrentStage(Fire) == -1);
    game.UntilFight(Type::Stage);
    CHECK(ContentsAbyssUtils::GetCurrentStage(Fire) == last - 1);

    game.SetStat("atk", 1e80);
    game.SetStat("hp", 1e80);
    PlayerUtils::ResetMaxAndHP();
    game.Enter(abyss);
    game.Until([&] { return ContentsAbyssUtils::GetCurrentStage(Fire) == last; });
    CHECK(game.Fight().RemainTime() > 30);
    CHECK_FALSE(game.Fight().LosesByRetreat());
}

TEST_CASE("Whoever leaves a race for damage is asked once it would pay, and no late blow fells him behind its result")
{
    TestContents game;
    game.SetStat("hp", 1e18);
    PlayerUtils::ResetMaxAndHP();
    game.Enter(ContentsUtils::FindMetaInfo("dungeon_Boss")->id);
    CHECK_FALSE(game.Fight().LosesByRetreat());
    game.Until([&] { return game.Fight().LosesByRetreat(); });
    game.Until([&] { return game.Stages().IsOver(); });
    State<PlayerValues>().playerController->TakeDamage(1e30, CriticalType::Normal, AttackMethod::NormalAttack, {}, {});
    CHECK(State<PlayerValues>().Hp > 0);
}

TEST_CASE("Who waits in a race for damage is announced in full sight, below its panel")
{
    for (const auto& [id, level] : { std::pair{ 11, 1 }, { 2001, 1 }, { 3000, 5 } }) {
        CAPTURE(id);
        TestContents game;
        game.Enter(id, level);
        game.Advance(1);
        CHECK_FALSE(game.robot.Read("BossAppearPopup/_nameText").area.Overlaps(game.robot.Read("_gaugeInfos").area));
    }
}

TEST_CASE("Those who fight a world boss at his side come one by one, whoever the server tells of meanwhile")
{
    TestContents game;
    const auto tell = [](const std::string& nickname) {
        State<NetworkTransport>().send = [ally = Json(Json::Object{ { "nickname", nickname } })](HttpRequest) {
            Completion<HttpAnswer> answered;
            answered.TryComplete(
                FakeServer::Reply({ { "isSuccess", true }, { "returnValue", Json::Object{ { "allies", Json::Array{ ally, ally, ally } } } } }));
            return answered;
        };
        KeptRead::ForgetNames(); // or it wouldn't be asked so soon
        WorldBossRecords::RefreshSeasonRanks(1).Forget();
    };
    const auto come = [] { return State<Scene>().FindAll<WorldBossAlly>(); };
    tell("The first of all who came");
    game.SetStat("hp", 1e18);
    game.Enter(ContentsUtils::FindMetaInfo("dungeon_worldboss_node1")->id);
    game.Until([&] { return come().size() == 1; });
    tell("Somebody who came much later");
    game.Until([&] { return come().size() == 3; });
    for (const WorldBossAlly* ally : come())
        CHECK(ally->Object().GetInChildren<Label>()->Text() == "The first of all who came");
}
