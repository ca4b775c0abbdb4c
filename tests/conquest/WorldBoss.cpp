#include "battle/PlayerStatUtils.h"
#include "conquest/ConquestRanks.h"
#include "conquest/WorldBossRecords.h"
#include "data/MetaInfoManager.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "events/EventContentUtils.h"
#include "framework/EventUtils.h"
#include "player/PlayerUtils.h"
#include "tests/network/TestServer.h"

namespace {
struct Week : TestServer {
    Week()
    {
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
    }
    static void Clock(int day, const char* time = "12:00:00") { DeveloperCommand::Run(Format("clock 2026-01-{0:D2} {1}", day, time)); }
    // What all have reached together, and the target. Without a calendar it is the server's own.
    void Reach(int season, int iron, int castle, int target = 100)
    {
        const auto total = [target](int type, int level) {
            return Json(Json::Object{ { "worldBossType", type }, { "totalLevel", level }, { "challengeLevel", target } });
        };
        answer = [season, totals = Json(Json::Array{ total(1, iron), total(10, castle) })] {
            return Reply({ { "isSuccess", true }, { "returnValue", Json::Object{ { "seasonId", season }, { "totalInfos", totals } } } });
        };
        WorldBossRecords::RefreshTotalInfos(true).Forget();
        Advance(0.2);
    }
};
}

TEST_CASE_FIXTURE(Week, "Each world boss is open on its own days, from midnight to midnight")
{
    struct {
        int day;
        const char* time;
        int open;
    } cases[] = { // the 5th is a Monday
        { 5, "00:00:00", 1 }, { 6, "23:59:59", 1 }, { 7, "00:00:00", 2 }, { 8, "12:00:00", 2 }, { 9, "12:00:00", 3 }, { 10, "23:59:59", 3 },
        { 11, "00:00:00", 10 }, { 12, "00:00:00", 1 }
    };
    for (const auto& [day, time, open] : cases) {
        CAPTURE(day);
        Clock(day, time);
        for (const WorldBossUtils::Node* node : MetaInfoManager::metaContentsWorldBossNodeInfos)
            CHECK(WorldBossUtils::IsNodeOpen(*node) == (node->nodeId == open));
        CHECK(WorldBossUtils::FindCurrentOrNextOpenNode()->nodeId == open);
    }
}

TEST_CASE_FIXTURE(Week, "A fort falls at its target and helps against the castle, which pays band after band")
{
    const auto help = [] { return State<PlayerStats>()._worldBossStatDic[StatId("atkRate_worldbossBuff")]; };
    Reach(1, 99, 0);
    CHECK(WorldBossRecords::GetSubjugationRemain(1).percent == 1);
    CHECK_FALSE(WorldBossRecords::IsSubjugated(1));
    CHECK(help() == 0);
    Reach(1, 100, 350);
    CHECK(WorldBossRecords::IsSubjugated(1));
    CHECK(help() == doctest::Approx(0.1));
    const WorldBossRecords::Remain band = WorldBossRecords::GetSubjugationRemain(WorldBossUtils::castle); // from 200 to 500
    CHECK(band.amount == 150);
    CHECK(band.total == 300);
    CHECK(band.percent == 50);
    CHECK(WorldBossRecords::GetDefeatRewardLevel() == 2);
    Reach(1, 0, 1'000'000);
    CHECK(WorldBossRecords::GetSubjugationRemain(WorldBossUtils::castle).percent == 0);
}

TEST_CASE_FIXTURE(Week, "What the player has gained counts at once, also when he had to send it again, and last week's fights count no longer")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    Reach(1, 40, 0);
    answer = [] { return Reply({ { "isSuccess", true }, { "returnValue", Json::Object{ { "recordInfos", Json::EmptyArray() } } } }); };
    WorldBossRecords::RefreshRecordInfos().Forget();
    Advance(0.2);
    answer = [] { return Reply({ { "isSuccess", false }, { "code", 500 } }); };
    const auto record = WorldBossRecords::RecordWorldBoss(1, 60, 9000);
    Advance(0.5);
    CHECK_FALSE(record.await_resume());
    answer = [] {
        return Reply({ { "isSuccess", true },
            { "returnValue", Json::Object{ { "worldBossType", 1 }, { "recordDamage", 9000 }, { "recordLevel", 60 }, { "challengeCount", 1 } } } });
    };
    Tap("yesText");
    Advance(0.2);
    CHECK(WorldBossRecords::GetSeasonTotalLevel(1) == 100);
    CHECK(WorldBossRecords::IsSubjugated(1));
    Reach(2, 5, 0);
    CHECK(WorldBossRecords::GetSeasonTotalLevel(1) == 5);
}

TEST_CASE_FIXTURE(Week, "Who is ranked is known once the server has told, to all who wait for it")
{
    answer = [] { return Reply({ { "isSuccess", true }, { "returnValue", Json::Object{ { "ranks", Json::EmptyArray() } } } }); };
    const auto first = WorldBossRecords::RefreshSeasonRanks(1), second = WorldBossRecords::RefreshSeasonRanks(1); // the window was closed and opened again
    CHECK_FALSE(second.IsDone());
    CHECK_FALSE(WorldBossRecords::GetSeasonRankList(1));
    Advance(0.2);
    CHECK(second.IsDone());
    CHECK(WorldBossRecords::GetSeasonRankList(1));
    CHECK(requests.size() == 1);
}

TEST_CASE_FIXTURE(
    Week, "A fort that is held takes only a better score, and none once the season's last ranks are counted; in the evening only who isn't paid may leave it")
{
    Clock(8);
    answer = [] {
        return Reply({ { "isSuccess", true },
            { "returnValue", Json::Array{ Json::Object{ { "nodeId", 5 }, { "rank", 3 }, { "score", 100 } },
                                 Json::Object{ { "nodeId", 4 }, { "rank", 101 }, { "score", 1 } } } } });
    };
    ConquestUtils::RefreshMyConquestRanks().Forget();
    Advance(0.2);
    CHECK_FALSE(ConquestUtils::IsNewRecord(5, 100));
    CHECK(ConquestUtils::IsNewRecord(5, 101));
    CHECK(ConquestUtils::IsNewRecord(6, 1)); // nobody's yet
    EventContentUtils::SetEventContent(Json::Array{ Json::Object{ { "event_key", EventContentUtils::ConquestLockBackTimeKey }, { "value_1", 20 } } });
    Clock(8, "20:00:00");
    CHECK(ConquestUtils::FindRetreatRefusal(5));
    CHECK_FALSE(ConquestUtils::FindRetreatRefusal(4)); // a hundred get its medals
    Clock(12, "00:04:59");                             // Sunday's last fights
    CHECK(ConquestUtils::IsNewRecord(5, 101));
    Clock(12, "00:05:00");
    CHECK_FALSE(ConquestUtils::IsNewRecord(5, 101));
}

TEST_CASE_FIXTURE(Week, "The own forts are asked for again when only one of both answers came, or none to giving one up")
{
    Clock(8);
    std::string lost = "GetMyConquestRanks.php";
    int rank = 3;
    answer = [&] {
        const Json fort = Json::Object{ { "nodeId", 5 }, { "rank", rank }, { "score", 100 } };
        return requests.back().url.ends_with(lost)
                 ? Status(503)
                 : Reply({ { "isSuccess", true }, { "returnValue", rank ? Json::Array{ fort } : Json::Array{} } });
    };
    const auto look = [this] {
        ConquestUtils::RefreshMyConquestRanks().Forget();
        Advance(2);
    };
    look();
    CHECK(ConquestUtils::IsOccupying(5));
    CHECK_FALSE(ConquestUtils::GetMyRankInfo(5));
    lost = "CancelConquestOccupying.php";
    look();
    CHECK(ConquestUtils::GetMyRankInfo(5));
    rank = 0; // the server took it, and its answer got lost
    ConquestUtils::CancelConquestOccupying(5).Forget();
    Advance(2);
    CHECK_FALSE(ConquestUtils::IsOccupying(5));
}

TEST_CASE_FIXTURE(Week, "The conquest's screens hear of it when the ranks were counted, and not each time that they are asked for")
{
    Clock(8, "00:01:00");
    answer = [] { return Reply({ { "isSuccess", true } }); };
    ConquestUtils::StartMyConquestRankTimer().Forget();
    Advance(2);
    int told = 0;
    EventUtils::AddEventListener(EventName::RefreshConquest, [&told] { told++; });
    Advance(620); // past 0:05
    CHECK(told == 1);
    Advance(620);
    CHECK(told == 1);
}
