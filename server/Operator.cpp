#include "server/Operator.h"
#include "engine/Suggest.h"
#include <map>
#include <stdexcept>

using namespace GameServer;

static std::map<std::string_view, OperatorCommand>& AllCommands()
{
    static std::map<std::string_view, OperatorCommand> commands;
    return commands;
}

OperatorCommands::OperatorCommands(std::initializer_list<OperatorCommand> commands)
{
    for (const OperatorCommand& command : commands)
        AllCommands().insert_or_assign(command.name, command);
}

static std::string Help(Database&, DateTime, const Arguments&)
{
    std::string text;
    for (const auto& [name, command] : AllCommands())
        text.append(text.empty() ? "" : "\n").append(name).append(" ").append(command.help);
    return text;
}
static const OperatorCommands help{ { "help", ": all commands", &Help } };

std::string OperatorCommands::Run(Database& database, DateTime now, const std::string& line)
{
    const Arguments words(line);
    const std::string name = words.Text(0, "help");
    const auto found = AllCommands().find(name);
    if (found == AllCommands().end()) {
        std::vector<std::string_view> names;
        for (const auto& [known, command] : AllCommands())
            names.push_back(known);
        throw std::invalid_argument("there is no command " + name + DidYouMean(name, names));
    }
    const Arguments arguments(words.Count() > 1 ? words.Rest(1) : "");
    Database::Transaction transaction(database);
    std::string answer = found->second.run(database, now, arguments);
    transaction.Commit();
    return answer;
}
