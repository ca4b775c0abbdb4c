#include "conquest/ConquestMissionUtils.h"
#include "conquest/ConquestRanks.h"
#include "conquest/RankPopup.h"
#include "conquest/RankUtils.h"
#include "data/ConquestRules.h"
#include "engine/DeveloperCommand.h"
#include "events/EventContentUtils.h"
#include "framework/LocalUtils.h"
#include "guild/GuildUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/Deeds.h"
#include "quests/GuideQuestUtils.h"
#include "tests/Guest.h"
#include "tests/TestGame.h"
#include "tests/network/TestServer.h"

TEST_CASE("A conquest season lasts from Tuesday to Monday, and its ranks are counted from Wednesday to Monday")
{
    CHECK(ConquestRules::GetCurrentSeason(DateTime::Of(2025, 2, 3, 23, 59)) == 0);
    CHECK(ConquestRules::GetCurrentSeason(DateTime::Of(2025, 2, 4)) == 1);
    CHECK(ConquestRules::GetCurrentSeason(DateTime::Of(2025, 2, 11)) == 2);
    CHECK(ConquestRules::GetSeasonIndex(DateTime::Of(2025, 2, 4).AddDays(7 * 7), 7) == 1);
    CHECK(ConquestRules::GetSeasonIndex(DateTime::Of(2025, 2, 4).AddDays(7 * 6), 7) == 7);
    CHECK(ConquestRules::GetSeasonIndex(DateTime::Of(2025, 1, 1), 7) == 7);

    const DateTime monday = DateTime::Of(2025, 2, 10), counting = monday + TimeSpan{ 5 * TimeSpan::minute };
    struct {
        DateTime now;
        std::optional<DateTime> next;
    } cases[] = {
        { monday + TimeSpan{ 4 * TimeSpan::minute }, counting },
        { counting, std::nullopt },
        { monday.AddDays(1) + TimeSpan{ TimeSpan::minute }, counting.AddDays(2) },
        { monday.AddDays(6.75), counting.AddDays(7) },
    };
    for (const auto& [now, next] : cases) {
        CAPTURE(now.Text());
        CHECK(ConquestRules::GetNextRankAggregationTime(now) == next);
    }
    CHECK(ConquestRules::GetNodeOpenTime(monday.AddDays(1.625), 5) == monday.AddDays(4));
    CHECK_FALSE(ConquestRules::IsNodeOpen(monday.AddDays(5), 7));
}

TEST_CASE_FIXTURE(TestGame, "A new day brings the conquest's daily mission anew, and leaves those of the season as they are")
{
    BeginAsGuest();
    DeveloperCommand::Run("clock 2026-01-07 23:59:00");
    const ConquestMissionUtils::Rows missions = ConquestMissionUtils::FindConquestMissionInfosForCurSeason();
    const MetaContentsConquestMissionInfo &daily = *missions[0], &season = *missions[1]; // both count fights
    const auto claim = [&] {
        Deeds::Report(Deed::DungeonEntered, "dungeon_dominance", season.requireAmount);
        ConquestMissionUtils::ReceiveAll(missions);
    };
    claim();
    CHECK(ConquestMissionUtils::GetIsMissionReceived(daily.id));
    DeveloperCommand::Run("clock 2026-01-08 00:00:00");
    ConquestMissionUtils::InitDailyMission();
    CHECK(ConquestMissionUtils::GetMissionProgress(daily.id) == 0);
    CHECK_FALSE(ConquestMissionUtils::GetIsMissionReceived(daily.id));
    CHECK(ConquestMissionUtils::GetIsMissionReceived(season.id));
    claim();
    CHECK(ConquestMissionUtils::GetIsMissionReceived(daily.id));
}

TEST_CASE("New scores, the player's forts and his guild's new day are told and asked for without a cover over the fight, which would swallow a touch")
{
    TestServer server;
    BeginAsGuest();
    server.answer = [] { return TestServer::Reply({ { "isSuccess", true } }); };
    RankUtils::UpdateRankScore("RankDailyDealWaitInfo", 5);
    server.Advance(1);
    CHECK(server.requests.size() == 1);
    CHECK_FALSE(server.seen.showedIndicator);
    ConquestUtils::StartMyConquestRankTimer().Forget(); // the game's start waits for this one
    server.Advance(1);
    CHECK(server.requests.size() == 4);
    CHECK(std::exchange(server.seen.showedIndicator, false));
    server.Advance(600);
    CHECK(server.requests.size() > 4);
    State<GuildState>().myGuildInfo = GuildUtils::Sample().first;
    server.answer = [&server] {
        const bool isGuild = server.requests.back().url.ends_with("GetMyGuildInfo.php");
        return TestServer::Reply({ { "isSuccess", true },
            { "returnValue",
                isGuild ? Json(Json::Array{ Json::Object{ { "guild_uid", 1 } } }) : Json(Json::Object{ { "guild_history_info", Json::EmptyObject() } }) } });
    };
    ContentsTimerUtils::InitDailyContents();
    server.Advance(1);
    CHECK(std::ranges::count_if(server.requests, [](const TestServer::Request& request) { return request.url.find("/Guild/") != std::string::npos; }) >= 4);
    CHECK_FALSE(server.seen.showedIndicator);
}

TEST_CASE_FIXTURE(FakeServer, "A ranking's page opens before its rows have come, and says what to do when they don't")
{
    BeginAsGuest();
    answer = [] { return Status(503); };
    RankPopup::CreatePopup(RankUtils::RankWeeklyStageName).Forget();
    CHECK(PopupManager::Instance()->IsOnPopup<RankPopup>());
    Advance(6);
    CHECK(Read("untoldObject/label") == Text("connectingCheck"));
}

TEST_CASE_FIXTURE(FakeServer, "A ranking whose list came without the own place says nothing of the player's record, and asks for it at the next look")
{
    BeginAsGuest();
    bool isOwnLost = true;
    answer = [&] {
        const Json fourth = Json::Object{ { "rank", 4 }, { "score", 200 }, { "nickname", "Mo" } };
        return isOwnLost && requests.back().url.ends_with("GetMyRank.php")
                 ? Status(503)
                 : Reply({ { "isSuccess", true }, { "returnValue", Json::Array{ fourth } } });
    };
    const auto look = [this] {
        PopupManager::Instance()->HidePopup<RankPopup>();
        RankPopup::CreatePopup(RankUtils::RankDailyDealName).Forget();
        Advance(6);
    };
    look();
    CHECK(Read("row/nicknameText") == "Mo");
    CHECK(Read("myRankSlot/scoreText").empty());
    isOwnLost = false;
    look();
    CHECK(Read("myRankSlot/rankText") == "4");
}

TEST_CASE_FIXTURE(
    FakeServer, "Of the free forts that one is next which brings most until the season ends, with its mission, and in whose places he would stand")
{
    BeginAsGuest();
    DeveloperCommand::Run("clock 2026-01-08 12:00:00"); // a Thursday, when all are open
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition(ConquestUtils::lockId));
    EventContentUtils::SetEventContent(Json::Array{ Json::Object{ { "event_key", "CONQUEST_CONTENTS" }, { "event_type", 0 }, { "value_1", 1 },
        { "start_time", "2026-01-01T00:00:00" }, { "end_time", "2026-12-31T00:00:00" } } });
    constexpr struct {
        int rank, held, next;
    } cases[] = {
        { 10, 0, 6 }, // for ten players
        { 11, 0, 5 }, // for fifty
        { 51, 0, 1 }, // for everybody, on rich land and with a mission
        { 51, 1, 4 }, // 80 medals a day, where others bring 65 and 70
    };
    for (const auto& [rank, held, next] : cases) {
        CAPTURE(next);
        answer = [this, rank, held] {
            const std::string& url = requests.back().url;
            const Json holding = held ? Json::Array{ Json::Object{ { "nodeId", held }, { "score", 5 } } } : Json::Array{};
            return Reply({ { "isSuccess", true },
                { "returnValue", url.ends_with("ExpectedRank.php") ? Json(Json::Object{ { "expectedRank", rank } })
                                 : url.ends_with("WaitRanks.php")  ? holding
                                                                   : Json::EmptyArray() } });
        };
        ConquestUtils::RefreshMyConquestRanks(true).Forget();
        Advance(2);
        REQUIRE(ConquestUtils::FindFreeFort());
        CHECK(ConquestUtils::FindFreeFort()->nodeId == next);
    }
}
