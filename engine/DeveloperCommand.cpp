#include "engine/DeveloperCommand.h"
#include "engine/Kind.h"
#include "engine/Suggest.h"
#include <algorithm>
#include <stdexcept>

Arguments::Arguments(std::string_view typed) : line(typed)
{
    for (std::size_t at = line.find_first_not_of(' '); at < line.size(); at = line.find_first_not_of(' ', at)) {
        const bool isQuoted = line[at] == '"';
        const std::size_t end = std::min(isQuoted ? line.find('"', at + 1) : line.find(' ', at), line.size());
        starts.push_back(at);
        parts.push_back(line.substr(at + isQuoted, end - at - isQuoted));
        at = std::min(end + isQuoted, line.size());
    }
}

std::string Arguments::Text(std::size_t place) const
{
    if (place >= parts.size())
        throw std::invalid_argument(line.empty() ? "something is missing" : "something is missing after \"" + line + '"');
    return parts[place];
}

double Arguments::Number(std::size_t place) const
{
    double value = 0;
    if (!FromText(Text(place), value))
        throw std::invalid_argument('"' + parts[place] + "\" is no number");
    return value;
}

std::string Arguments::Rest(std::size_t place) const { return place < starts.size() ? line.substr(starts[place]) : ""; }

static std::vector<DeveloperCommand::Entry>& Commands()
{
    static std::vector<DeveloperCommand::Entry> commands;
    return commands;
}

void DeveloperCommand::Register(Entry entry)
{
    auto& all = Commands();
    all.insert(std::upper_bound(all.begin(), all.end(), entry, [](const Entry& a, const Entry& b) { return a.name < b.name; }), std::move(entry));
}

const std::vector<DeveloperCommand::Entry>& DeveloperCommand::All() { return Commands(); }

std::string DeveloperCommand::Run(const std::string& line)
{
    const Arguments whole(line);
    const std::string name = whole.Text(0);
    std::vector<std::string_view> known;
    for (const Entry& command : All()) {
        known.push_back(command.name);
        if (command.name != name)
            continue;
        try {
            return command.run(Arguments(whole.Rest(1)));
        } catch (const std::invalid_argument& error) {
            throw std::runtime_error(std::string(error.what()) + "; " + name + " " + std::string(command.help));
        }
    }
    throw std::runtime_error("there is no command \"" + name + '"' + DidYouMean(name, known));
}
