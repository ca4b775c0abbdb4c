/*
 * Sends real requests to a small server on this machine and checks both what arrives there and
 * what comes back. TinyServer answers on threads of its own, while Await runs the loop frame by
 * frame on the calling thread until the task is done. The function given to the server can run on
 * several threads at once, so what it shares with a case has to be atomic.
 */
#include "engine/Driver.h"
#include "engine/Http.h"
#include "tests/TestGame.h"
#include <arpa/inet.h>
#include <atomic>
#include <chrono>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace {
// Answers each request with what `answer` makes of its text, and closes the connection.
class TinyServer {
public:
    // Port 0 lets the system choose a free port, and getsockname then tells which one it is, for
    // the url. The thread starts last, when what it uses has been set.
    explicit TinyServer(std::string (*answer)(const std::string& request)) : answer(answer)
    {
        sockaddr_in address{ .sin_family = AF_INET, .sin_port = 0, .sin_addr = { htonl(INADDR_LOOPBACK) } };
        socklen_t size = sizeof address;
        REQUIRE(bind(listening, reinterpret_cast<sockaddr*>(&address), size) == 0);
        REQUIRE(listen(listening, 16) == 0);
        getsockname(listening, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
        accepting = std::thread([this] {
            // Ends when accept fails, which the destructor brings about.
            for (int connection; (connection = accept(listening, nullptr, nullptr)) >= 0;)
                serving.emplace_back([this, connection] { Serve(connection); });
        });
    }
    ~TinyServer()
    {
        // Wakes the accept that is still waiting. Nothing is added to the serving threads once the
        // accepting one has been joined, so they can be walked then. The socket is closed last, so
        // that its number can't be given to something else while it's still in use.
        shutdown(listening, SHUT_RDWR);
        accepting.join();
        for (auto& thread : serving)
            thread.join();
        close(listening);
    }
    std::string url;

private:
    void Serve(int connection)
    {
        std::string request;
        char bytes[4096];
        while (!IsWhole(request)) {
            // Zero means the other side has closed, less than zero a failure; either way what has
            // come so far is answered.
            const ssize_t count = recv(connection, bytes, sizeof bytes, 0);
            if (count <= 0)
                break;
            request.append(bytes, static_cast<std::size_t>(count));
        }
        std::string text = answer(request);
        if (const std::size_t line = text.find("\r\n"); line != text.npos)
            text.insert(line, "\r\nConnection: close"); // else the next request may still take this one
        // A client that gave up has closed its side. Without MSG_NOSIGNAL the signal for that
        // would end the whole test program.
        send(connection, text.data(), text.size(), MSG_NOSIGNAL);
        close(connection);
    }
    static bool IsWhole(const std::string& request)
    {
        // The length counts only once the blank line has come, so its digits can't be cut off
        // halfway. They begin 16 characters after the start of the name, and the body 4 after the
        // start of the blank line. A request without a length is whole at the blank line.
        const std::size_t body = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
        return body != request.npos && (length == request.npos || request.size() >= body + 4 + std::stoul(request.substr(length + 16)));
    }

    // A plain function pointer, so a lambda given here can't capture anything.
    std::string (*answer)(const std::string&);
    int listening = socket(AF_INET, SOCK_STREAM, 0);
    std::thread accepting;
    std::vector<std::thread> serving;
};

// Takes both by value, so that they live in the coroutine for as long as it waits.
Task<HttpAnswer> Fetch(HttpRequest request, CancelToken token = {}) { co_return co_await Http::Send(std::move(request), std::move(token)); }

HttpAnswer Await(Task<HttpAnswer> task)
{
    const auto start = std::chrono::steady_clock::now();
    // Real time sets the limit, since a frame here moves game time on by only a thousandth of a
    // second.
    while (!task.IsDone() && std::chrono::steady_clock::now() - start < std::chrono::seconds(90)) {
        awaitAnswers(0.1);
        Loop::RunFrame(0.001);
    }
    REQUIRE(task.IsDone());
    // Takes the result without a coroutine around it, which needs the task to be done.
    return task.await_resume();
}

// The body is the whole request, head included, so a case can look at what was sent.
std::string Echo(const std::string& request) { return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(request.size()) + "\r\n\r\n" + request; }
}

TEST_CASE("A form's only field arrives whole, short or long")
{
    const TestGame game;
    const TinyServer server(&Echo);
    const std::string end = "+/=&% 검"; // letters that mean something in a form, and one of three bytes
    // The first two values differ by one letter, 256 against 257, and that changes the type of the
    // form. In the short form special bytes become % and two digits, so 검 turns into %EA%B2%80;
    // the long one carries the bytes as they are.
    struct {
        std::string value, type, arrives;
    } cases[] = {
        { std::string(249, 'a') + end, "application/x-www-form-urlencoded", "\r\n\r\ndata=" + std::string(249, 'a') + "%2B%2F%3D%26%25%20%EA%B2%80" },
        { std::string(250, 'a') + end, "multipart/form-data", "name=\"data\"\r\n\r\n" + std::string(250, 'a') + end + "\r\n--" },
        { std::string(300'000, 'b'), "multipart/form-data", std::string(300'000, 'b') },
    };
    for (const auto& [value, type, arrives] : cases) {
        const HttpAnswer answer = Await(Fetch({ .url = server.url + "x.php", .field = "data", .value = value }));
        CHECK(answer.IsSuccess());
        CHECK(answer.body.starts_with("POST /x.php "));
        CHECK(answer.body.find(type) != std::string::npos);
        CHECK(answer.body.find(arrives) != std::string::npos);
    }
    // Without a field the request is a GET.
    CHECK(Await(Fetch({ .url = server.url })).body.starts_with("GET / "));
}

TEST_CASE("A server on this machine is reached without the network's proxy")
{
    const TestGame game;
    const TinyServer server(&Echo);
    // Nothing is expected to listen on port 1, so a request sent through this proxy would fail.
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    const HttpAnswer answer = Await(Fetch({ .url = server.url }));
    unsetenv("http_proxy");
    CHECK(answer.IsSuccess());
}

TEST_CASE("An answer tells how the request ended")
{
    const TestGame game;
    const TinyServer server(+[](const std::string& request) -> std::string {
        if (request.starts_with("GET /late"))
            std::this_thread::sleep_for(std::chrono::milliseconds(600));
        if (request.starts_with("GET /moved"))
            return "HTTP/1.1 302 Found\r\nLocation: /missing\r\nContent-Length: 5\r\n\r\nmoved";
        if (request.starts_with("GET /cut"))
            return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nthe beginning";
        if (request.starts_with("GET /same"))
            return "HTTP/1.1 304 Not Modified\r\n\r\n";
        return "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone";
    });
    using End = HttpAnswer::End;
    // One source is cancelled before its request is sent, which ends as Aborted. The other never
    // is, so its request ends by the limit of 0.2 seconds, well before the 0.6 that the server
    // takes.
    CancelSource given, back;
    back.Cancel();
    // A redirect is followed, so "moved" reports the 404 of the place it leads to. Where no answer
    // came at all, the status is 0 and its text empty.
    struct {
        std::string url;
        double limit;
        CancelToken token;
        End end;
        int status;
        const char* statusText;
        bool isSuccess;
    } cases[] = {
        { server.url + "missing", 5, {}, End::Finished, 404, "Not Found", false },
        { server.url + "moved", 5, {}, End::Finished, 404, "Not Found", false },
        { server.url + "same", 5, {}, End::Finished, 304, "Not Modified", true },
        { server.url + "cut", 5, {}, End::Failed, 200, "OK", false }, // half a table is no table
        { server.url + "late", 0.2, given.Token(), End::TimedOut, 0, "", false },
        { server.url + "late", 5, back.Token(), End::Aborted, 0, "", false },
        { "http://127.0.0.1:1/", 5, {}, End::Failed, 0, "", false },
        { "file:///etc/hostname", 5, {}, End::Failed, 0, "", false },
    };
    for (const auto& [url, limit, token, end, status, statusText, isSuccess] : cases) {
        CAPTURE(url);
        const HttpAnswer answer = Await(Fetch({ .url = url, .timeLimit = limit }, token));
        CHECK(answer.end == end);
        CHECK(answer.status == status);
        CHECK(answer.statusText == statusText);
        CHECK(answer.IsSuccess() == isSuccess);
        // A 404 is a finished request too and has no error text; IsSuccess tells it apart.
        CHECK(answer.error.empty() == (end == End::Finished));
        // What came before the connection broke stays in the body, although the request failed.
        CHECK(answer.body == (status == 404 ? "gone" : status == 200 ? "the beginning" : ""));
    }
    // An address without a scheme and host throws at the call instead of leading to an answer.
    CHECK_THROWS(Http::Send({ .url = "GameDB/GetAllDatas.php" }));
}

TEST_CASE("Slow answers hold up neither the frames nor each other, and may outlive the run")
{
    // Static because the server's function can't capture them, and therefore set anew below.
    static std::atomic<int> arrived;
    static std::atomic<bool> isReleased;
    arrived = 0, isReleased = false;
    // Declared before the game, so it's destroyed after it and still stands when the game ends
    // with a request under way.
    const TinyServer server(+[](const std::string& request) {
        arrived++;
        // Gives up after about 10 seconds, so that the server's threads can be joined even if the
        // case ends early.
        for (int i = 0; i < 1000 && !isReleased; i++)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return Echo(request);
    });
    const TestGame game;
    std::vector<Task<HttpAnswer>> tasks;
    for (int i = 0; i < 8; i++)
        tasks.push_back(Fetch({ .url = server.url }));
    for (int i = 0; i < 200 && arrived < 8; i++) {
        Loop::RunFrame(1.0 / 60);
        awaitAnswers(0.05);
    }
    // The server holds back its answers until the release, so all eight can only have arrived if
    // none waited for another.
    CHECK(arrived == 8);
    CHECK(Http::Count() == 8);
    isReleased = true;
    for (const auto& task : tasks)
        CHECK(Await(task).IsSuccess());
    CHECK(Http::Count() == 0);
    // May still be under way when the case ends. The release stays in force, so the server doesn't
    // hold this one back.
    Fetch({ .url = server.url }).Forget();
}
