/*
 * Measures the game server as a client would use it: small saves, loading everything, the requests
 * at the start, and counting a ranking. GrownPlayer owns a server over a database file of its own,
 * signs up a player and fills his tables; its Ask encodes the fields, calls the server within the
 * process and decodes the reply. The session that SignUp obtains goes along with the later
 * requests, so swapping it is enough to act as another player. SaveBesideStranger uses this to set
 * a second player on the same server from another thread.
 */
#include "server/Server.h"
#include "data/MetaInfoManager.h"
#include "engine/Context.h"
#include "engine/Fields.h"
#include "engine/Format.h"
#include "engine/Guid.h"
#include "network/NetworkHelper.h"
#include "network/PlayerTables.h"
#include "server/Ranks.h"
#include <atomic>
#include <benchmark/benchmark.h>
#include <filesystem>
#include <thread>

// A player who has 40 rows in every table, with the database on the disk.
namespace {
struct GrownPlayer {
    Context context;
    // A new name for each object, so that no benchmark meets the rows of another. Declared before
    // server, whose options read it.
    std::string file = std::filesystem::current_path() / ("players-" + NewGuid() + ".db");
    GameServer::Server server{ { .file = file, .address = "http://127.0.0.1:24710" } };
    // What identifies the player in each request: playerId, token and, once EnterServer has
    // replied, shardSession. SignUp replaces it as a whole.
    Json::Object session;

    GrownPlayer()
    {
        MetaInfoManager::LoadContent();
        SignUp();
        for (const PlayerTable& table : PlayerTables())
            Save(table.name, 40, 1);
    }
    void SignUp() // from now on as another player, who has nothing yet
    {
        // The steps feed one another: the sign-up gives a user id and token, GetUserInfo turns
        // them into the account, and EnterServer takes the account's session. The order can't be
        // changed.
        const Json user = Json::Parse(server.AskSignIn("/identitytoolkit.googleapis.com/v1/accounts:signUp", "local", Json::EmptyObject()).body);
        const Json account = Ask("UserDB/GetUserInfo.php",
            { { "userId", user["localId"] }, { "idToken", user["idToken"] }, { "email", "" }, { "platform", 3 }, { "country", "Korean" } })["returnValue"][0];
        session = { { "playerId", account["user_account_id"] }, { "token", account["token"] } };
        // EnterServer is asked with the two fields from above; its answer is appended only
        // afterwards.
        session.emplace_back("shardSession", Ask("GameDB/Server/EnterServer.php", session)["returnValue"]["shardSession"]);
        Ask("GameDB/GetAllDatas.php", session);
    }
    ~GrownPlayer()
    {
        // Removing a file that doesn't exist is no error here, so it doesn't matter whether a
        // "-wal" file was left behind.
        for (const char* ending : { "", "-wal" })
            std::filesystem::remove(file + ending);
    }
    Json Ask(const std::string& path, Json::Object fields)
    {
        return NetworkHelper::DecodeServerData(server.Ask("/game/" + path, NetworkHelper::EncodeServerData(std::move(fields)), NewGuid()).body);
    }
    // Saves rows 0 to count - 1 of one table. A second call with the same count sends the same
    // keys again, so with another value it changes those rows instead of naming new ones.
    Json Save(std::string_view name, int count, int value)
    {
        Json::Array rows;
        for (int i = 0; i < count; i++) {
            Json row =
                Json::Object{ { "level", value }, { "spareCopies", 1234.5 }, { "awakeLevel", 7 }, { "isEquip", 0 }, { "updateTime", "2026-01-01 09:00:00" } };
            // TakeName cuts one name off the front of the list until none is left, and each key
            // column gets the row's number: with two keys, row 3 has 3 in both. The name must be
            // that of a known table.
            for (std::string_view keys = FindPlayerTable(name)->keys; !keys.empty();)
                row.Set(TakeName(keys), i);
            rows.push_back(row);
        }
        // A copy, so that the session keeps nothing but its own fields.
        Json::Object body = session;
        body.emplace_back(name, Json::Object{ { "serverData", rows } });
        body.emplace_back("url_name", "AutoSave");
        return Ask("GameDB/UpdateAllDatas.php", body);
    }
};
}

static void SaveOf20Rows(benchmark::State& state)
{
    GrownPlayer player;
    int value = 1;
    // The constructor wrote 1, and counting up from there makes each save differ from the one
    // before. Any code but 201 ends the run, as the time of a refused save would say nothing.
    for (auto _ : state)
        if (player.Save("User_SkillInfo", 20, ++value)["code"].Integer() != 201)
            state.SkipWithError("the save was refused");
}
// Real time, because work done or awaited outside the calling thread doesn't show in that thread's
// CPU time.
BENCHMARK(SaveOf20Rows)->Unit(benchmark::kMillisecond)->UseRealTime();

static void AllDatasOfGrownPlayer(benchmark::State& state)
{
    GrownPlayer player;
    // Encoded once before the loop, and the reply isn't decoded, so the time is that of the server
    // alone.
    const std::string request = NetworkHelper::EncodeServerData(player.session);
    std::size_t size = 0;
    for (auto _ : state)
        size = player.server.Ask("/game/GameDB/GetAllDatas.php", request).body.size();
    state.counters["bytes"] = static_cast<double>(size);
}
BENCHMARK(AllDatasOfGrownPlayer)->Unit(benchmark::kMillisecond)->UseRealTime();

// How long a small save takes while somebody else asks for as much as he is allowed, or more, again and again.
struct Stranger {
    int kept, saved;      // rows that he has, and that he saves each time. None: he loads what he has
    std::size_t text = 1; // bytes in each
};
static void SaveBesideStranger(benchmark::State& state, Stranger does)
{
    using Clock = std::chrono::steady_clock;
    GrownPlayer player;
    // SignUp overwrites the session with the stranger's. The first player's is kept here until the
    // stranger's requests are built.
    const Json::Object own = player.session;
    player.SignUp();
    // Builds a save for whoever the session belongs to, with item ids counted from the given one.
    const auto saving = [&](int from, int count) {
        Json::Array rows;
        for (int i = from; i < from + count; i++)
            rows.push_back(Json::Object{ { "itemId", i }, { "text", std::string(does.text, 'x') } });
        Json::Object fields = player.session;
        fields.emplace_back("User_ItemInfo", Json::Object{ { "serverData", std::move(rows) } });
        return NetworkHelper::EncodeServerData(std::move(fields));
    };
    // The stranger's rows go in by portions of 1000, so 25000 take 25 requests; with 0 there are
    // none.
    for (int from = 0; from < does.kept; from += 1000)
        player.server.Ask("/game/GameDB/UpdateAllDatas.php", saving(from, 1000), NewGuid());
    const std::string path = does.saved ? "/game/GameDB/UpdateAllDatas.php" : "/game/GameDB/GetAllDatas.php";
    const std::string request = does.saved ? saving(does.kept, does.saved) : NetworkHelper::EncodeServerData(player.session);
    std::atomic<bool> isOver = false;
    // The thread uses the server, path, request and isOver, but not the session, which can
    // therefore be put back while it runs. It holds references to locals, so it must be joined
    // before they go.
    std::thread stranger([&] {
        while (!isOver)
            player.server.Ask(path, request, NewGuid());
    });
    player.session = own;
    std::vector<double> waits;
    for (auto _ : state) {
        const auto start = Clock::now();
        player.Save("User_SkillInfo", 6, static_cast<int>(waits.size()));
        waits.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
        // The pause lies outside the measured wait but inside the iteration. So the counters below
        // tell how long a save takes, not the time that the library reports.
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    isOver = true;
    stranger.join();
    std::ranges::sort(waits);
    // In 400 sorted waits these are places 200 and 396, and the last one is the worst. There must
    // be at least one.
    state.counters["half ms"] = waits[waits.size() / 2];
    state.counters["99% ms"] = waits[waits.size() * 99 / 100];
    state.counters["worst ms"] = waits.back();
}
BENCHMARK_CAPTURE(SaveBesideStranger, nobody, { 0, 1 })->Iterations(400)->UseRealTime();
BENCHMARK_CAPTURE(SaveBesideStranger, loadsManyRows, { 25000, 0 })->Iterations(400)->UseRealTime();
BENCHMARK_CAPTURE(SaveBesideStranger, loadsLongRows, { 2800, 0, 1000 })->Iterations(400)->UseRealTime();
BENCHMARK_CAPTURE(SaveBesideStranger, savesMuch, { 0, 5000, 150 })->Iterations(400)->UseRealTime();
BENCHMARK_CAPTURE(SaveBesideStranger, savesTooMuch, { 30000, 5000, 150 })->Iterations(400)->UseRealTime();

// All that a client asks between its title and the first stage.
static void StartOfClient(benchmark::State& state)
{
    GrownPlayer player;
    const char* paths[] = { "GameDB/GetContentsBlockInfo.php", "ServerDB/CheckConnect.php", "ServerDB/GetVersion.php", "GameDB/Server/GetServerMaintenance.php",
        "Utils/GetCurrTime.php", "UserDB/Coupon/IsCouponOn.php", "GameDB/GetAllDatas.php", "GameDB/Inbox/GetInbox.php", "GameDB/Inbox/GetPrivateInbox.php",
        "GameDB/Event/GetEventContent.php", "GameDB/Guild/GetMyGuildInfo.php", "GameDB/Conquest/GetMyConquestRanks.php",
        "GameDB/Conquest/GetMyConquestWaitRanks.php", "GameDB/Conquest/GetConquestAvailableReward.php" };
    const std::string request = NetworkHelper::EncodeServerData(player.session);
    // One iteration is all fourteen requests, one after the other.
    for (auto _ : state)
        for (const char* path : paths)
            benchmark::DoNotOptimize(player.server.Ask(std::string("/game/") + path, request));
}
BENCHMARK(StartOfClient)->Unit(benchmark::kMillisecond)->UseRealTime();

static void BoardOf10000Players(benchmark::State& state)
{
    const Context context;
    GameServer::Database database(":memory:");
    const DateTime now = DateTime::Of(2026, 1, 5);
    // 10007 is a prime, so the 10000 players get different scores in scattered order: player 1 has
    // 7919, player 2 has 15838 - 10007 = 5831.
    for (int player = 1; player <= 10000; player++)
        GameServer::Ranks::Wait(database, now, "RankWeeklyStageWaitInfo", player, player * 7919 % 10007);
    for (auto _ : state) {
        GameServer::Ranks::CountAll(database, now);
        benchmark::DoNotOptimize(GameServer::Ranks::Own(database, "RankWeeklyStageInfo", 5000));
        benchmark::DoNotOptimize(GameServer::Ranks::Best(database, "RankWeeklyStageInfo"));
    }
}
BENCHMARK(BoardOf10000Players)->Unit(benchmark::kMillisecond)->UseRealTime();
