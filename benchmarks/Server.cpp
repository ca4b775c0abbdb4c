#include "data/MetaInfoManager.h"
#include "engine/Context.h"
#include "engine/Fields.h"
#include "engine/Format.h"
#include "engine/Guid.h"
#include "network/NetworkHelper.h"
#include "network/PlayerTables.h"
#include "server/Ranks.h"
#include "server/Server.h"
#include <benchmark/benchmark.h>
#include <filesystem>

// A player who has 40 rows in every table, with the database on the disk.
namespace {
struct GrownPlayer {
    Context context;
    std::string file = std::filesystem::current_path() / ("players-" + NewGuid() + ".db");
    GameServer::Server server{ { .file = file, .address = "http://127.0.0.1:24710" } };
    Json::Object session;

    GrownPlayer()
    {
        MetaInfoManager::LoadContent();
        const Json user = Json::Parse(server.AskSignIn("/identitytoolkit.googleapis.com/v1/accounts:signUp", "local", Json::EmptyObject()).body);
        const Json account = Ask("UserDB/GetUserInfo.php", { { "userId", user["localId"] }, { "idToken", user["idToken"] }, { "email", "" }, { "platform", 3 }, { "country", "Korean" } })["returnValue"][0];
        session = { { "playerId", account["user_account_id"] }, { "token", account["token"] } };
        session.emplace_back("shardSession", Ask("GameDB/Server/EnterServer.php", session)["returnValue"]["shardSession"]);
        Ask("GameDB/GetAllDatas.php", session);
        for (const PlayerTable& table : PlayerTables())
            Save(table.name, 40, 1);
    }
    ~GrownPlayer()
    {
        for (const char* ending : { "", "-wal" })
            std::filesystem::remove(file + ending);
    }
    Json Ask(const std::string& path, Json::Object fields)
    {
        return NetworkHelper::DecodeServerData(server.Ask("/game/" + path, NetworkHelper::EncodeServerData(std::move(fields)), NewGuid()).body);
    }
    Json Save(std::string_view name, int count, int value)
    {
        Json::Array rows;
        for (int i = 0; i < count; i++) {
            Json row = Json::Object{ { "level", value }, { "spareCopies", 1234.5 }, { "awakeLevel", 7 }, { "isEquip", 0 }, { "updateTime", "2026-01-01 09:00:00" } };
            for (std::string_view keys = FindPlayerTable(name)->keys; !keys.empty();)
                row.Set(TakeName(keys), i);
            rows.push_back(row);
        }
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
    for (auto _ : state)
        if (player.Save("User_SkillInfo", 20, ++value)["code"].Integer() != 201)
            state.SkipWithError("the save was refused");
}
BENCHMARK(SaveOf20Rows)->Unit(benchmark::kMillisecond)->UseRealTime();

static void AllDatasOfGrownPlayer(benchmark::State& state)
{
    GrownPlayer player;
    const std::string request = NetworkHelper::EncodeServerData(player.session);
    std::size_t size = 0;
    for (auto _ : state)
        size = player.server.Ask("/game/GameDB/GetAllDatas.php", request).body.size();
    state.counters["bytes"] = static_cast<double>(size);
}
BENCHMARK(AllDatasOfGrownPlayer)->Unit(benchmark::kMillisecond)->UseRealTime();

// All that a client asks between its title and the first stage.
static void StartOfClient(benchmark::State& state)
{
    GrownPlayer player;
    const char* paths[] = { "GameDB/GetContentsBlockInfo.php", "ServerDB/CheckConnect.php", "ServerDB/GetVersion.php", "GameDB/Server/GetServerMaintenance.php", "Utils/GetCurrTime.php",
                            "UserDB/Coupon/IsCouponOn.php", "GameDB/GetAllDatas.php", "GameDB/Inbox/GetInbox.php", "GameDB/Inbox/GetPrivateInbox.php", "GameDB/Event/GetEventContent.php",
                            "GameDB/Guild/GetMyGuildInfo.php", "GameDB/Conquest/GetMyConquestRanks.php", "GameDB/Conquest/GetMyConquestWaitRanks.php", "GameDB/Conquest/GetConquestAvailableReward.php" };
    const std::string request = NetworkHelper::EncodeServerData(player.session);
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
    for (int player = 1; player <= 10000; player++)
        GameServer::Ranks::Wait(database, now, "RankWeeklyStageWaitInfo", player, player * 7919 % 10007);
    for (auto _ : state) {
        GameServer::Ranks::CountAll(database, now);
        benchmark::DoNotOptimize(GameServer::Ranks::Own(database, "RankWeeklyStageInfo", 5000));
        benchmark::DoNotOptimize(GameServer::Ranks::Best(database, "RankWeeklyStageInfo"));
    }
}
BENCHMARK(BoardOf10000Players)->Unit(benchmark::kMillisecond)->UseRealTime();
