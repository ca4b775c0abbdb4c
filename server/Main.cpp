#include "engine/Files.h"
#include "engine/Settings.h"
#include "network/LocalServer.h"
#include "network/OsCrypto.h"
#include "server/GameServer.h"
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <httplib.h>
#include <iterator>
#include <mutex>
#include <thread>

// The game server of one machine. It listens to this machine only.
//
//     quorvane_server [DATABASE]
//
// An operator's commands go to the port above the players': curl -d 'clock 24' 127.0.0.1:24711

namespace fs = std::filesystem;

namespace {
constexpr const char* here = "127.0.0.1";
constexpr const char* plainText = "text/plain; charset=utf-8";

// The one file that the build has packed for download.
fs::path FindTables()
{
    const fs::path folder = fs::canonical("/proc/self/exe").parent_path() / "../made/download";
    for (const auto& file : fs::directory_iterator(folder))
        if (file.path().filename().string().starts_with("data"))
            return file.path();
    throw std::runtime_error("there are no tables to download in " + folder.string());
}

Json ReadFields(const httplib::Request& request)
{
    std::string text = request.has_file("data") ? request.get_file_value("data").content : request.get_param_value("data");
    std::ranges::replace(text, ' ', '+'); // what a form makes of Base64
    return text.empty() ? Json::EmptyObject() : Json::Parse(Ostrelle::OsCrypto::DecryptData(text));
}

// Asks the sign-in service whose proof it is.
std::string AskForUser(const std::string& address, const std::string& idToken)
{
    httplib::Client service("http://" + address);
    const Json question = Json::Object{ { "idToken", idToken } };
    const auto answer = service.Post("/identitytoolkit.googleapis.com/v1/accounts:lookup?key=" + Setting("QUORVANE_AUTH_KEY", "local"), question.Text(), "application/json");
    const auto found = answer && answer->status == 200 ? Json::TryParse(answer->body) : std::nullopt;
    return found ? (*found)["users"][0]["localId"].String() : std::string();
}

// `onDelivered` isn't called when the connection is lost before the end. That can be had on purpose.
void Send(httplib::Response& response, std::string text, bool isDropped, std::function<void()> onDelivered)
{
    const auto body = std::make_shared<const std::string>(std::move(text));
    response.set_content_provider(body->size(), plainText,
        [body, isDropped](std::size_t offset, std::size_t length, httplib::DataSink& sink) { return !isDropped && sink.write(body->data() + offset, length); },
        [onDelivered = std::move(onDelivered)](bool isWhole) { if (isWhole) onDelivered(); });
}
}

int main(int count, char** arguments)
try {
    const fs::path path = count > 1 ? fs::path(arguments[1]) : fs::path(Files::UsualFolder()) / "server" / "players.db";
    if (path.has_parent_path())
        fs::create_directories(path.parent_path());
    const fs::path tables = FindTables();
    const std::string origin = std::string("http://") + here + ":" + std::to_string(LocalServer::port);
    const std::string name = tables.filename();
    GameServer server(path, { origin + "/download/" + name, name });
    if (const std::string address = Setting("FIREBASE_AUTH_EMULATOR_HOST", ""); !address.empty())
        server.findUser = [address](const std::string& idToken) { return AskForUser(address, idToken); };
    std::mutex oneAtATime;

    httplib::Server players;
    players.set_tcp_nodelay(true);
    players.Get("/download/(.+)", [&](const httplib::Request& request, httplib::Response& response) {
        if (request.matches[1] != name) {
            response.status = 404;
            return;
        }
        std::ifstream file(tables, std::ios::binary);
        response.set_content(std::string(std::istreambuf_iterator<char>(file), {}), plainText);
    });
    const auto answer = [&](const httplib::Request& request, httplib::Response& response) {
        const std::string asked = request.matches[1];
        std::optional<GameServer::Fault> fault;
        DateTime time;
        {
            const std::lock_guard lock(oneAtATime);
            fault = server.TakeFault(asked);
            time = server.Now();
        }
        const std::string kind = fault ? fault->kind : "";
        if (kind == "delay")
            std::this_thread::sleep_for(std::chrono::seconds(fault->value));
        Json reply, fields;
        if (kind == "refuse")
            reply = Json::Object{ { "isSuccess", false }, { "code", fault->value }, { "errorCode", fault->value }, { "returnValue", nullptr } };
        else if (kind != "error")
            try {
                fields = ReadFields(request);
                const std::lock_guard lock(oneAtATime);
                reply = server.Answer(asked, fields);
            } catch (const std::exception&) {
                reply = Json::Object{ { "isSuccess", false }, { "message", "unreadable" }, { "code", 402 }, { "errorCode", 402 }, { "returnValue", nullptr } };
            }
        if (kind == "epoch")
            reply.Set("sessionEpoch", -1);
        if (kind == "error")
            response.status = 500;
        else if (kind != "empty")
            Send(response, kind == "garbage" ? "garbage" : Ostrelle::OsCrypto::EncryptData(reply.Text()), kind == "drop", [&server, &oneAtATime, asked, fields] {
                const std::lock_guard lock(oneAtATime);
                server.Delivered(asked, fields);
            });
        const std::string player = fields["playerId"].Plain();
        std::fprintf(stderr, "%s %s%s%s %s\n", time.Text("HH:mm:ss").c_str(), asked.c_str(), player.empty() ? "" : " of player ", player.c_str(),
                     kind.empty() ? reply["isSuccess"].Bool() ? "answered" : "refused" : kind.c_str());
    };
    players.Get("/game/(.+)", answer);
    players.Post("/game/(.+)", answer);
    players.Post("/(?:identitytoolkit|securetoken)\\.googleapis\\.com/v1/(.+)", [&](const httplib::Request& request, httplib::Response& response) {
        const auto fields = Json::TryParse(request.body);
        const std::lock_guard lock(oneAtATime);
        const Json reply = server.SignIn(request.matches[1], fields ? *fields : Json());
        response.status = reply["error"] ? 400 : 200;
        response.set_content(reply.Text(), "application/json");
    });

    httplib::Server operators;
    operators.Post("/", [&](const httplib::Request& request, httplib::Response& response) {
        const std::string line = request.body.empty() && !request.params.empty() ? request.params.begin()->first : request.body;
        const std::lock_guard lock(oneAtATime);
        response.set_content(server.Command(line) + "\n", plainText);
    });
    std::thread([&] { operators.listen(here, LocalServer::port + 1); }).detach();

    std::fprintf(stderr, "The game server listens at %s\n", origin.c_str());
    if (!players.listen(here, LocalServer::port)) {
        std::fprintf(stderr, "Port %d is taken\n", LocalServer::port);
        std::_Exit(1);
    }
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
