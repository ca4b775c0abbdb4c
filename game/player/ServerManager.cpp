#include "player/ServerManager.h"
#include "engine/DeveloperCommand.h"
#include "network/NetworkAPI.h"
#include "network/PlayerTables.h"
#include "player/ServerSaveUtils.h"
#include <stdexcept>

static std::map<std::string_view, ServerTableEntry>& Entries()
{
    static std::map<std::string_view, ServerTableEntry> entries;
    return entries;
}

bool ServerTableEntry::Add(ServerTableEntry entry) { return Entries().emplace(entry.name, entry).second; }

const std::map<std::string_view, ServerTableEntry>& ServerTableEntry::All() { return Entries(); }

const ServerTableEntry* ServerTableEntry::Find(std::string_view name)
{
    const auto found = Entries().find(name);
    return found == Entries().end() ? nullptr : &found->second;
}

void ServerTable::Register() { ServerSaveUtils::AddTable(*this); }

const Json& ServerTable::GetServerData() const { return State<NetworkSession>().getTableData[GetTableName()]["returnValue"]; }

Json ServerTable::Payload(Json::Array rows) const
{
    return Json::Object{ { "playerId", State<NetworkSession>().playerId }, { "serverData", std::move(rows) } };
}

static constexpr const char* recordHelp = "[TABLE]: the player's tables and how many rows they have, or the rows of one as this program holds them";
static const DeveloperCommand record{ "record", recordHelp,
    [](const Arguments& arguments) {
        if (arguments.Count() == 0) {
            std::string list;
            for (const PlayerTable& table : PlayerTables())
                if (const ServerTableEntry* entry = ServerTableEntry::Find(table.name))
                    list.append(table.name) += " " + std::to_string(entry->instance()->GetRows().Count()) + "\n";
            return list;
        }
        const std::string name = arguments.Text(0);
        const ServerTableEntry* entry = ServerTableEntry::Find(name.starts_with("User_") ? name : "User_" + name);
        if (!entry)
            throw std::runtime_error("there is no table " + name);
        return entry->instance()->GetRows().Text();
    } };
