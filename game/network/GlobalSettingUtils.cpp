#include "network/GlobalSettingUtils.h"
#include "engine/Device.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SaveUtils.h"
#include "network/NetworkHelper.h"
#include "network/ServerContext.h"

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

std::string_view GlobalSettingUtils::GetCurrentLanguageNameKey()
{
    switch (currentLanguage()) {
    case SystemLanguage::Chinese:
    case SystemLanguage::ChineseSimplified: return "language_zhs";
    case SystemLanguage::ChineseTraditional: return "language_zht";
    case SystemLanguage::Indonesian: return "language_in";
    case SystemLanguage::Japanese: return "language_ja";
    case SystemLanguage::Korean: return "language_kr";
    case SystemLanguage::Thai: return "language_th";
    case SystemLanguage::Vietnamese: return "language_vi";
    default: return "language_en";
    }
}
