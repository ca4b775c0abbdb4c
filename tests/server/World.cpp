#include "engine/Format.h"
#include "server/Request.h"
#include "tests/server/TestPlayer.h"
#include <sys/wait.h>

TEST_CASE_FIXTURE(TestPlayer, "Events begin and end by the server's own days, and each run is another one")
{
    const auto entry = [&](std::string_view key) {
        for (const Json& row : Ask("GameDB/Event/GetEventContent.php").returnValue.Items())
            if (row["event_key"].String() == key)
                return row;
        return Json();
    };
    const auto time = [&](std::string_view key, const char* which) { return DateTime::Parse(entry(key)[which].String()); };
    const DateTime today = DateTime::Of(2026, 1, 1), monday = DateTime::Of(2025, 12, 29); // a Thursday
    CHECK(time("EVENT_NEWBIE_STAGE", "start_time") == today);
    CHECK(time("EVENT_COLLECTION_1", "start_time") == monday);
    CHECK(time("EVENT_COLLECTION_2", "start_time") == monday.AddDays(28));
    CHECK(entry("EVENT_BOOSTING_INFO")["value_1"].Plain() == "1");
    server->Operate("clock 10d");
    CHECK(time("WORLD_BOSS_INFO", "end_time") == DateTime::Of(2026, 1, 11, 23, 59, 59));
    CHECK(time("EVENT_COLLECTION_1", "start_time") == monday);
    server->Operate("clock 20d");
    CHECK(time("EVENT_COLLECTION_1", "end_time") < DateTime::Of(2026, 1, 31)); // over
    CHECK(entry("EVENT_BOOSTING_INFO")["value_1"].Plain() == "2");
    CHECK(time("EVENT_NEWBIE_STAGE", "start_time") == today);
}

namespace {
template<int others>
struct Contest : TestPlayer {
    Contest()
    {
        server->Operate(Format("setting inventedPlayers {0}", others));
        server->Operate("others");
        REQUIRE(Load());
    }
    void Reach(double stage)
    {
        CHECK(Ask("GameDB/RankInfo/UpdateRankInfo.php",
            { { "rankWaitName", "RankWeeklyStageWaitInfo" }, { "nickname", "x" }, { "score", stage }, { "sub_score_1", 0 } })
                .isSuccess);
    }
    Json Board(const char* path = "GameDB/RankInfo/GetRankInfo.php") { return Ask(path, { { "rankName", "RankWeeklyStageInfo" } }).returnValue; }
    Json Own() { return Board("GameDB/RankInfo/GetMyRank.php"); }
    std::size_t Letters() { return Ask("GameDB/Inbox/GetPrivateInbox.php").returnValue.Count(); }
};
}

TEST_CASE_FIXTURE(Contest<30>, "A board shows the results of its last counting, pays for the places once and starts anew")
{
    CHECK(Board().Count() == 30);
    CHECK(Board()[0]["score"].Number() > Board()[1]["score"].Number());
    CHECK_FALSE(Board()[0]["nickname"].String().empty());
    CHECK_FALSE(Board()[0]["guild_name"].String().empty());
    Reach(5000);
    Reach(4000);
    CHECK(Own().Count() == 0);
    server->Operate("clock 4d"); // Monday
    CHECK(Own()[0]["rank"].Integer() == 1);
    CHECK(Own()[0]["score"].Number() == 5000);
    CHECK(Letters() == 1);
    server->Operate("run weeklyBoards");
    CHECK_THROWS(server->Operate("run weeklyBoards")); // not twice before the clock does it again
    CHECK(Board().Count() == 31);
    CHECK(Rows("User_ProfileConditionInfo")[0]["condition_id"].String() == "StageRank"); // he led
    Reach(61);
    server->Operate("clock 7d");
    CHECK(Own()[0]["score"].Number() == 61); // not last week's
    CHECK(Own()[0]["rank"].Integer() > 25);
    server->Operate("clock 7d");
    CHECK(Own().Count() == 0);
}

TEST_CASE_FIXTURE(Contest<30>, "Other players can be looked at, and only the game itself speaks in notices")
{
    const Json best = Board()[0], profile = Ask("GameDB/Server/GetUserProfile.php", { { "target_nickname", best["nickname"] } }).returnValue;
    CHECK(profile["player_stage"].Integer() >= best["score"].Integer());
    CHECK(profile["profile"][0]["profile_type"].Integer() == 0);
    for (const char* list : { "skill", "passiveSkill", "pet", "stele", "equipment", "costume" })
        CHECK_MESSAGE(profile[list].Count() > 0, list);
    CHECK(profile["guardian"]["guardianId"].Integer() >= 0);
    CHECK(Ask("GameDB/Server/GetUserProfile.php", { { "target_nickname", "nobody" } }).message == "notExistUser"); // a text's id

    const auto say = [&](const char* line, int isNotice) {
        return Ask("ServerDB/SendChat.php", { { "nickname", "x" }, { "chat", line }, { "isNotice", isNotice } }).isSuccess;
    };
    CHECK(say("Hello!", 0));
    CHECK(say("_myth_weapon_[_weapon_21_name_]", 170));
    for (const char* refused : { "I have won", "[[[[[" })
        CHECK_FALSE(say(refused, 170));
}

TEST_CASE_FIXTURE(Contest<30>, "Whoever comes to a new server finds its chat in use, and a long silence is broken")
{
    const auto lines = [&] { return Json::Parse(server->Ask("/game/ServerDB/ReceiveChat.php", R"({"chatId":-1})").body)["returnValue"].Count(); };
    const std::size_t first = lines();
    CHECK(first >= 12);
    CHECK(lines() == first);
    server->Operate("clock 30d");
    CHECK(lines() == first + 1);
}

TEST_CASE_FIXTURE(Contest<2>, "After years the chat has only its latest lines, and those that were reported")
{
    const auto lines = [&] {
        std::string all;
        const Json reply = Json::Parse(server->Ask("/game/ServerDB/ReceiveChat.php", R"({"chatId":-1})").body);
        for (const Json& line : reply["returnValue"].Items())
            all += line["chat"].String() + "|";
        return all;
    };
    for (const char* line : { "first", "insult" })
        Ask("ServerDB/SendChat.php", { { "chat", line }, { "isNotice", 0 } });
    CHECK(Ask("ServerDB/ReportUser.php", { { "nickname", "x" }, { "chatId", 2 }, { "reason", "y" } }).isSuccess);
    CHECK(lines() == "insult|first|");
    server.reset();
    GameServer::Database(file).Run("UPDATE sqlite_sequence SET seq = 1000000 WHERE name = 'chat'");
    Restart();
    const std::string said = server->Operate("say");
    CHECK(lines() == said.substr(said.find(": ") + 2) + "|insult|");
    CHECK(server->Operate("say") != said);
}

TEST_CASE_FIXTURE(Contest<2>, "A server killed in the middle of a night finishes it at its next start")
{
    for (int round = 0; round < 50; round++) {
        CAPTURE(round);
        Reach(100 + round);
        server.reset();
        utc += 7 * 86'400'000LL;
        const pid_t child = fork();
        if (child == 0) {
            Restart();
            server->RunJobs();
            _exit(0);
        }
        usleep(static_cast<useconds_t>(round * 3779 % 50000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        Restart();
        CHECK(Own()[0]["score"].Number() == 100 + round);
        CHECK(Board().Count() == 3);
        CHECK(Letters() == static_cast<std::size_t>(std::min(round + 1, 4))); // they stay for thirty days
    }
}

TEST_CASE_FIXTURE(Contest<30>, "After months in which nobody was there, a player finds what he would have found had he looked in each day")
{
    constexpr int absence = 80; // days
    constexpr std::int64_t day = 86'400'000;
    Reach(5000);
    SetPurse("item_dia", 5000);
    const Json guild = Ask("GameDB/Guild/GetGuildInfos.php").returnValue[0]["guild_uid"];
    REQUIRE(Ask("GameDB/Guild/JoinGuild.php", { { "guild_uid", guild.Plain() } }).isSuccess);
    const auto look = [&] {
        const std::pair<const char*, Json::Object> questions[] = { { "GameDB/RankInfo/GetRankInfo.php", { { "rankName", "RankWeeklyStageInfo" } } },
            { "GameDB/RankInfo/GetRankInfo.php", { { "rankName", "RankDailyDealInfo" } } }, { "GameDB/Conquest/GetConquestNodeRanks.php", { { "nodeId", 1 } } },
            { "GameDB/Conquest/GetConquestWeeklyRanks.php", {} }, { "GameDB/Conquest/GetConquestAvailableReward.php", {} },
            { "GameDB/WorldBoss/GetWorldBossTotalInfos.php", {} }, { "GameDB/WorldBoss/GetWorldBossSeasonRanks.php", { { "worldBossType", 2 } } },
            { "GameDB/Event/GetEventCollectionRank.php", { { "collection_id", 1 } } },
            { "GameDB/Event/GetEventCollectionRank.php", { { "collection_id", 2 } } }, { "GameDB/Guild/GetGuildOrderByRankInfos.php", {} },
            { "GameDB/Guild/GetGuildMemberInfos.php", { { "guild_uid", guild.Plain() } } },
            { "GameDB/Guild/GetYesterdayGuildAttendanceInfos.php", { { "guild_uid", guild.Plain() } } },
            { "GameDB/Guild/GetGuildVisitorInfo.php", { { "guild_uid", guild.Plain() } } },
            { "GameDB/Guild/GetGuildBuffMasterInfo.php", { { "guild_uid", guild.Plain() } } },
            { "GameDB/Guild/GuildRaid/GetGuildRaidInfo.php", { { "guild_uid", guild.Plain() } } }, { "GameDB/GuildRank/GetGuildRaidRankInfos.php", {} },
            { "GameDB/Server/GetUserProfile.php", { { "target_nickname", Board()[0]["nickname"] } } } };
        std::vector<std::string> told;
        for (const auto& [path, fields] : questions)
            told.push_back(path + Ask(path, fields).returnValue.Text());
        for (Json letter : Ask("GameDB/Inbox/GetPrivateInbox.php").returnValue.Items()) {
            letter.Remove("id");
            told.push_back(letter.Text());
        }
        return told;
    };
    server.reset();
    std::filesystem::copy_file(file, file + ".before");
    Restart();
    utc += absence * day;
    const auto atOnce = look();

    server.reset();
    for (const char* ending : { "-wal", "-shm" })
        std::filesystem::remove(file + ending);
    std::filesystem::rename(file + ".before", file);
    Restart();
    utc -= absence * day;
    for (int i = 0; i < absence; i++) {
        utc += day;
        server->RunJobs();
    }
    const auto dayByDay = look();
    REQUIRE(atOnce.size() == dayByDay.size());
    for (std::size_t i = 0; i < atOnce.size(); i++)
        CHECK(atOnce[i] == dayByDay[i]);
}

// Also those paths that features add later.
TEST_CASE_FIXTURE(TestPlayer, "Nobody can ask or do anything in another player's name")
{
    REQUIRE(Load());
    const std::string victim = State<NetworkSession>().playerId;
    const int token = State<NetworkSession>().token;
    const std::string session = State<ServerContext>().ShardSession;
    const Json rows = Rows("User_PlayerInfo");
    const Json owner = user;
    user = SignUp();
    REQUIRE(SignIn());
    REQUIRE(Load());
    for (const std::string_view name : GameServer::Paths::Names()) {
        CAPTURE(name);
        const GameServer::Path& path = *GameServer::Paths::Find(name);
        if (path.Has(GameServer::IsPlain))
            continue; // reads no player at all
        for (const char* field : { "playerId", "reporterPlayerId" }) {
            const auto reply = NetworkHelper::DecodeServerData(server
                    ->Ask("/game/" + std::string(name),
                        NetworkHelper::EncodeServerData(Json::Object{ { field, victim }, { "token", State<NetworkSession>().token } }))
                    .body);
            CHECK(reply["errorCode"].Integer() == 400);
            if (!path.Has(GameServer::ForAnybody)) {
                const auto nameless = NetworkHelper::DecodeServerData(
                    server->Ask("/game/" + std::string(name), NetworkHelper::EncodeServerData(Json::Object{ { field, victim } })).body);
                CHECK(nameless["errorCode"].Integer() == 400);
            }
        }
    }
    State<NetworkSession>().playerId = victim;
    State<NetworkSession>().token = token;
    State<ServerContext>().ShardSession = session;
    CHECK(Rows("User_PlayerInfo") == rows);
}

namespace {
struct Forts : Contest<30> {
    Forts() { server->Operate("clock 5d"); } // Tuesday, 9 o'clock
    bool Record(int node, double score)
    {
        return Ask("GameDB/Conquest/RecordConquestRank.php", { { "nodeId", node }, { "score", score }, { "nickname", "x" } }).isSuccess;
    }
    bool GiveUp(int node) { return Ask("GameDB/Conquest/CancelConquestOccupying.php", { { "nodeId", node } }).isSuccess; }
    Json Get(const char* what, int node = 1)
    {
        return Ask(Format("GameDB/Conquest/Get{0}.php", what), { { "nodeId", node }, { "limit", 100 }, { "score", 1e9 } }).returnValue;
    }
    double Untaken()
    {
        const Json told = Get("ConquestAvailableReward");
        double sum = 0;
        for (const Json& each : told["rewards"].Items())
            sum += each["availableReward"].Number();
        return sum;
    }
    bool Take(int node, double amount)
    {
        return Ask("GameDB/Conquest/TakeConquestReward.php", { { "nodeAmountList", Json::Array{ Json::Object{ { "nodeId", node }, { "amount", amount } } } } })
            .isSuccess;
    }
};
}

TEST_CASE_FIXTURE(Forts, "Who holds a fort when the ranks are counted gets its medals once a day, and three forts at most")
{
    CHECK(Record(1, 1e9));
    CHECK_FALSE(Record(1, 5));   // the better one stays
    CHECK(Record(1, 1e9));       // sent again by a player whom no answer had reached
    CHECK_FALSE(Record(6, 1e9)); // opens on Thursday
    CHECK(Record(2, 1));
    CHECK(Record(3, 1));
    CHECK_FALSE(Record(4, 1));
    CHECK(Get("MyConquestWaitRanks").Count() == 3);
    CHECK(Get("MyConquestRanks").Count() == 0);
    CHECK(Get("ConquestExpectedRank")["expectedRank"].Integer() == 1);
    CHECK(Get("ConquestNodeRanks")["myRank"].IsMissing());

    server->Operate("clock 1d");
    CHECK(Get("ConquestNodeRanks")["ranks"].Count() == 31);
    CHECK(Get("ConquestNodeRanks")["myRank"]["rank"].Integer() == 1);
    const double day = 10 + 300, others = 15 + 50 + 20 + 50; // the last of thirty; nobody's rich land changes that but by half
    CHECK(Untaken() >= day + others);
    const double first = Untaken();
    server->Operate("run conquest");
    CHECK(Untaken() == first);

    CHECK(GiveUp(3));
    CHECK_FALSE(GiveUp(3));
    CHECK(Get("MyConquestRanks").Count() == 2);
    CHECK(Record(4, 1));

    CHECK_FALSE(Take(1, first));
    CHECK_FALSE(Take(1, -5));
    CHECK(Take(1, 100));
    CHECK(Untaken() == first - 100);
}

TEST_CASE_FIXTURE(Forts, "A season ends on Monday and pays by mail, the next one starts empty, and its medals can still be taken on Wednesday")
{
    CHECK(Record(1, 1e9));
    const std::size_t letters = Letters();
    server->Operate("clock 5d");
    server->Operate("clock 15h"); // Monday has begun, the last ranks aren't counted yet
    CHECK(Record(6, 5));
    server->Operate("clock 9h");
    CHECK_FALSE(Record(2, 5));
    CHECK_FALSE(GiveUp(1));
    CHECK(Get("ConquestWeeklyRanks")["myRank"]["score"].Number() >= 6 * 310);
    CHECK(Letters() > letters);
    const double earned = Untaken();
    CHECK(earned >= 6 * 310);
    server->Operate("clock 1d");
    CHECK(Get("MyConquestWaitRanks").Count() == 0);
    CHECK(Get("MyConquestRanks").Count() == 0);
    CHECK(Get("ConquestWeeklyRanks")["ranks"].Count() == 0);
    CHECK(Get("ConquestAvailableReward")["rewards"][0]["rewardItemAmount"].Number() == 0);
    CHECK_FALSE(Take(1, 100));
    server->Operate("clock 1d");
    CHECK(Untaken() == earned);
    CHECK(Take(1, 100));
}

TEST_CASE_FIXTURE(TestPlayer, "A world boss counts each player's best fight, on its own days only, and begins anew on Monday")
{
    REQUIRE(Load());
    const auto record = [&](int type, double damage) {
        return Ask("GameDB/WorldBoss/RecordWorldBoss.php", { { "worldBossType", type }, { "recordLevel", 1 }, { "recordDamage", damage } });
    };
    const auto total = [&](std::size_t place) {
        return Ask("GameDB/WorldBoss/GetWorldBossTotalInfos.php").returnValue["totalInfos"][place]["totalLevel"].Integer();
    };
    CHECK(!record(1, 3e9).isSuccess); // a Thursday
    CHECK(record(2, 3e9).returnValue["recordLevel"].Integer() == 5);
    const Json second = record(2, 100).returnValue;
    CHECK(second["recordDamage"].Number() == 3e9);
    CHECK(second["challengeCount"].Integer() == 2);
    CHECK(total(1) == 5);
    CHECK(Ask("GameDB/WorldBoss/GetWorldBossSeasonRanks.php", { { "worldBossType", 2 } }).returnValue["myRank"]["totalLevel"].Integer() == 5);
    server->Operate("clock 5d");
    REQUIRE(Load());
    CHECK(total(1) == 0);

    server->Operate("clock 2026-01-11 23:59"); // the castle's Sunday
    REQUIRE(Load());
    CHECK(record(10, 3e9).isSuccess);
    CHECK(total(3) > 0);
    server->Operate("clock 2026-01-12 00:01"); // its fights may still end
    REQUIRE(Load());
    CHECK(total(3) == 0);
}

TEST_CASE_FIXTURE(Contest<120>, "A fort of the world bosses stands until its second evening, and whoever fought has his share")
{
    const auto fort = [&] { return Ask("GameDB/WorldBoss/GetWorldBossTotalInfos.php").returnValue["totalInfos"][0]; };
    const auto isFallen = [&] { return fort()["totalLevel"].Integer() >= fort()["challengeLevel"].Integer(); };
    server->Operate("clock 2026-01-06 16:00"); // a Tuesday
    REQUIRE(Load());
    CHECK(Ask("GameDB/WorldBoss/RecordWorldBoss.php", { { "worldBossType", 1 }, { "recordLevel", 1 }, { "recordDamage", 5000 } }).isSuccess);
    CHECK(!isFallen());
    server->Operate("clock 2026-01-06 23:30");
    REQUIRE(Load());
    CHECK(isFallen());
    CHECK(Letters() == 0);
    server->Operate("clock 2026-01-12 00:30");
    REQUIRE(Load());
    CHECK(Letters() == 1);
}
