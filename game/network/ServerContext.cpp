/*
 * Keeps what the account look-up tells about servers and session, and checks later replies against
 * it. ApplyBootstrap has to succeed before VerifyGameDataContext can reject anything.
 */
#include "network/ServerContext.h"
#include "network/ReadFields.h"
#include <algorithm>

GameServerInfo::GameServerInfo(const Json& data)
{
    ReadFields(data, *this);
    // These flags aren't among the fields that ReadFields fills. Only the number 1 sets them; a
    // missing member leaves false.
    const auto isSet = [&](std::string_view key) { return JsonUtils::GetInt(data, key) == 1; };
    isRecommend = isSet("isRecommend");
    hasCharacter = isSet("hasCharacter");
    canEnter = isSet("canEnter");
    canCreate = isSet("canCreate");
    canMove = isSet("canMove");
}

UserAccountInfo::UserAccountInfo(const Json& data) { ReadFields(data, *this); }

void ServerContext::ApplyBootstrap(const Json& rawData)
{
    const Json& serverState = rawData["serverState"];
    HasBootstrap = serverState.IsObject();
    // Without a serverState the older ids and servers stay as they were, but HasBootstrap is false
    // and switches the check of replies off.
    if (!HasBootstrap)
        return;
    StartServerId = JsonUtils::GetInt(serverState, "startServerId");
    CurrentServerId = JsonUtils::GetInt(serverState, "currentServerId");
    PendingServerId = JsonUtils::GetInt(serverState, "pendingServerId");
    SessionEpoch = JsonUtils::GetInt(serverState, "sessionEpoch");
    Servers.clear();
    for (const Json& server : rawData["servers"].Items())
        Servers.emplace_back(server);
}

void ServerContext::SetShardSession(std::string session, int serverId, int sessionEpoch)
{
    ShardSession = std::move(session);
    ShardServerId = serverId;
    SessionEpoch = sessionEpoch;
}

const GameServerInfo* ServerContext::FindServer(int serverId) const
{
    // The pointer leads into Servers, so it is void once ApplyBootstrap fills the list anew.
    const auto found = std::ranges::find(Servers, serverId, &GameServerInfo::serverId);
    return found == Servers.end() ? nullptr : &*found;
}

bool ServerContext::VerifyGameDataContext(const Json& rawData) const
{
    if (!HasBootstrap || !rawData["serverId"])
        return true;
    // A CurrentServerId of 0 matches any server, yet the epoch still counts: a reply of epoch 4
    // fails while SessionEpoch is 5.
    if (CurrentServerId != 0 && JsonUtils::GetInt(rawData, "serverId") != CurrentServerId)
        return false;
    return JsonUtils::GetInt(rawData, "sessionEpoch") == SessionEpoch;
}
