/*
 * Follows a session from the login through the entry into a server and the loading of data to a
 * move, and checks what happens when the server is silent or answers wrongly. The calls of
 * NetworkAPI share their state through NetworkSession and ServerContext, so GetUserInfo and
 * EnterServer have to come before GetAllDatas, which compares the reply with the server and epoch
 * they left. Other cases watch the order of saves and moves, the warning about a lost connection
 * and what the developer commands reveal.
 */
#include "engine/DeveloperCommand.h"
#include "network/NetworkAPI.h"
#include "network/OsCrypto.h"
#include "network/ServerContext.h"
#include "network/UpdateManager.h"
#include "tests/network/TestServer.h"

using namespace NetworkAPI;

static bool ResultOf(TestServer& server, const Task<bool>& task)
{
    // Longer than the 0.05 s after which the test server answers; the result may be read only once
    // the task is done.
    server.Advance(0.2);
    REQUIRE(task.IsDone());
    return task.await_resume();
}

TEST_CASE("The player's data counts as loaded only when it came whole and from the present session")
{
    // The replies fail for different reasons: epoch 2 belongs to the login, before the entry
    // raised it to 3, then the tables are missing, then success is denied, and the last body is
    // empty.
    struct {
        const char* reply;
        bool isLoaded;
    } cases[] = {
        { R"({"isSuccess":true,"serverId":7,"sessionEpoch":3,"returnValue":{"tableInfos":{"User_ItemInfo":{"returnValue":[]}}}})", true },
        { R"({"isSuccess":true,"serverId":7,"sessionEpoch":2,"returnValue":{"tableInfos":{"User_ItemInfo":{"returnValue":[]}}}})", false },
        { R"({"isSuccess":true,"serverId":7,"sessionEpoch":3,"returnValue":{"buildInfos":[]}})", false },
        { R"({"isSuccess":false,"returnValue":{"tableInfos":{}}})", false },
        { "", false },
    };
    for (const auto& [reply, isLoaded] : cases) {
        CAPTURE(reply);
        TestServer server;
        server.answer = [] { return TestServer::Reply(Json::Parse(R"({"isSuccess":true,"serverState":{"currentServerId":7,"sessionEpoch":2}})").Members()); };
        CHECK(ResultOf(server, GetUserInfo("user", "", PlatformType::Guest, "proof")));
        server.answer = [] {
            return TestServer::Reply(Json::Parse(R"({"isSuccess":true,"returnValue":{"shardSession":"s","serverId":7,"sessionEpoch":3}})").Members());
        };
        CHECK(ResultOf(server, EnterServer()));

        // A text stands where the table belongs, so the check for an object below can be met only
        // by what the reply brought.
        State<NetworkSession>().getTableData = Json::Object{ { "User_ItemInfo", "of the last player" } };
        // The empty reply is sent unencrypted, because an enciphered empty text would not be an
        // empty body.
        server.answer = [reply] { return TestServer::Body(*reply ? Ostrelle::OsCrypto::EncryptData(reply) : ""); };
        CHECK(ResultOf(server, GetAllDatas()) == isLoaded);
        CHECK(State<NetworkSession>().getTableData["User_ItemInfo"].IsObject() == isLoaded);
    }
}

TEST_CASE("A server answers the question whether it is there, or it isn't")
{
    TestServer server;
    // An empty body means no here, though SendRequest takes it for a success.
    for (const auto& [answer, isConnected] : { std::pair{ TestServer::Reply({ { "isSuccess", true } }), true },
             { TestServer::Reply({ { "isSuccess", false } }), false }, { TestServer::Body(""), false } }) {
        server.answer = [answer] { return answer; };
        CHECK(ResultOf(server, IsConnectNetwork()) == isConnected);
    }
}

TEST_CASE_FIXTURE(TestServer, "Who waits for the question whether the server is there sees so, and not for long when it hangs")
{
    // Left open, so that the question hangs until the caller gives up.
    Completion<HttpAnswer> late;
    State<NetworkTransport>().send = [&](HttpRequest) { return late; };
    const Task<bool> isThere = CanReachServer();
    Advance(10);
    CHECK(seen.indicators == 1);
    // Now 16 s have passed: the limit lies between 10 and 16 s, and reaching it hides the
    // indicator and gives false.
    Advance(6);
    CHECK(seen.indicators == 0);
    CHECK_FALSE(isThere.await_resume());
    // The late answer comes when the result is already settled.
    late.TryComplete(Reply({ { "isSuccess", true } }));
}

TEST_CASE("A move waits for the saves under way, and no later one reaches the old server")
{
    for (const bool isMoved : { true, false }) {
        CAPTURE(isMoved);
        TestServer server;
        // When the move is to fail, just the second request is refused, which is the move itself;
        // the saves before and after it succeed.
        server.answer = [&] { return TestServer::Reply({ { "isSuccess", isMoved || server.requests.size() != 2 } }); };
        UpdateTableInfo("GameDB/UpdateAllDatas.php", Json::EmptyObject()).Forget();
        const Task<bool> move = ExecuteServerMove(8);
        // Stops as soon as the move is sent, so that the late save begins while its answer is
        // still open.
        while (server.requests.size() < 2)
            server.RunFrame();
        const Task<bool> lateSave = UpdateTableInfo("GameDB/UpdateAllDatas.php", Json::EmptyObject());
        server.Advance(1);
        CHECK(move.await_resume() == isMoved);
        CHECK(lateSave.await_resume() == !isMoved);
        // After a successful move the late save fails without being sent, which leaves 2 requests.
        // After a refused one it goes out as the third.
        CHECK(server.requests.size() == (isMoved ? 2 : 3));
        // The first save had its answer before the move was sent.
        CHECK(server.requests[1].othersOpen == 0);
        CHECK(server.requests[1].data["targetServerId"] == Json(8));
        CHECK(server.requests[1].data["idempotencyKey"].String().size() == 32);
    }
}

TEST_CASE_FIXTURE(TestServer, "Without internet and server the player is told; a server that can still be reached is enough")
{
    UpdateManager::Instance()->Init();
    // The order matters, since the messages add up over both rounds: 0 after the first, 1 after
    // the second.
    for (const bool isThere : { true, false }) {
        CAPTURE(isThere);
        answer = [isThere] { return isThere ? Reply({ { "isSuccess", true } }) : HttpAnswer{}; };
        requests.clear();
        DeveloperCommand::Run("network none");
        Advance(5);
        // One answer settles the matter; without any, three tries are made within these 5 s.
        CHECK(requests.size() == (isThere ? 1 : 3));
        CHECK(seen.messages.size() == !isThere);
        DeveloperCommand::Run("network local");
        Advance(5);
    }
    CHECK(requests.size() == 3); // coming back asks nobody
}

TEST_CASE_FIXTURE(TestServer, "What developers see of requests holds no secret")
{
    answer = [] { return Reply({ { "isSuccess", true }, { "returnValue", Json::Array{ Json::Object{ { "nickname", "Ryn" }, { "token", 987654 } } } } }); };
    State<NetworkSession>().token = 987654;
    DeveloperCommand::Run("request UserDB/GetUserInfo.php {\"email\":\"mail\"}");
    Advance(1);
    // What is hidden from developers must still reach the server unchanged.
    REQUIRE(requests.at(0).data["email"].String() == "mail");
    std::string shown = DeveloperCommand::Run("traffic");
    CHECK(shown.starts_with("UserDB/GetUserInfo.php: success, code 0"));
    for (const Log::Line& line : Log::Lines())
        shown += line.text;
    // The nickname proves that the reply itself was shown, so the missing token isn't due to an
    // empty report.
    CHECK(shown.find("Ryn") != std::string::npos);
    CHECK(shown.find("987654") == std::string::npos);
}
