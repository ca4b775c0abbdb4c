#include "data/MetaInfoManager.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Files.h"
#include "engine/Format.h"
#include "engine/StartOptions.h"
#include "network/LocalServer.h"
#include "network/OsCrypto.h"
#include "server/Listener.h"
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <httplib.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>

// The game server of one machine. It may be killed at any moment: what it has accepted is on the disk.
namespace {
constexpr const char* help = R"(quorvane_server [--port N] [--data DIR]    runs until it is killed; its first line is its address
quorvane_server [--port N] COMMAND ...     tells the running one to do something; try: help
)";

int Run(int port)
{
    umask(077); // sessions of others are in what it writes
    const std::string file = Files::Path("server/game.db"), log = Files::Path("server/log.txt");
    std::error_code error;
    const std::filesystem::path folder = std::filesystem::path(file).parent_path();
    std::filesystem::create_directories(folder, error);
    if (!error && access(folder.c_str(), W_OK) != 0)
        error.assign(errno, std::generic_category());
    if (error)
        throw std::runtime_error(folder.string() + " can't be written: " + error.message() + ". Name another folder with --data");
    const int lock = open(folder.c_str(), O_RDONLY | O_CLOEXEC); // until the program ends
    bool isOurs = flock(lock, LOCK_EX | LOCK_NB) == 0;
    for (int tries = 0; !isOurs && port == 0 && tries < 20; tries++) { // the one before may be ending
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        isOurs = flock(lock, LOCK_EX | LOCK_NB) == 0;
    }
    if (!isOurs) {
        if (port == 0)
            throw std::runtime_error("another game is running on " + folder.string() + ". End it, or name another folder with --data");
        // The player has opened his game twice. The other window's server serves both, and this one from the end of that window on.
        std::printf("http://127.0.0.1:%d/game/\n", port);
        std::fflush(stdout);
        flock(lock, LOCK_EX);
    }

    Ostrelle::OsCrypto::CheckKey();
    if (Content::ReadJson("server/settings.json").IsMissing())
        throw std::runtime_error("content/server/settings.json can't be read");
    MetaInfoManager::LoadContent(); // the rows that clients have, too
    std::ofstream lines(log, std::ios::app);
    const auto note = [&, isTold = false](const std::string& line) mutable {
        constexpr std::streamoff most = 10'000'000; // bytes; the part before stays, too
        lines.clear();                              // a full disk may have room again
        if (!(lines << line << std::endl) && !std::exchange(isTold, true))
            std::fprintf(stderr, "quorvane_server: %s can't be written: %s\n", log.c_str(), std::strerror(errno));
        if (lines.tellp() < most)
            return;
        lines.close();
        std::rename(log.c_str(), (log + ".old").c_str());
        lines.open(log, std::ios::app);
    };
    GameServer::Listener listener(port);
    GameServer::Server server({ .file = file, .address = listener.Address(), .log = note });
    std::printf("%s/game/\n", listener.Address().c_str());
    std::fflush(stdout);
    listener.Serve(server);
}

int Tell(int port, const std::string& command)
{
    httplib::Client running("127.0.0.1", port + 1);
    running.set_read_timeout(300); // seconds: a clock that is put forward by days has them to catch up with
    const auto reply = running.Post("/", Json(Json::Object{ { "command", command } }).Text(), "application/json");
    if (!reply) {
        std::fprintf(stderr, "No server listens at port %d\n", port);
        return 1;
    }
    const Json answer = Json::Parse(reply->body);
    std::printf("%s\n", answer[answer["ok"].Bool() ? "answer" : "error"].String().c_str());
    return answer["ok"].Bool() ? 0 : 1;
}
}

int main(int count, char** arguments)
{
    Context context;
    StartOptions& options = State<StartOptions>();
    options.dataFolder = Files::UsualFolder();
    int port = LocalServer::port, next = 1;
    for (; next < count && std::string_view(arguments[next]).starts_with("--"); next += 2) {
        const std::string_view name = arguments[next], value = next + 1 < count ? arguments[next + 1] : "";
        if (name == "--data")
            options.dataFolder = value;
        else if (name != "--port" || !ReadNumber(value, port)) {
            std::fputs(help, name == "--help" ? stdout : stderr);
            return name == "--help" ? 0 : 2;
        }
    }
    std::string command;
    for (; next < count; next++)
        command.append(command.empty() ? "" : " ").append(arguments[next]);
    try {
        return command.empty() ? Run(port) : Tell(port, command);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "quorvane_server: %s\n", error.what());
        return 1;
    }
}
