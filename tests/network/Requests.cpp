/*
 * Sends requests through NetworkHelper to a pretended server and checks when they go out, to which
 * address, in what order and what the caller hears. The fixtures put their own function into the
 * state of NetworkTransport; it records a request and answers it 0.05 s later, so time has to be
 * advanced before a result can be read. TestServer also replaces the indicator and the
 * lost-connection message by counters, while FakeServer leaves the real ones in place. The last
 * two cases do without such a server: one checks ServerContext alone, the other wraps the
 * transport that an offline game has.
 */
#include "engine/StartOptions.h"
#include "framework/ConfirmPopup.h"
#include "framework/InputBlockers.h"
#include "network/ServerContext.h"
#include "network/ServerOperator.h"
#include "tests/network/TestServer.h"

TEST_CASE("A request is tried three times, with pauses that no time scale stretches, before the player hears of it")
{
    const HttpAnswer good = TestServer::Reply({ { "isSuccess", true } }), refused = TestServer::Reply({ { "errorCode", 7 } });
    const HttpAnswer error = TestServer::Status(500), timeOut{ .end = HttpAnswer::End::TimedOut }, broken = TestServer::Body("no cipher");
    // An empty body ends a request as a success without calling the callback, unless isBooked is
    // set: then it is asked again after 30 s. A refusal is an answer, so the callback hears it and
    // nothing is repeated.
    struct {
        const char* name;
        std::vector<HttpAnswer> answers;
        std::vector<double> times;
        bool isSuccess;
        int replies;
        bool isLost, isBooked = false;
    } cases[] = {
        { "errors", { error, error, error }, { 0, 30, 60 }, false, 0, true },
        { "late and unreadable", { timeOut, broken, broken }, { 0, 30, 60 }, false, 0, true },
        { "mended in time", { error, error, good }, { 0, 30, 60 }, true, 1, false },
        { "refused", { refused }, { 0 }, false, 1, false },
        { "empty", { TestServer::Body("") }, { 0 }, true, 0, false },
        { "empty, with something booked", { TestServer::Body(""), good }, { 0, 30 }, true, 1, false, true },
    };
    for (const auto& [name, answers, times, isSuccess, replies, isLost, isBooked] : cases) {
        CAPTURE(name);
        TestServer server;
        // The request is recorded before its answer is fetched, so the first one finds size 1 and
        // takes answer 0. A request too many makes at() throw.
        server.answer = [&] { return answers.at(server.requests.size() - 1); };
        int heard = 0;
        const Task<bool> request =
            NetworkHelper::SendRequest("GameDB/Any.php", Json::EmptyObject(), [&](const NetworkReturnObject&) { heard++; }, { .isBooked = isBooked });
        // Pauses in game time would be stretched a hundredfold here: 30 s would last 3000, and the
        // request would not be done after the 70 s below.
        GameTime::SetScale(0.01f);
        server.Advance(70);
        REQUIRE(request.IsDone());
        CHECK(request.await_resume() == isSuccess);
        CHECK(heard == replies);
        // The loop below reads both lists with one index, so the test has to stop here if their
        // lengths differ.
        REQUIRE(server.requests.size() == times.size());
        for (std::size_t i = 0; i < times.size(); i++)
            CHECK(server.requests[i].time == doctest::Approx(times[i]).epsilon(0.01));
        CHECK(server.seen.showedIndicator);
        CHECK(server.seen.indicators == 0);
        CHECK(server.seen.messages.size() == isLost);
        // A lost connection also stops the game's time; otherwise the scale of 0.01 set above is
        // still in force.
        CHECK((GameTime::Scale() == 0) == isLost);
    }
}

TEST_CASE_FIXTURE(FakeServer, "When the server stays away, a message stands over everything, and its button ends the program")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    answer = [] { return Status(500); };
    NetworkHelper::SendRequest("GameDB/Any.php").Forget();
    // The first try has failed and the pause is just ending, so the indicator still stands and no
    // message has come.
    Advance(30);
    CHECK(IndicatorUtils::GetIndicatorCount() == 1);
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<ConfirmPopup>());
    // After 61 s in all, the tries at about 0, 30 and 60 s have failed, and the message takes the
    // place of the indicator.
    Advance(31);
    CHECK(IndicatorUtils::GetIndicatorCount() == 0);
    CHECK(PopupManager::Instance()->IsOnPopup<ConfirmPopup>());
    Tap("ConfirmPopup/Button");
    Advance(1);
    CHECK(Loop::IsQuitting());
}

TEST_CASE_FIXTURE(TestServer, "Saves arrive one after the other, whatever becomes of those before them")
{
    // The first request gets an empty body, later ones a success. The queue repeats the first
    // within the single second that passes below, not after a pause of 30 s.
    answer = [&] { return requests.size() == 1 ? Body("") : Reply({ { "isSuccess", true } }); };
    std::string heard;
    std::vector<Task<bool>> results;
    for (const char* name : { "a", "b", "c" })
        results.push_back(NetworkHelper::SendQueue("GameDB/UpdateAllDatas.php", Json::Object{ { "save", name } }, [&heard, name](const NetworkReturnObject&) {
            heard += name;
            // This is true in the call for b alone, as c makes it "abc". The exception turns the
            // result of b into false and must not keep c from being sent.
            if (heard == "ab")
                throw std::runtime_error("broken");
        }));
    CHECK_FALSE(NetworkHelper::IsQueueIdle());
    Advance(1);
    std::string sent;
    for (const Request& request : requests) {
        sent += request.data["save"].String();
        // Zero means that the request before had its answer when this one went out.
        CHECK(request.othersOpen == 0);
    }
    CHECK(sent == "aabc"); // the empty reply was no answer to the first
    CHECK(heard == "abc");
    CHECK(results[0].await_resume());
    CHECK_FALSE(results[1].await_resume());
    CHECK(results[2].await_resume());
    CHECK(NetworkHelper::IsQueueIdle());
}

TEST_CASE_FIXTURE(TestServer, "Accounts are asked at one address, the game at the player's own server, and nobody there after a move")
{
    // Server 7 has an address of its own and server 8 has none, which is why the game's requests
    // go back to the general address after the change to 8.
    const auto bootstrap = [](int current) {
        return Json::Parse(R"({"serverState":{"currentServerId":)" + std::to_string(current)
                           + R"(},"servers":[{"serverId":7,"serverUrl":"https://seven.test/g"},{"serverId":8}]})");
    };
    auto& context = State<ServerContext>();
    State<StartOptions>().server = "https://all.test/game";
    // Gives the address of the request that went out, or an empty text if none did. The list is
    // cleared first, so that an earlier request isn't taken for this one.
    const auto ask = [&](const char* path) {
        requests.clear();
        NetworkHelper::SendRequest(path).Forget();
        Advance(1);
        return requests.empty() ? "" : requests[0].url;
    };
    CHECK(ask("GameDB/A.php") == "https://all.test/game/GameDB/A.php");
    context.ApplyBootstrap(bootstrap(7));
    CHECK(ask("GameDB/A.php") == "https://seven.test/g/GameDB/A.php");
    // The prefix is compared with its case: userDB goes to the player's server, UserDB to the
    // general address.
    CHECK(ask("userDB/A.php") == "https://seven.test/g/userDB/A.php");
    CHECK(ask("UserDB/A.php") == "https://all.test/game/UserDB/A.php");
    context.ApplyBootstrap(bootstrap(8));
    CHECK(context.Servers.size() == 2);
    CHECK(ask("GameDB/A.php") == "https://all.test/game/GameDB/A.php");
    context.BeginMoveTermination();
    CHECK(ask("GameDB/A.php") == "");
    CHECK(ask("UserDB/A.php") == "https://all.test/game/UserDB/A.php");
}

TEST_CASE("The player's data is taken from the present server and session only")
{
    // A reply that names no server is taken without a look at its epoch, even 9 instead of 2. One
    // that names a server needs the present epoch, and a missing epoch is refused. Its server must
    // be the current one, unless that is 0, which leaves the server uncompared.
    struct {
        int server, epoch;
        const char* reply;
        bool isRight;
    } cases[] = {
        { 7, 2, R"({"serverId":8,"sessionEpoch":2})", false },
        { 7, 2, R"({"serverId":7,"sessionEpoch":2})", true },
        { 7, 2, R"({"serverId":7})", false },
        { 7, 2, R"({"sessionEpoch":9})", true },
        { 0, 2, R"({"serverId":8,"sessionEpoch":2})", true },
        { 0, 2, R"({"serverId":8,"sessionEpoch":3})", false },
    };
    for (const auto& [server, epoch, reply, isRight] : cases) {
        CAPTURE(reply);
        ServerContext context;
        context.HasBootstrap = true;
        context.CurrentServerId = server;
        context.SetShardSession("session", server, epoch);
        CHECK(context.VerifyGameDataContext(Json::Parse(reply)) == isRight);
    }
}

TEST_CASE("Who plays offline asks no server, though the player's own may be running, and doesn't put its clock forward")
{
    TestGame game;
    State<StartOptions>().isDriven = true;
    ServerOperator::KeepTime();
    game.Advance(60);
    int asked = 0;
    // The former send is copied into the lambda before the assignment replaces it; a lookup at the
    // time of the call would find the lambda itself and never end.
    State<NetworkTransport>().send = [&, send = State<NetworkTransport>().send](HttpRequest request) {
        asked++;
        const auto answer = send(std::move(request));
        CHECK(Http::Count() == 0);
        return answer;
    };
    NetworkHelper::SendRequestNotCrypto("ServerDB/CheckConnect.php").Forget();
    // No frame runs between the request and this check, so both calls are made within
    // SendRequestNotCrypto.
    CHECK(asked == 2); // the clock, too
}
