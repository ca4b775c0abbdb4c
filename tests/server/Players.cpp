#include "server/GameServer.h"
#include "engine/Guid.h"
#include <doctest/doctest.h>
#include <filesystem>

// A server with one guest, who has signed in and loaded his state.
struct Guest {
    std::string file = std::filesystem::temp_directory_path() / ("players-" + NewGuid() + ".db");
    std::optional<GameServer> server{ std::in_place, file, GameServer::Download{ "url", "sum" } };
    Json user = server->SignIn("accounts:signUp", Json::EmptyObject());
    Json account, session;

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
        return server->Answer(path, all);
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
