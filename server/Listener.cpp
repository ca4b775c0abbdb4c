#include "server/Listener.h"
#include "engine/Format.h"
#include "server/Form.h"
#include "server/Limits.h"
#include "server/Operator.h"
#include "server/SignIn.h"
#include "server/TablesFile.h"
#include <atomic>
#include <httplib.h>
#include <sys/socket.h>
#include <thread>

using namespace GameServer;

namespace {
constexpr const char* host = "127.0.0.1";

// --- what a client sends ---------------------------------------------------------------------------------------------

struct Body {
    std::string text; // all but a form of several parts
    Json fields;      // of any form
};

// Nothing when it is too large or broken: the library has put its refusal into the response.
std::optional<Body> Read(const httplib::Request& request, const httplib::ContentReader& read)
{
    Body body;
    if (!request.is_multipart_form_data()) {
        if (!read([&](const char* bytes, std::size_t count) { return body.text.append(bytes, count), true; }))
            return std::nullopt;
        if (request.get_header_value("Content-Type").starts_with("application/x-www-form-urlencoded"))
            body.fields = ReadForm(body.text);
        return body;
    }
    std::string name, value;
    Json::Object fields;
    const auto keep = [&] {
        if (!name.empty())
            fields.emplace_back(name, std::exchange(value, ""));
    };
    if (!read([&](const httplib::MultipartFormData& part) { return keep(), name = part.name, true; },
            [&](const char* bytes, std::size_t count) { return value.append(bytes, count), true; }))
        return std::nullopt;
    keep();
    body.fields = std::move(fields);
    return body;
}

// --- and gets --------------------------------------------------------------------------------------------------------

// With its letters named, the library leaves an answer as it is; it would take longer to pack it than to make it.
constexpr const char* json = "application/json; charset=utf-8";

void BreakConnection(httplib::Response& response)
{
    response.set_content_provider(1, "text/plain", [](std::size_t, std::size_t, httplib::DataSink&) { return false; });
}

void Send(httplib::Response& response, Server::Answer answer)
{
    response.status = answer.status;
    if (answer.isLost)
        return BreakConnection(response);
    const std::size_t size = answer.body.size();
    const auto write = [body = std::move(answer.body)](std::size_t from, std::size_t count, httplib::DataSink& sink) {
        return sink.write(body.data() + from, count);
    };
    if (size > 0)
        response.set_content_provider(size, "text/plain", write); // as it is, too
}

void AnswerClients(httplib::Server& clients, Server& server)
{
    clients.Get(".*", [&server](const httplib::Request& request, httplib::Response& response) {
        if (!request.path.starts_with(TablesFile::folder))
            return Send(response, server.Ask(request.path, ""));
        if (auto tables = TablesFile::Read(request.path.substr(TablesFile::folder.size())))
            response.set_content(std::move(*tables), "application/octet-stream");
        else
            response.status = 404;
    });
    clients.Post(".*", [&server](const httplib::Request& request, httplib::Response& response, const httplib::ContentReader& read) {
        const std::optional<Body> body = Read(request, read);
        if (!body)
            return;
        if (!SignIn::IsOperation(request.path))
            return Send(response, server.Ask(request.path, body->fields["data"].String(), request.get_header_value("Idempotency-Key")));
        const Json fields = body->fields ? body->fields : Json::TryParse(body->text).value_or(Json());
        Server::Answer answer = server.AskSignIn(request.path, request.get_param_value("key"), fields);
        response.status = answer.status;
        response.set_content(std::move(answer.body), json);
    });
}

// Any page in a browser on this machine could send a command. A browser says which page sends, and by what name it found the port.
bool IsFromPage(const httplib::Request& request)
{
    const std::string asked = request.get_header_value("Host"), name = asked.substr(0, asked.find(':'));
    return request.has_header("Origin") || (name != host && name != "localhost");
}

void AnswerOperators(httplib::Server& operators, Server& server)
{
    operators.Post("/", [&server](const httplib::Request& request, httplib::Response& response) {
        if (IsFromPage(request)) {
            response.status = 403;
            return;
        }
        Json answer;
        try {
            const Json asked = Json::Parse(request.body);
            answer = Json::Object{ { "ok", true }, { "answer", server.Operate(asked["command"].String()) } };
        } catch (const std::exception& error) {
            answer = Json::Object{ { "ok", false }, { "error", error.what() } };
        }
        response.set_content(answer.Text(), json);
    });
}

// --- not listening, on purpose ---------------------------------------------------------------------------------------

using Clock = std::chrono::steady_clock;
std::atomic<httplib::Server*> listening = nullptr;
std::atomic<Clock::time_point> deafUntil = Clock::time_point::min();

std::string BeDeaf(Database&, DateTime, const Arguments& arguments)
{
    const std::chrono::duration<double> time(arguments.Number(0));
    deafUntil = Clock::now() + std::chrono::duration_cast<Clock::duration>(time);
    if (httplib::Server* const clients = listening)
        clients->stop();
    return Format("nobody reaches the server for {0} seconds", time.count());
}

// Clients always get whole answers. Asked for a range beyond the end, the library would send what lies behind the answer in memory.
void ForgetRanges(const httplib::Request& request) { const_cast<httplib::Request&>(request).ranges.clear(); }

// The library would unpack a body before anybody looks at it, and a few bytes can hold any number of them. No game packs what it sends.
httplib::Server::HandlerResponse RefusePacked(const httplib::Request& request, httplib::Response& response)
{
    if (!request.has_header("Content-Encoding"))
        return httplib::Server::HandlerResponse::Unhandled;
    response.status = 415;
    response.set_header("Connection", "close"); // the body still comes
    return httplib::Server::HandlerResponse::Handled;
}

httplib::Server::HandlerResponse BeforeAnswering(const httplib::Request& request, httplib::Response& response)
{
    ForgetRanges(request);
    // While the server is deaf, the library still serves those who were connected before.
    if (Clock::now() >= deafUntil.load())
        return RefusePacked(request, response);
    BreakConnection(response);
    return httplib::Server::HandlerResponse::Handled;
}
const OperatorCommands commands{ { "deaf", "SECONDS: stops listening to clients for so long", &BeDeaf } };

// Each connection has its own, so that idle ones, half-sent requests and delayed answers hold up nobody, nor the end of listening.
class Threads : public httplib::TaskQueue {
public:
    void enqueue(std::function<void()> serve) override
    {
        try {
            std::thread(serve).detach();
        } catch (const std::system_error&) { // the machine gives no more
            serve();
        }
    }
    void shutdown() override {}
};

// The library lets five wait at the door; whoever comes then tries again a second later.
int newSocket = -1;
int Bind(httplib::Server& sockets, int port) // 0 asks for any. Answers which it is, or 0 when it is taken
{
    const int bound = !port ? sockets.bind_to_any_port(host) : sockets.bind_to_port(host, port) ? port : -1;
    return bound > 0 && listen(newSocket, SOMAXCONN) == 0 ? bound : 0;
}

std::unique_ptr<httplib::Server> MakeSockets()
{
    auto sockets = std::make_unique<httplib::Server>();
    // The library would share the port with another server, and each would get some of the requests.
    sockets->set_socket_options([](int socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        newSocket = socket;
    });
    sockets->set_payload_max_length(Limits::requestBytes);
    sockets->set_tcp_nodelay(true); // else answers in two pieces wait for each other
    sockets->set_keep_alive_max_count(1000);
    sockets->set_keep_alive_timeout(10); // seconds, for the first request, too: a packet lost on the way takes some to come again
    constexpr int longestPause = 30;     // seconds in the middle of a request or an answer: a phone on the road is silent now and then
    sockets->set_read_timeout(longestPause);
    sockets->set_write_timeout(longestPause);
    sockets->new_task_queue = [] { return new Threads; };
    return sockets;
}
}

Listener::Listener(int wanted)
{
    for (int tries = wanted ? 1 : 20; tries > 0; tries--) {
        clients = MakeSockets();
        operators = MakeSockets();
        port = Bind(*clients, wanted);
        if (port && Bind(*operators, port + 1))
            return;
    }
    throw std::runtime_error(Format("port {0} or {1} is taken: another server is running. With --data DIR, ./play takes a free one", wanted, wanted + 1));
}
Listener::~Listener() = default;

std::string Listener::Address() const { return std::string("http://") + host + ":" + std::to_string(port); }

void Listener::Serve(Server& server)
{
    AnswerClients(*clients, server);
    clients->set_pre_routing_handler(&BeforeAnswering);
    AnswerOperators(*operators, server);
    operators->set_pre_routing_handler(&RefusePacked);
    std::thread([this] { operators->listen_after_bind(); }).detach();
    std::thread([&server] {
        for (;;) {
            server.RunJobs();
            std::this_thread::sleep_for(std::chrono::minutes(1));
        }
    }).detach();
    listening = clients.get();
    for (;;) {
        clients->listen_after_bind();
        std::this_thread::sleep_until(deafUntil.load());
        while (!Bind(*clients, port))
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}
