#include "engine/Driver.h"
#include "engine/Http.h"
#include "engine/StartOptions.h"
#include "network/ServerOperator.h"
#include "network/SignInAddress.h"
#include "network/SocialRequests.h"
#include "tests/server/TestPlayer.h"
#include <csignal>
#include <httplib.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <thread>

// The program itself, at a port of its own.
struct RunningServer {
    std::string folder = std::filesystem::temp_directory_path() / ("server-" + NewGuid()), address;
    int answers[2];
    pid_t process;

    RunningServer() { Start("0"); }
    explicit RunningServer(const RunningServer& other) : folder(other.folder) { Start(std::to_string(other.Port())); } // at the same place
    void Start(const std::string& port)
    {
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "quorvane_server";
        REQUIRE(pipe(answers) == 0);
        process = fork();
        if (process == 0) {
            dup2(answers[1], STDOUT_FILENO);
            execl(program.c_str(), program.c_str(), "--port", port.c_str(), "--data", folder.c_str(), nullptr);
            _exit(1);
        }
        close(answers[1]);
        char letter = 0;
        while (read(answers[0], &letter, 1) == 1 && letter != '\n')
            address += letter;
    }
    int Port() const { return std::stoi(address.substr(address.rfind(':') + 1)); }
    ~RunningServer()
    {
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        close(answers[0]);
        std::filesystem::remove_all(folder);
    }
};

TEST_CASE("Whatever range a client asks for, he gets the answer and nothing else; what no client would send is refused")
{
    const RunningServer server;
    httplib::Client client(server.address.substr(0, server.address.find('/', 7)));
    client.set_read_timeout(60); // the machine may have other things to do
    const char* const path = "/game/ServerDB/CheckConnect.php";
    const auto whole = client.Get(path);
    REQUIRE(whole);
    for (const char* range : { "bytes=0-99999999", "bytes=50-99999999", "bytes=0-3,5-99999999" }) {
        const auto answer = client.Get(path, { { "Range", range } });
        REQUIRE(answer);
        CHECK(answer->body.size() == whole->body.size());
    }
    const auto refused = client.Post(path, std::string(9 << 20, '&'), "application/x-www-form-urlencoded");
    CHECK((!refused || refused->status == 413));
    const auto packed = client.Post(path, { { "Content-Encoding", "gzip" } }, "1", "text/plain");
    REQUIRE(packed);
    CHECK(packed->status == 415);
    CHECK(client.Get(path)->status == 200);
}

TEST_CASE("The server of a second window takes over when the first one ends")
{
    const RunningServer first, second(first);
    CHECK(second.address == first.address);
    kill(first.process, SIGKILL);
    waitpid(first.process, nullptr, 0);
    httplib::Client client("127.0.0.1", second.Port());
    client.set_read_timeout(60);
    bool isServed = false;
    for (int tries = 0; !isServed && tries < 600; tries++) { // a minute: it reads its tables first
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        isServed = static_cast<bool>(client.Get("/game/ServerDB/CheckConnect.php"));
    }
    CHECK(isServed);
}

TEST_CASE("Only this machine's own programs command the server, never a page in a browser")
{
    const RunningServer server;
    httplib::Client operators("127.0.0.1", server.Port() + 1);
    operators.set_read_timeout(60); // it makes its world first
    const auto statusWith = [&](const httplib::Headers& headers) {
        const auto answer = operators.Post("/", headers, R"({"command":"status"})", "text/plain");
        return answer ? answer->status : 0;
    };
    CHECK(statusWith({}) == 200);
    CHECK(statusWith({ { "Origin", "https://pages.example" } }) == 403);
    CHECK(statusWith({ { "Origin", "null" } }) == 403);
    CHECK(statusWith({ { "Host", "pages.example" } }) == 403); // a name that leads to this machine
    CHECK(statusWith({ { "Content-Encoding", "gzip" } }) == 415);
}

TEST_CASE("Whoever connects and says nothing, or half of something, holds up nobody else")
{
    const RunningServer server;
    httplib::Client client("127.0.0.1", server.Port());
    client.set_read_timeout(60);
    REQUIRE(client.Get("/game/ServerDB/CheckConnect.php"));
    std::vector<int> silent;
    for (int i = 0; i < 200; i++) {
        const sockaddr_in address{
            .sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(server.Port())), .sin_addr = { htonl(INADDR_LOOPBACK) }, .sin_zero = {}
        };
        silent.push_back(socket(AF_INET, SOCK_STREAM, 0));
        REQUIRE(connect(silent.back(), reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0);
        const std::string_view half = i % 2 ? "POST /game/ServerDB/ReceiveChat.php HTTP/1.1\r\nContent-Length: 100\r\n\r\ndata=" : "";
        CHECK(write(silent.back(), half.data(), half.size()) == static_cast<ssize_t>(half.size()));
    }
    client.set_read_timeout(10); // a few threads would need half a minute to give them all up
    CHECK(client.Get("/game/ServerDB/CheckConnect.php"));

    std::this_thread::sleep_for(std::chrono::milliseconds(1500)); // whose request was held up on the way is still heard
    const std::string_view late = "GET /game/ServerDB/CheckConnect.php HTTP/1.1\r\n\r\n";
    char letter = 0;
    CHECK(send(silent[0], late.data(), late.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(late.size()));
    CHECK(read(silent[0], &letter, 1) == 1);
    for (const int connection : silent)
        close(connection);
}

TEST_CASE("Through real sockets all texts arrive whole, and a reply lost on the way costs nothing")
{
    const RunningServer server;
    TestServer client;
    State<NetworkTransport>() = {};
    State<StartOptions>().server = server.address;
    const auto finish = [&](const Task<bool>& request) {
        while (!request.IsDone()) {
            awaitAnswers(0.1);
            client.RunFrame();
        }
        return request.await_resume();
    };
    const auto service = finish([]() -> Task<bool> {
        const HttpAnswer answer = co_await Http::Send({ .url = SignInAddress("accounts:signUp", NetworkHelper::GetServerUrl()), .json = "{}" });
        const Json user = Json::Parse(answer.body);
        co_return co_await NetworkAPI::GetUserInfo(
            user["localId"].String(), "", PlatformType::Guest, user["idToken"].String(), [](const NetworkReturnObject& reply) {
                State<NetworkSession>().playerId = reply.returnValue[0]["user_account_id"].String();
                State<NetworkSession>().token = static_cast<int>(reply.returnValue[0]["token"].Integer());
            });
    }());
    REQUIRE(service);

    std::string heard;
    const auto say = [&](const std::string& text) {
        REQUIRE(finish(NetworkAPI::SendChat(text, 0)));
        heard.clear();
        finish(NetworkAPI::ReceiveChat([&](const NetworkReturnObject& reply) {
            for (const Json& line : reply.returnValue.Items())
                heard += line["chat"].String() + "|";
        }));
        return heard;
    };
    const std::string longText = std::string(300, '+') + "검은 비 %2B&=";
    CHECK(say("a+b") == "a+b|");
    ServerOperator::Run("fault LostReply SendChat 1");
    CHECK(say(longText) == longText + "|a+b|");
}
