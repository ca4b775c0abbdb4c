#include "conquest/ConquestMissionUtils.h"
#include "conquest/ConquestRanks.h"
#include "conquest/RankPopup.h"
#include "conquest/RankUtils.h"
#include "data/ConquestRules.h"
#include "engine/DeveloperCommand.h"
#include "framework/LocalUtils.h"
#include "guild/GuildUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/Deeds.h"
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
