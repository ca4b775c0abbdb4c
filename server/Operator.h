#pragma once
#include "engine/DeveloperCommand.h"
#include "server/Database.h"
#include <initializer_list>

namespace GameServer {

// What an operator can do to the running server. A feature registers its own beside its paths:
//     static const OperatorCommands commands{ { "unblock", "PLAYER", &Unblock } };
// A command answers with what it has changed and throws when it can't be done; then nothing is changed.
struct OperatorCommand {
    std::string_view name, help; // "PLAYER DAYS [REASON]: nobody signs in ..."
    std::string (*run)(Database& database, DateTime now, const Arguments& arguments);
};
struct OperatorCommands {
    OperatorCommands(std::initializer_list<OperatorCommand> commands);
    static std::string Run(Database& database, DateTime now, const std::string& line);
};

}
