#include "data/ShopTables.h"
#include "network/OsCrypto.h"
#include "network/PlayerTables.h"
#include "tests/server/TestPlayer.h"
#include <csignal>
#include <fstream>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

static std::string BytesOf(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    return { std::istreambuf_iterator<char>(file), {} };
}

TEST_CASE_FIXTURE(TestPlayer, "A new player finds all tables, those with a start row filled")
{
    REQUIRE(Load());
    const Json& tables = State<NetworkSession>().getTableData;
    CHECK(tables.Count() == PlayerTables().size());
    for (const PlayerTable& table : PlayerTables()) {
        CAPTURE(table.name);
        CHECK(tables[table.name]["returnValue"].Count() == (table.kind == PlayerTable::StartRow));
    }
    CHECK(tables["User_PlayerInfo"]["returnValue"][0]["equipIconId"] == Json(-1));
}

TEST_CASE_FIXTURE(TestPlayer, "Saved rows are found by their keys, keep the columns that weren't sent, and outlive the server")
{
    REQUIRE(Load());
    CHECK(Save("User_ItemInfo", R"([{"itemId":"b","itemAmount":1,"later":7},{"itemId":"a","itemAmount":2}])").code == 201);
    CHECK(Save("User_ItemInfo", R"([{"itemId":"b","itemAmount":5}])").code == 201);
    CHECK(Save("User_SkillInfo", R"([{"skillId":3,"level":1},{"skillId":"3","level":2},{"skillId":3.0,"level":4}])").code == 201);
    CHECK(Save("User_SkillConsonanceInfo", R"({"level":1})").code == 201);
    CHECK(Save("User_SkillConsonanceInfo", R"({"level":2})").code == 201);
    CHECK(Save("User_AttendanceNewbieInfo", R"([{"attendance_type":0,"day":5}])").code == 201);
    CHECK(Save("User_AjitoResearchStatInfo", R"([{"researchId":1,"level":1}])").code == 201);
    // One bad row, and nothing of the save is kept.
    CHECK_FALSE(Save("User_ItemInfo", R"([{"itemId":"a","itemAmount":9},{"itemAmount":9}])").isSuccess);
    CHECK_FALSE(Save("User_Nowhere", "[]").isSuccess);
    CHECK(Ask("GameDB/UpdateAllDatas.php", { { "isOfflineSave", 1 }, { "lastSaveTime", "2026-01-01 08:00:00" } }).isSuccess);

    Restart();
    CHECK(Rows("User_ItemInfo") == Json::Parse(R"([{"itemId":"b","itemAmount":5,"later":7},{"itemId":"a","itemAmount":2}])"));
    CHECK(Rows("User_SkillInfo") == Json::Parse(R"([{"skillId":3.0,"level":4},{"skillId":"3","level":2}])"));
    CHECK(Rows("User_SkillConsonanceInfo") == Json::Parse(R"([{"level":2}])"));
    CHECK(Rows("User_AttendanceNewbieInfo").Count() == 0);
    CHECK(Rows("User_AjitoResearchStatInfo")[0]["playerId"].String() == State<NetworkSession>().playerId);
    CHECK(Rows("User_PlayerInfo")[0]["lastSaveTime"].String() == "2026-01-01 08:00:00");
}

TEST_CASE_FIXTURE(TestPlayer, "Only the last sign-in may save, and only after it has loaded the state")
{
    const int firstToken = State<NetworkSession>().token;
    const std::string firstSession = State<ServerContext>().ShardSession;
    const char* rows = R"([{"itemId":"a","itemAmount":1}])";
    CHECK_FALSE(Save("User_ItemInfo", rows).isSuccess);
    CHECK(SignIn());
    REQUIRE(Load());
    CHECK(Ask("GameDB/UpdateAllDatas.php", { { "token", firstToken } }).errorCode == 400);
    CHECK(Ask("GameDB/UpdateAllDatas.php", { { "token", nullptr } }).errorCode == 400);
    CHECK_FALSE(Ask("GameDB/GetAllDatas.php", { { "token", nullptr }, { "shardSession", firstSession } }).isSuccess);
    CHECK_FALSE(Ask("GameDB/GetAllDatas.php").isSuccess);
    CHECK_FALSE(Ask("UserDB/SetTosConfirm.php", { { "token", nullptr }, { "device_id", "another" } }).isSuccess);
    CHECK_FALSE(Ask("UserDB/SetTosConfirm.php", { { "token", nullptr }, { "device_id", nullptr } }).isSuccess);
    CHECK_FALSE(SignIn("guessed"));
    CHECK(Save("User_ItemInfo", rows).isSuccess);
}

TEST_CASE_FIXTURE(TestPlayer, "Each trouble reaches the player in the form that his client understands")
{
    struct {
        const char *command, *path;
        bool isSuccess;
        int code, rows;
    } cases[] = {
        { "fault Maintenance all on 30", "GameDB/UpdateAllDatas.php", true, 300, 1 },
        { "fault Maintenance all on 30", "GameDB/GetAllDatas.php", false, 300, 1 },
        { "fault Maintenance all on 30", "GameDB/Server/GetServerMaintenance.php", true, 300, 1 },
        { "fault Maintenance all on 30", "Utils/GetCurrTime.php", true, 200, 0 },
        { "block last 3 cheating", "GameDB/UpdateAllDatas.php", true, 301, 1 },
        { "block last 3 cheating", "ServerDB/GetCafeLink.php", true, 200, 1 },
        { "fault WrongToken UpdateAllDatas", "GameDB/UpdateAllDatas.php", false, 400, 0 },
        { "fault Refuse GetCafeLink on 77", "ServerDB/GetCafeLink.php", false, 77, 0 },
        { "server 2 open", "GuildDB/Nothing.php", false, 500, 0 },
        { "setting closedContents [\"Contents_Perk\"]", "GameDB/Server/CanEnterContents.php", false, 500, 0 },
    };
    for (const auto& [command, path, isSuccess, code, rows] : cases) {
        CAPTURE(command);
        CAPTURE(path);
        TestPlayer player;
        REQUIRE(player.Load());
        player.server->Operate(command);
        const NetworkReturnObject reply = player.Ask(path, { { "contentsId", "Contents_Perk" } });
        CHECK(reply.isSuccess == isSuccess);
        CHECK(reply.code == code);
        CHECK(reply.returnValue.Items().size() == rows);
    }
}

TEST_CASE_FIXTURE(TestPlayer, "What a client repeats for want of an answer is done once, and two equal wishes are two")
{
    const auto say = [&] { return Ask("ServerDB/SendChat.php", { { "chat", "hello" }, { "isNotice", 0 } }).isSuccess; };
    const auto lines = [&] {
        const auto answer = server->Ask("/game/ServerDB/ReceiveChat.php", R"({"chatId":-1})");
        return Json::Parse(answer.body)["returnValue"].Count();
    };
    server->Operate("fault LostReply SendChat 1");
    CHECK(say());
    CHECK(lines() == 1);
    CHECK(say());
    CHECK(lines() == 2);

    // Whether or not its answer had arrived when the server was killed: only the same request is a repetition, an equal one isn't.
    const auto send = [&](const char* chat, const char* key) {
        server->Ask("/game/ServerDB/SendChat.php",
            NetworkHelper::EncodeServerData(NetworkAPI::Object({ NetworkAPI::PlayerId, NetworkAPI::Token, { "chat", chat }, { "isNotice", 0 } })), key);
    };
    send("bye", "first");
    Restart();
    send("bye", "first");
    CHECK(lines() == 3);
    send("bye", "second");
    CHECK(lines() == 4);

    // The client has given up the first while it still waits for its turn.
    server->Operate("fault Delay SendChat 1 0.2");
    std::thread first([&] { send("late", "third"); });
    while (server->Operate("fault") != "no faults")
        std::this_thread::yield();
    send("late", "third");
    send("late", "fourth");
    first.join();
    CHECK(lines() == 6);
}

TEST_CASE_FIXTURE(TestPlayer, "A move keeps everything, counts once when its reply was lost, and ends the session")
{
    REQUIRE(Load());
    Save("User_ItemInfo", R"([{"itemId":"a","itemAmount":1}])");
    Save("User_ArtifactMakeInfo", R"([{"reservedMakeCount":1}])");
    SetPurse("item_ticket_artifact", 1);
    REQUIRE(Ask("GameDB/Artifact/MakeArtifact.php", { { "makeLevel", 1 } }).isSuccess);
    const Json::Object move{ { "targetServerId", 2 }, { "idempotencyKey", "one" } };
    CHECK_FALSE(Ask("UserDB/RequestServerMove.php", { { "targetServerId", 9 }, { "idempotencyKey", "two" } }).isSuccess);
    server->Operate("fault LostReply RequestServerMove 1");
    CHECK(Ask("UserDB/RequestServerMove.php", move).isSuccess);
    CHECK_FALSE(Save("User_ItemInfo", R"([{"itemId":"a","itemAmount":0}])").isSuccess);
    CHECK(SignIn());
    CHECK(State<ServerContext>().CurrentServerId == 2);
    CHECK(Ask("UserDB/RequestServerMove.php", move).isSuccess);
    CHECK(Rows("User_ItemInfo")[0] == Json::Parse(R"({"itemId":"a","itemAmount":1})"));
    const auto all = Ask("GameDB/GetAllDatas.php", { { "shardSession", State<ServerContext>().ShardSession } });
    CHECK(all.returnValue["artifactInfos"].Count() == 1);

    // On another device he has gone back since.
    REQUIRE(Ask("UserDB/RequestServerMove.php", { { "targetServerId", 1 }, { "idempotencyKey", "back" } }).isSuccess);
    REQUIRE(SignIn());
    CHECK(Ask("UserDB/RequestServerMove.php", move).isSuccess);
    REQUIRE(SignIn());
    CHECK(State<ServerContext>().CurrentServerId == 2);
}

TEST_CASE_FIXTURE(TestPlayer, "The sign-in service refuses as the real one does")
{
    const auto proof = [](const char* provider, const char* person) {
        return Json(Json::Object{
            { "postBody", std::string("providerId=") + provider + "&id_token=" + Ostrelle::OsCrypto::EncryptData(person) }, { "returnIdpCredential", true } });
    };
    const Json google = proof("google.com", R"({"sub":"7","email":"a@b.test"})"), stranger = Service("signInWithIdp", google);
    CHECK(stranger["isNewUser"].Bool());
    CHECK(Service("signInWithIdp", google)["localId"] == stranger["localId"]);

    Json linking = google;
    linking.Set("idToken", user["idToken"]);
    CHECK(Service("signInWithIdp", linking)["errorMessage"].String() == "FEDERATED_USER_ID_ALREADY_LINKED");
    linking = proof("apple.com", R"({"sub":"7"})");
    linking.Set("idToken", user["idToken"]);
    CHECK(Service("signInWithIdp", linking)["localId"] == user["localId"]);
    const Json found = Service("lookup", user)["users"][0];
    CHECK(found["providerUserInfo"][0]["providerId"].String() == "apple.com");

    const auto error = [&](const char* operation, const Json& fields) { return Service(operation, fields)["error"]["message"].String(); };
    CHECK(error("signInWithIdp", proof("google.com", "{}")) == "INVALID_IDP_RESPONSE");
    CHECK(error("signInWithIdp", proof("elsewhere.test", "{}")) == "OPERATION_NOT_ALLOWED");
    CHECK(error("lookup", Json::Object{ { "idToken", "guessed" } }) == "INVALID_ID_TOKEN");
    utc += 6 * 60'000;
    CHECK(error("delete", user) == "CREDENTIAL_TOO_OLD_LOGIN_AGAIN");
    utc += 3600'000;
    CHECK(error("lookup", user) == "INVALID_ID_TOKEN");

    const Json refresh = Json::Object{ { "grant_type", "refresh_token" }, { "refresh_token", user["refreshToken"] } };
    const auto refreshed = server->AskSignIn("/securetoken.googleapis.com/v1/token", "local", refresh);
    CHECK(SignIn(Json::Parse(refreshed.body)["id_token"].String()));
    CHECK(server->AskSignIn("/securetoken.googleapis.com/v1/token", "another", refresh).status == 400);
}

TEST_CASE_FIXTURE(TestPlayer, "A deleted player leaves nothing, and his account can't be deleted by another")
{
    REQUIRE(Load());
    Ask("ServerDB/SendChat.php", { { "chat", "hello" }, { "isNotice", 0 } });
    CHECK_FALSE(Ask("UserDB/DeleteUserAccount.php", { { "userId", "another" } }).isSuccess);
    server->Operate("fault LostReply DeleteUserAccount 1");
    CHECK(Ask("UserDB/DeleteUserAccount.php", { { "userId", user["localId"] } }).isSuccess);
    CHECK_THROWS(server->Operate("rows last"));
    CHECK(SignIn());
    CHECK(Load());
}

TEST_CASE_FIXTURE(TestPlayer, "The clock only goes forward, and a state can be kept and given back")
{
    REQUIRE(Load());
    const auto now = [&] { return Ask("Utils/GetCurrTime.php").returnValue["currTime"].String(); };
    CHECK(now() == "2026-01-01 09:00:00");
    server->Operate("clock 1.5h");
    server->Operate("clock 2026-01-05 00:00");
    CHECK_THROWS(server->Operate("clock 2026-01-04"));
    CHECK_THROWS(server->Operate("clock -5"));
    CHECK(now() == "2026-01-05 00:00:00");

    Save("User_ItemInfo", R"([{"itemId":"a","itemAmount":1}])");
    server->Operate("keep last before");
    Save("User_ItemInfo", R"([{"itemId":"a","itemAmount":0},{"itemId":"b","itemAmount":1}])");
    server->Operate("restore last before");
    CHECK(Save("User_ItemInfo", "[]").errorCode == 400);
    CHECK(SignIn());
    CHECK(Rows("User_ItemInfo") == Json::Parse(R"([{"itemId":"a","itemAmount":1}])"));
}

TEST_CASE_FIXTURE(TestPlayer, "Small promises: names are unique, coupons and days count once, neither log nor database holds a secret")
{
    REQUIRE(Load());
    const std::string other = server->Operate("status").find("Hero100001") != std::string::npos ? "hero100002" : "";
    user = SignUp();
    CHECK(SignIn());
    REQUIRE(Load());
    SetPurse("item_nickname", 1);
    CHECK(Ask("UserDB/ChangeUserNicknameUseItem.php", { { "changed_nickname", "HERO100001" } }).errorCode == 302);
    CHECK(Ask("UserDB/ChangeUserNicknameUseItem.php", { { "changed_nickname", other } }).isSuccess);
    CHECK(Ask("UserDB/ChangeUserNicknameUseItem.php", { { "changed_nickname", other } }).errorCode == 302); // it is his already

    const auto coupon = [&](const char* name) { return Ask("UserDB/Coupon/UseCoupon.php", { { "CouponName", name } }).errorCode; };
    CHECK(coupon("WELCOME") == 0);
    CHECK(coupon("WELCOME") == 2);
    CHECK(coupon("NOTHING") == 1);
    server->Operate(R"(setting coupons [{"name":"LATE","ends":"2025-12-31 23:59:59"}])");
    CHECK(coupon("LATE") == 3);

    const auto take = [&](int day) {
        return Ask("GameDB/Attendnace/SetNewbieAttendanceInfo.php", { { "attendance_type", 0 }, { "day", day }, { "isReceiveToday", 1 } }).isSuccess;
    };
    CHECK_FALSE(take(2));
    CHECK(take(1));
    CHECK(take(1));
    CHECK_FALSE(take(2));
    server->Operate("clock 1d");
    CHECK(take(2));

    std::string all;
    for (const std::string& line : log)
        all += line;
    CHECK(all.find("UpdateAllDatas") == all.npos);
    for (const char* ending : { "", "-wal" }) // a copy of the database opens no account
        all += BytesOf(file + ending);
    for (const std::string& secret :
        { user["idToken"].String(), user["refreshToken"].String(), std::to_string(State<NetworkSession>().token), State<ServerContext>().ShardSession })
        CHECK(all.find(secret) == all.npos);
}

// Another process saves the same number in two tables, again and again, and says which it has been told are stored. Each time it has
// bought something once more.
TEST_CASE_FIXTURE(TestPlayer, "A server killed in the middle of a save keeps every accepted one whole, and sends what was bought once")
{
    REQUIRE(Load());
    const auto paid = std::ranges::find_if(MetaInfoManager::metaProductInfos,
        [](const MetaProductInfo* row) { return row->priceType == PriceType::CASH && row->productInitType == ProductInitType::NONE && !row->itemIds.empty(); });
    std::int64_t number = 0;
    for (int round = 0; round < 100; round++) {
        CAPTURE(round);
        server.reset();
        int ends[2];
        REQUIRE(pipe(ends) == 0);
        const pid_t child = fork();
        if (child == 0) {
            Restart();
            for (;;) {
                number++;
                const Json item = Json::Array{ Json::Object{ { "itemId", "a" }, { "itemAmount", number } } },
                           player = Json::Array{ Json::Object{ { "dia", number } } };
                const Json bought = Json::Array{ Json::Object{ { "productType", 3 }, { "productId", (*paid)->productKey.Text() }, { "buyCount", round + 1 } } };
                const auto reply = Ask("GameDB/UpdateAllDatas.php",
                    { { "User_ItemInfo", Json::Object{ { "serverData", item } } }, { "User_PlayerInfo", Json::Object{ { "serverData", player } } },
                        { "User_ProductKeyInfo", Json::Object{ { "serverData", bought } } } });
                if (!reply.isSuccess || write(ends[1], &number, sizeof number) < 0)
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

        Restart();
        const Json dia = Rows("User_PlayerInfo")[0]["dia"];
        CHECK(dia == Rows("User_ItemInfo")[0]["itemAmount"]);
        CHECK(dia.Integer() >= accepted);
        CHECK(Ask("GameDB/Inbox/GetPrivateInbox.php").returnValue.Count() == static_cast<std::size_t>(round) + 1); // the goods, once
        number = dia.Integer();
    }
}
