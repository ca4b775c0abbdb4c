#include "server/GameServer.h"
#include "engine/Guid.h"
#include <doctest/doctest.h>
#include <csignal>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

// A server with one guest, who has signed in and loaded his state.
struct Guest {
    std::string file = std::filesystem::temp_directory_path() / ("players-" + NewGuid() + ".db");
    std::optional<GameServer> server{ std::in_place, file, GameServer::Download{ "url", "sum" } };
    Json user = server->SignIn("accounts:signUp", Json::EmptyObject());
    Json account, session, lastRequest;

    Guest() { SignIn(); }
    ~Guest()
    {
        server.reset();
        for (const char* ending : { "", "-wal", "-shm" })
            std::filesystem::remove(file + ending);
    }
    void SignIn()
    {
        account = Ask("UserDB/GetUserInfo.php", { { "userId", user["localId"] }, { "idToken", user["idToken"] } })["returnValue"][0];
        session = Ask("GameDB/Server/EnterServer.php", {})["returnValue"]["shardSession"];
    }
    Json Ask(const std::string& path, Json::Object fields)
    {
        Json all = std::move(fields);
        if (account) {
            all.Set("playerId", account["user_account_id"]);
            if (!all["token"])
                all.Set("token", account["token"]);
        }
        return server->Answer(path, lastRequest = all);
    }
    Json Load() { return Ask("GameDB/GetAllDatas.php", { { "shardSession", session } }); }
    Json Rows(const char* table) { return Load()["returnValue"]["tableInfos"][table]["returnValue"]; }
    Json Save(const char* table, const char* rows) { return Ask("GameDB/UpdateAllDatas.php", { { table, Json::Object{ { "serverData", Json::Parse(rows) } } } }); }
};

TEST_CASE_FIXTURE(Guest, "Saved rows are found by their keys, keep the columns that weren't sent, and outlive the server")
{
    REQUIRE(Load()["isSuccess"].Bool());
    CHECK(Save("User_ItemInfo", R"([{"itemId":"b","itemAmount":1,"later":7},{"itemId":"a","itemAmount":2}])")["code"] == Json(201));
    CHECK(Save("User_ItemInfo", R"([{"itemId":"b","itemAmount":5}])")["code"] == Json(201));
    // One bad row, and nothing of the save is kept.
    CHECK_FALSE(Save("User_ItemInfo", R"([{"itemId":"a","itemAmount":9},{"itemAmount":9}])")["isSuccess"].Bool());
    CHECK_FALSE(Save("User_Nowhere", "[]")["isSuccess"].Bool());

    server.emplace(file, GameServer::Download{});
    CHECK(Rows("User_ItemInfo") == Json::Parse(R"([{"itemId":"b","itemAmount":5,"later":7},{"itemId":"a","itemAmount":2}])"));
}

TEST_CASE_FIXTURE(Guest, "A new player wears nothing yet, and the start's question for coupons has an answer")
{
    CHECK(Rows("User_PlayerInfo")[0]["equipIconId"] == Json(-1));
    server->Command("version 1.2.0");
    CHECK(Ask("UserDB/Coupon/IsCouponOn.php", {})["returnValue"]["android_version"].String() == "1.2.0");
}

TEST_CASE_FIXTURE(Guest, "Only the last sign-in may save, and only after it has loaded the state")
{
    const Json firstToken = account["token"];
    const char* rows = R"([{"itemId":"a","itemAmount":1}])";
    CHECK_FALSE(Save("User_ItemInfo", rows)["isSuccess"].Bool());
    SignIn();
    REQUIRE(Load()["isSuccess"].Bool());
    CHECK(Ask("GameDB/UpdateAllDatas.php", { { "token", firstToken } })["errorCode"] == Json(400));
    CHECK(Save("User_ItemInfo", rows)["isSuccess"].Bool());
    CHECK_FALSE(Ask("GameDB/GetAllDatas.php", { { "shardSession", "older" } })["isSuccess"].Bool());
    CHECK_FALSE(Ask("UserDB/GetUserInfo.php", { { "userId", user["localId"] }, { "idToken", "guessed" } })["isSuccess"].Bool());
}

TEST_CASE_FIXTURE(Guest, "Maintenance, a blocked account and an unknown path are no success")
{
    REQUIRE(Load()["isSuccess"].Bool());
    server->Command("block " + account["user_account_id"].String() + " 3 cheating");
    CHECK(Save("User_ItemInfo", "[]")["code"] == Json(301));
    server->Command("maintenance on");
    CHECK(Save("User_ItemInfo", "[]")["code"] == Json(300));
    CHECK_FALSE(Load()["isSuccess"].Bool());
    CHECK_FALSE(Ask("GuildDB/Nothing.php", {})["isSuccess"].Bool());
}

TEST_CASE_FIXTURE(Guest, "A move keeps everything, counts once when its reply was lost, and ends the session")
{
    REQUIRE(Load()["isSuccess"].Bool());
    Save("User_ItemInfo", R"([{"itemId":"a","itemAmount":1}])");
    const Json::Object move{ { "targetServerId", 2 }, { "idempotencyKey", "one" } };
    CHECK(Ask("UserDB/RequestServerMove.php", move)["isSuccess"].Bool());
    CHECK(Ask("UserDB/RequestServerMove.php", move)["isSuccess"].Bool());
    CHECK_FALSE(Ask("UserDB/RequestServerMove.php", { { "targetServerId", 9 }, { "idempotencyKey", "two" } })["isSuccess"].Bool());
    CHECK_FALSE(Save("User_ItemInfo", R"([{"itemId":"a","itemAmount":0}])")["isSuccess"].Bool());
    SignIn();
    CHECK(account["current_server_id"] == Json(2));
    CHECK(Rows("User_ItemInfo") == Json::Parse(R"([{"itemId":"a","itemAmount":1}])"));
}

TEST_CASE_FIXTURE(Guest, "The same request again is carried out only when the first reply has arrived")
{
    REQUIRE(Load()["isSuccess"].Bool());
    const auto save = [&] { return Save("User_ItemInfo", R"([{"itemId":"a","itemAmount":1}])"); };
    const Json first = save();
    server->Command("clock 5");
    CHECK(save() == first);
    server->Delivered("GameDB/UpdateAllDatas.php", lastRequest);
    CHECK(save() != first);
}

// Another process saves the same number in two tables, again and again, and says which it has been told are stored.
TEST_CASE_FIXTURE(Guest, "A server killed in the middle of a save keeps every accepted one whole")
{
    REQUIRE(Load()["isSuccess"].Bool());
    std::int64_t number = 0;
    for (int round = 0; round < 20; round++) {
        CAPTURE(round);
        server.reset();
        int ends[2];
        REQUIRE(pipe(ends) == 0);
        const pid_t child = fork();
        if (child == 0) {
            close(STDERR_FILENO);
            server.emplace(file, GameServer::Download{});
            for (;;) {
                number++;
                const Json item = Json::Array{ Json::Object{ { "itemId", "a" }, { "itemAmount", number } } }, player = Json::Array{ Json::Object{ { "dia", number } } };
                const Json reply = Ask("GameDB/UpdateAllDatas.php", { { "User_ItemInfo", Json::Object{ { "serverData", item } } }, { "User_PlayerInfo", Json::Object{ { "serverData", player } } } });
                if (!reply["isSuccess"].Bool() || write(ends[1], &number, sizeof number) < 0)
                    _exit(1);
            }
        }
        close(ends[1]);
        std::int64_t accepted = 0;
        REQUIRE(read(ends[0], &accepted, sizeof accepted) == sizeof accepted);
        usleep(static_cast<useconds_t>(round * 379 % 5000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (read(ends[0], &number, sizeof number) == sizeof number)
            accepted = number;
        close(ends[0]);

        server.emplace(file, GameServer::Download{});
        const Json dia = Rows("User_PlayerInfo")[0]["dia"];
        CHECK(dia == Rows("User_ItemInfo")[0]["itemAmount"]);
        CHECK(dia.Integer() >= accepted);
        number = dia.Integer();
    }
}
