/*
 * Sends an operator's commands to the local game server and waits for each answer. The developer
 * command first lets KeepTime move the server's clock along, then runs its own text. Both go
 * through Run, which reports failure by throwing.
 */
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
    // The search starts at the two slashes, so the colon of the scheme isn't taken for the port's.
    // With no colon found, npos + 1 wraps to 0, which the check below catches. Port 8080 becomes
    // 8081, and the path behind it is dropped.
    const std::size_t port = server.find(':', server.find("//")) + 1;
    int number = 0;
    if (port == 0 || !ReadNumber(std::string_view(server).substr(port, server.find('/', port) - port), number))
        throw std::runtime_error("only a server of this machine takes commands");
    return server.substr(0, port) + std::to_string(number + 1) + "/";
}

std::string ServerOperator::Run(const std::string& command)
{
    const Completion<HttpAnswer> reply =
        State<NetworkTransport>().send({ .url = Address(), .json = Json(Json::Object{ { "command", command } }).Text(), .timeLimit = 10 });
    while (!reply.IsComplete())
        awaitAnswers(1);
    // A body that is no JSON becomes an empty value, whose "ok" is false, so it ends in the
    // exception below as well.
    const Json answer = Json::TryParse(reply.await_resume().body).value_or(Json());
    if (!answer["ok"].Bool())
        throw std::runtime_error(answer ? answer["error"].String() : "the server doesn't answer");
    return answer["answer"].String();
}
static const DeveloperCommand server{ "server", "COMMAND ...: an operator's command for the local game server; try: server help",
    [](const Arguments& arguments) {
        ServerOperator::KeepTime();
        return ServerOperator::Run(arguments.Rest(0));
    } };

// Since the last time. Where the machine was the slower one, the server has only gone ahead, and the game learns its time with the next save.
void ServerOperator::KeepTime()
{
    using Clock = std::chrono::steady_clock;
    struct Kept {
        Clock::time_point machine = Clock::now();
        double game = GameTime::RealSeconds();
        bool isPossible = State<StartOptions>().isDriven;
    };
    Kept& kept = State<Kept>();
    const Clock::time_point now = Clock::now();
    // The game's progress less the machine's: 60 seconds of game time within 2 seconds of the
    // machine leave 58 to send.
    const double missing = GameTime::RealSeconds() - kept.game - std::chrono::duration<double>(now - kept.machine).count();
    constexpr double unnoticed = 0.01;
    // The marks stay where they are for such a small lead, so that several of them add up until
    // they are worth a command.
    if (!kept.isPossible || (missing > 0 && missing < unnoticed))
        return;
    // The marks move even when the game fell behind, so that lag isn't set off against a later
    // lead. They move before Run, so the wait for the answer counts towards the next interval.
    kept.machine = now;
    kept.game = GameTime::RealSeconds();
    if (missing < 0)
        return;
    try {
        Run("clock " + PlainNumber(missing));
    } catch (const std::exception&) {
        // One failure ends the attempts for as long as this state lives, so later calls return
        // early.
        kept.isPossible = false; // it isn't ours
    }
}
