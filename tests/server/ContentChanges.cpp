#include "data/SummonRules.h"
#include "tests/server/TestPlayer.h"

namespace {
// A server that last ran with other content, and a player who has been on it.
struct Before : TestPlayer {
    Before()
    {
        server->Operate("setting inventedPlayers 20");
        server->Operate("others");
        REQUIRE(Load());
    }
    void Update() // the program
    {
        server.reset();
        {
            GameServer::Database database(file);
            database.Run("DELETE FROM steps WHERE feature = 'content'");
            database.Run("DELETE FROM runs");
            database.Run("INSERT INTO world_boss VALUES (10, 1, 1e9, 700, 1)"); // in a castle that pays at half of today's levels
            database.Run("UPDATE others SET stage = NULL, since = NULL");
            database.Run(
                "UPDATE player_rows SET data = json_set(data, '$.currentHighLevel', 300) WHERE name = 'User_PlayerInfo' AND player IN (SELECT player FROM others)"); // they were slower
        }
        Restart();
    }
    bool Return() { return SignIn() && Load(); }
    Json Castle() { return Ask("GameDB/WorldBoss/GetWorldBossTotalInfos.php").returnValue["totalInfos"][3]; }
    Json Event(std::string_view key)
    {
        for (const Json& row : Ask("GameDB/Event/GetEventContent.php").returnValue.Items())
            if (row["event_key"].String() == key)
                return row;
        return {};
    }
};
}

TEST_CASE_FIXTURE(Before, "Whoever began before the content changed keeps what he has, once, and what runs ends as it was announced")
{
    Save("User_PlayerInfo", R"([{"currentStageLevel":650,"currentHighLevel":655,"gold":77}])");
    Save("User_ItemInfo", R"([{"itemId":11,"itemAmount":57},{"itemId":12,"itemAmount":57}])");
    Save("User_GuideQuestReceiveInfo", R"([{"questId":64}])"); // it paid the ticket for which the next quest asked
    Save("User_EventCollectionInfo", R"([{"collection_id":1,"event_level":16,"event_exp":12999,"event_reward_level":16}])");
    server->Operate("rows " + State<NetworkSession>().playerId + R"( User_SummonEquipmentInfo {"equip_type":1,"summon_exp":680})");
    const std::string best = Ask("GameDB/RankInfo/GetRankInfo.php", { { "rankName", "RankWeeklyStageInfo" } }).returnValue[0]["playerId"].String();
    Update();
    CHECK(Save("User_ItemInfo", R"([{"itemId":11,"itemAmount":58}])").errorCode == 400); // his game still ran, with the old figures
    REQUIRE(Return());

    const Json player = Rows("User_PlayerInfo")[0], festival = Rows("User_EventCollectionInfo")[0];
    CHECK(player["currentStageLevel"].Integer() < 650);
    CHECK(player["currentStageLevel"].Integer() > 600);
    CHECK(player["currentHighLevel"].Integer() == 655);
    CHECK(player["gold"].Number() == 77);
    CHECK(Rows("User_ItemInfo")[0]["itemAmount"].Number() == 6);
    CHECK(Rows("User_ItemInfo")[1]["itemAmount"].Number() == 57);
    CHECK(festival["event_exp"].Number() == 1299);
    CHECK(festival["event_level"].Integer() == 16);
    CHECK(festival["start_time"] == Event("EVENT_COLLECTION_1")["start_time"]);
    CHECK(Rows("User_CollectionPieceInfo").Count() == 4); // for levels that pay them now
    CHECK(Rows("User_GuideQuestReceiveInfo").Count() == 2);
    CHECK(SummonRules::ComputeLevel(EquipType::Armor, static_cast<int>(Rows("User_SummonEquipmentInfo")[0]["summon_exp"].Integer())) == 7);
    CHECK(Ask("GameDB/Inbox/GetPrivateInbox.php").returnValue[0]["title"].String() == "mail_road_title");
    CHECK(player["dia"].Number() == 200);
    CHECK(Event("WORLD_BOSS_INFO")["value_1"].Integer() == 2600);
    CHECK(Castle()["totalLevel"].Integer() == 1400);
    const Json carried = State<NetworkSession>().getTableData;
    Restart();
    REQUIRE(Load());
    CHECK(State<NetworkSession>().getTableData == carried);

    server->Operate("clock 1d");
    const auto stage = Json::Parse(server->Operate("rows " + best + " User_PlayerInfo"))[0]["currentHighLevel"].Integer();
    CHECK(stage > 300);
    CHECK(stage < 350);          // a day's way
    server->Operate("clock 9d"); // the last day of the second week
    CHECK(Event("PICKUP_SKILL_1")["end_time"].String() == "2026-01-11 23:59:59");
    CHECK(Event("WORLD_BOSS_INFO")["value_1"].Integer() == 5200);
    server->Operate("clock 10d");
    CHECK(Event("PICKUP_SKILL_2")["start_time"].String() == "2026-01-19 00:00:00"); // every three weeks, and never one that he has had
}

TEST_CASE_FIXTURE(
    Before, "Quests that were added lie behind whoever is past their place, repeated missions keep what counts for the next reward, and a tower goes on")
{
    std::string received;
    for (int quest = 1; quest <= 83; quest++)
        received += std::string(quest > 1 ? "," : "") + R"({"questId":)" + std::to_string(quest) + "}";
    Save("User_GuideQuestReceiveInfo", ("[" + received + "]").c_str());
    Save("User_GuideQuestProgressInfo", R"([{"questId":84,"progress":12}])");
    Save("User_MissionReceiveInfo", R"([{"missionId":1,"missionCategory":0,"receiveCount":12}])");
    Save("User_ContentsTowerInfo", R"([{"towerType":0,"floor":41,"clear_floor":40},{"towerType":3,"floor":100,"clear_floor":100}])"); // this one was at its end
    Update();
    REQUIRE(Return());
    CHECK(Rows("User_GuideQuestReceiveInfo").Count() == 85); // two new ones
    CHECK(Rows("User_GuideQuestProgressInfo")[1]["questId"].Integer() == 86);
    CHECK(Rows("User_GuideQuestProgressInfo")[1]["progress"].Number() == 12);
    CHECK(Rows("User_MissionReceiveInfo")[0]["receiveCount"].Number() == doctest::Approx(2.4)); // five times as many enemies for each
    CHECK(Rows("User_ContentsTowerInfo")[0]["floor"].Integer() == 41);
    CHECK(Rows("User_ContentsTowerInfo")[1]["floor"].Integer() == 101);
}
