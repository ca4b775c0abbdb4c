#include "server/Request.h"
#include "server/Settings.h"
#include "server/TablesFile.h"

using namespace GameServer;

// What a client asks before and between everything else. Most of it stands in the settings.
namespace {
Reply GetChartFiles(const Request& request)
{
    const std::string name = TablesFile::Name();
    if (name.empty())
        throw Refusal("the tables have not been packed");
    // Any change of a table gives the file another name.
    return Json(Json::Object{ { "game_data_url", request.address + std::string(TablesFile::folder) + name }, { "game_data_checksum", name } });
}

Reply CheckConnect(const Request&) { return {}; }
Reply GetCurrTime(const Request& request) { return Json(Json::Object{ { "currTime", request.now.Text() } }); }

Reply GetVersion(const Request& request)
{
    const Json version = ServerSetting(request.database, "android_version");
    return Json(Json::Array{ Json::Object{ { "version", version }, { "android_version", version } } });
}

Reply GetServerMaintenance(const Request& request)
{
    return request.maintenance ? Reply(request.maintenance, Refusal::Maintenance) : Reply(Json::EmptyArray());
}

Reply IsCouponOn(const Request& request)
{
    Json flags = Json::EmptyObject();
    for (const char* name : { "android_version", "isiOSCouponOn", "is_web_shop" })
        flags.Set(name, ServerSetting(request.database, name));
    return flags;
}

Reply GetContentsBlockInfo(const Request& request) { return ServerSetting(request.database, "blockedContents"); }

Reply CanEnterContents(const Request& request)
{
    const std::string contents = request.Text("contentsId");
    for (const Json& closed : ServerSetting(request.database, "closedContents").Items())
        if (closed.String() == contents)
            throw Refusal(contents + " is closed");
    return {};
}

Reply GetCafeLink(const Request& request) { return Json(Json::Array{ Json::Object{ { "cafe_link", ServerSetting(request.database, "cafe_link") } } }); }

// --- notices ---------------------------------------------------------------------------------------------------------

// {"title":{"en":"Hello","ko":"안녕"},"author":"..."} in one language.
Json InLanguage(const Json& notice, const std::string& language)
{
    Json told = Json::EmptyObject();
    for (const auto& [name, value] : notice.Members())
        told.Set(name, !value.IsObject() ? value : value[language] ? value[language] : value["en"]);
    return told;
}

Reply GetNoticeInfo(const Request& request)
{
    Json notices = Json::EmptyArray();
    for (const Json& notice : ServerSetting(request.database, "notices").Items()) // newest first
        notices.Add(InLanguage(notice, request.Text("language")));
    return notices;
}

Reply GetLiveNotice(const Request& request)
{
    Json notices = Json::EmptyArray();
    for (const Json& notice : ServerSetting(request.database, "liveNotices").Items()) {
        const DateTime start = DateTime::Parse(notice["create_time"].String()), end = DateTime::Parse(notice["end_time"].String());
        if (notice["isOn"].Bool() && start <= request.now && request.now < end)
            notices.Add(InLanguage(notice, request.Text("language")));
    }
    return notices;
}

constexpr int start = MayRepeat | AnswersAlways | ForAnybody;
const Paths paths{
    { "ChartFiles/GetChartFiles.php", &GetChartFiles, start },
    { "ServerDB/CheckConnect.php", &CheckConnect, start },
    { "ServerDB/GetVersion.php", &GetVersion, start },
    { "GameDB/GetContentsBlockInfo.php", &GetContentsBlockInfo, start },
    { "GameDB/Server/GetServerMaintenance.php", &GetServerMaintenance, start },
    { "Utils/GetCurrTime.php", &GetCurrTime, start },
    { "UserDB/Coupon/IsCouponOn.php", &IsCouponOn, MayRepeat | ForAnybody },
    { "GameDB/Server/CanEnterContents.php", &CanEnterContents, MayRepeat },
    { "ServerDB/GetCafeLink.php", &GetCafeLink, MayRepeat | ForAnybody },
    { "GameDB/Notice/GetNoticeInfo.php", &GetNoticeInfo, MayRepeat | ForAnybody },
    { "GameDB/Server/GetLiveNotice.php", &GetLiveNotice, MayRepeat | ForAnybody },
};
}
