#include "network/ServerOperator.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Driver.h"
#include "engine/Format.h"
#include "engine/Json.h"
#include "engine/StartOptions.h"
#include "network/NetworkHelper.h"
#include <chrono>
#include <stdexcept>

// An operator's port is the one above the players'.
static std::string Address()
{
    const std::string server = NetworkHelper::GetServerUrl();
    const std::size_t port = server.find(':', server.find("//")) + 1;
    int number = 0;
    if (port == 0 || !ReadNumber(std::string_view(server).substr(port, server.find('/', port) - port), number))
        throw std::runtime_error("only a server of this machine takes commands");
    return server.substr(0, port) + std::to_string(number + 1) + "/";
}

std::string ServerOperator::Run(const std::string& command)
{
    const Completion<HttpAnswer> reply = Http::Send({ .url = Address(), .json = Json(Json::Object{ { "command", command } }).Text(), .timeLimit = 10 });
    while (!reply.IsComplete())
        awaitAnswers(1);
    const Json answer = Json::TryParse(reply.await_resume().body).value_or(Json());
    if (!answer["ok"].Bool())
        throw std::runtime_error(answer ? answer["error"].String() : "the server doesn't answer");
    return answer["answer"].String();
}
static const DeveloperCommand server{ "server", "COMMAND ...: an operator's command for the local game server; try: server help", [](const Arguments& arguments) {
    ServerOperator::KeepTime();
    return ServerOperator::Run(arguments.Rest(0));
} };

void ServerOperator::KeepTime()
{
    using Clock = std::chrono::steady_clock;
    struct Moved {
        Clock::time_point start = Clock::now();
        double begin = GameTime::RealSeconds(), seconds = 0;
        bool isPossible = State<StartOptions>().isDriven;
    };
    Moved& moved = State<Moved>();
    const double passed = std::chrono::duration<double>(Clock::now() - moved.start).count();
    const double missing = GameTime::RealSeconds() - moved.begin - passed - moved.seconds;
    if (!moved.isPossible || missing < 1)
        return;
    moved.seconds += missing;
    try {
        Run("clock " + PlainNumber(missing));
    } catch (const std::exception&) {
        moved.isPossible = false; // it isn't ours
    }
}
