#include "network/GlobalSettingUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SaveUtils.h"
#include "network/NetworkHelper.h"
#include "network/ServerContext.h"
#include <algorithm>

std::string_view GlobalSettingUtils::GetServerNameKey(std::string_view serverKey)
{
    if (serverKey == "kor")
        return "korServer";
    if (serverKey == "kor_real" || serverKey == "globalRealServer")
        return "globalServer";
    return serverKey == "localServer" ? "로컬 서버" : "";
}

std::string GlobalSettingUtils::GetCurrentServerDisplayName()
{
    const ServerContext& account = State<ServerContext>();
    const GameServerInfo* server = account.HasBootstrap && account.CurrentServerId > 0 ? account.FindServer(account.CurrentServerId) : nullptr;
    if (server && !server->serverName.empty())
        return server->serverName;
    return LocalUtils::GetLocalText(std::string(GetServerNameKey(NetworkHelper::GetServerUrlKey())));
}

const GlobalSettingUtils::Language& GlobalSettingUtils::GetCurrentLanguage()
{
    // By the code, which Chinese without a script shares with the simplified one.
    return *std::ranges::find(languages, LocalUtils::GetLanguageTypeToString(), [](const Language& one) { return LocalUtils::GetShortCode(one.language); });
}
