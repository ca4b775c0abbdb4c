#include "player/ServerManager.h"
#include "network/NetworkAPI.h"
#include "player/ServerSaveUtils.h"
#include <map>

static std::map<std::string_view, ServerTableEntry>& Entries()
{
    static std::map<std::string_view, ServerTableEntry> entries;
    return entries;
}

bool ServerTableEntry::Add(ServerTableEntry entry) { return Entries().emplace(entry.name, entry).second; }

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
