#pragma once
#include "data/ItemTables.h"
#include "data/MetaInfoManager.h"
#include "engine/Guid.h"
#include "network/NetworkAPI.h"
#include "network/RequestFields.h"
#include "network/ServerContext.h"
#include "server/Server.h"
#include "tests/network/TestServer.h"
#include <algorithm>
#include <filesystem>

// A guest and his game server in one process: what the client's own requests send, the server answers.
struct TestPlayer : TestServer {
    // In the machine's memory, where there is such a folder: tests kill the program, never the machine, and a disk would hold up each save.
    static std::filesystem::path Folder() { return std::filesystem::is_directory("/dev/shm") ? "/dev/shm" : std::filesystem::temp_directory_path(); }
    std::string file = Folder() / ("players-" + NewGuid() + ".db");
    std::int64_t utc = 1'767'225'600'000; // 2026-01-01, 9 o'clock in Korea
    std::vector<std::string> log;
    std::optional<GameServer::Server> server;
    Json user;

    TestPlayer()
    {
        MetaInfoManager::LoadContent();
        State<NetworkTransport>().send = [this](HttpRequest request) {
            Completion<HttpAnswer> answer;
            answer.TryComplete(Deliver(request));
            return answer;
        };
        Restart();
        server->Operate("setting inventedPlayers 0");
        user = SignUp();
        SignIn();
    }
    ~TestPlayer()
    {
        server.reset();
        for (const char* ending : { "", "-wal", "-shm" })
            std::filesystem::remove(file + ending);
    }
    void Restart()
    {
        server.reset();
        server.emplace(GameServer::Server::Options{ .file = file,
            .address = "http://127.0.0.1:24710",
            .utc = [this] { return utc; },
            .log = [this](const std::string& line) { log.push_back(line); } });
    }

    Json Service(const std::string& operation, const Json& fields)
    {
        return Json::Parse(server->AskSignIn("/identitytoolkit.googleapis.com/v1/accounts:" + operation, "local", fields).body);
    }
    Json SignUp() { return Service("signUp", Json::EmptyObject()); }
    bool SignIn(std::string idToken = {})
    {
        idToken = idToken.empty() ? user["idToken"].String() : idToken;
        bool isSuccess = false;
        NetworkAPI::GetUserInfo(user["localId"].String(), "", PlatformType::Guest, idToken, [&](const NetworkReturnObject& reply) {
            isSuccess = reply.isSuccess;
            if (!isSuccess)
                return;
            State<NetworkSession>().playerId = reply.returnValue[0]["user_account_id"].String();
            State<NetworkSession>().token = static_cast<int>(reply.returnValue[0]["token"].Integer());
        }).Forget();
        if (isSuccess)
            NetworkAPI::EnterServer().Forget();
        return isSuccess;
    }
    bool Load() { return NetworkAPI::GetAllDatas().await_resume(); }
    // Into his purse. What costs something is refused to a player who can't pay for it.
    void SetPurse(Name item, double amount)
    {
        const auto& items = MetaInfoManager::metaItemInfos;
        const auto row = std::ranges::find(items, item, &MetaItemInfo::dataId);
        const Json purse = item == "item_dia" ? Json::Object{ { "dia", amount } } : Json::Object{ { "itemId", (*row)->id }, { "itemAmount", amount } };
        server->Operate("rows " + State<NetworkSession>().playerId + (item == "item_dia" ? " User_PlayerInfo " : " User_ItemInfo ") + purse.Text());
    }
    Json Rows(const char* table) { return Load() ? State<NetworkSession>().getTableData[table]["returnValue"] : Json(); }

    // With the fields that nearly all requests have.
    NetworkReturnObject Ask(const std::string& path, const Json::Object& fields = {})
    {
        using namespace NetworkAPI;
        Json all = Object({ PlayerId, Token, Os, Version, DeviceId });
        for (const auto& [name, value] : fields)
            all.Set(name, value);
        NetworkReturnObject reply;
        const Task<bool> asked = NetworkHelper::SendRequest(path, all, [&](const NetworkReturnObject& told) { reply = told; });
        if (!asked.IsDone())
            Advance(70); // all its tries
        return reply;
    }
    NetworkReturnObject Save(const char* table, const char* rows)
    {
        return Ask("GameDB/UpdateAllDatas.php", { { table, Json::Object{ { "serverData", Json::Parse(rows) } } } });
    }

private:
    HttpAnswer Deliver(const HttpRequest& request)
    {
        const GameServer::Server::Answer answer = server->Ask(request.url.substr(request.url.find('/', 7)), request.value, request.key);
        if (answer.isLost)
            return { .error = "the connection broke" };
        return { .end = HttpAnswer::End::Finished, .status = answer.status, .body = answer.body };
    }
};
