#include "network/NetworkAPI.h"
#include "data/JsonUtils.h"
#include "engine/Device.h"
#include "engine/Guid.h"
#include "framework/GameUtils.h"
#include "framework/SaveUtils.h"
#include "network/RequestFields.h"
#include "network/ServerContext.h"

static const Fill signedIn{ currentPlayerId, +[] { return State<NetworkSession>().playerId; } };

std::string NetworkAPI::GetDeviceId() { return Device::Id(); }
std::string NetworkAPI::GetVersion() { return Device::Version(); }
int NetworkAPI::GetOS() { return 0; } // Android; the servers know no other

// --- start-up --------------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::GetContentsBlockInfos(const OnReply& onFinished)
{
    return Post("GameDB/GetContentsBlockInfo.php", { Os, Version, DeviceId }, onFinished, { .connectTrySecond = 4 });
}
Task<bool> NetworkAPI::GetChartFiles(const OnReply& onFinished) { return Post("ChartFiles/GetChartFiles.php", { Os, Version, DeviceId }, onFinished); }
Task<bool> NetworkAPI::DownloadGameData(std::string game_data_url, std::function<void(const std::string& bytes)> onSuccess)
{
    const HttpAnswer answer = co_await State<NetworkTransport>().send({ .url = game_data_url, .timeLimit = 30 });
    if (answer.IsSuccess())
        onSuccess(answer.body);
    co_return answer.IsSuccess();
}
Task<bool> NetworkAPI::GetVersion(const OnReply& onFinished)
{
    return Post("ServerDB/GetVersion.php", { DeviceId, Version, Os }, onFinished, { .connectTrySecond = 4 });
}
Task<bool> NetworkAPI::GetMaintenanceInfo(const OnReply& onFinished)
{
    return Post("GameDB/Server/GetServerMaintenance.php", { DeviceId, Version, Os }, onFinished);
}
Task<bool> NetworkAPI::GetServerTime(const OnReply& onFinished, const RequestOptions& options) { return Get("Utils/GetCurrTime.php", onFinished, options); }

static Task<DateTime> AskServerTime(double retrySecond, ClockAsker asker)
{
    RequestOptions options = asker == ClockAsker::Game ? NetworkHelper::unseen : RequestOptions();
    options.connectTrySecond = retrySecond;
    DateTime told;
    co_await NetworkAPI::GetServerTime(
        [&](const NetworkReturnObject& reply) {
            if (reply.isSuccess && reply.returnValue.IsObject())
                told = JsonUtils::GetDateTime(reply.returnValue, "currTime");
        },
        options);
    co_return told;
}
static const Fill clockSource{ askServerTime, &AskServerTime };

Task<bool> NetworkAPI::IsConnectNetwork()
{
    bool isConnected = false; // an empty reply is none
    co_await Get("ServerDB/CheckConnect.php", [&](const NetworkReturnObject& reply) { isConnected = reply.isSuccess; },
        { .onConnectFail = [] {}, .isShowIndicator = false, .connectTrySecond = 1 });
    co_return isConnected;
}
Task<bool> NetworkAPI::CanReachServer()
{
    co_await showRequestIndicator();
    const Task<bool> probe = IsConnectNetwork();
    co_await GameTime::Until([probe, since = GameTime::RealSeconds()] { return probe.IsDone() || GameTime::RealSeconds() - since >= longestBusySign; });
    co_await hideRequestIndicator();
    co_return probe.IsDone() && co_await probe;
}

// --- the account -----------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::GetUserInfo(
    const std::string& userId, const std::string& email, PlatformType platform, const std::string& idToken, const OnReply& onFinished)
{
    Log::Info("#### GetUserInfo");
    return Post("UserDB/GetUserInfo.php",
        { { "userId", userId }, { "email", email }, { "platform", platform }, { "country", EnumName(Device::Language()) }, DeviceId, Version, Os,
            { "idToken", idToken } },
        [onFinished](const NetworkReturnObject& reply) {
            if (reply.isSuccess)
                State<ServerContext>().ApplyBootstrap(reply.rawData);
            if (onFinished)
                onFinished(reply);
        });
}
Task<bool> NetworkAPI::ChangeUserAccount(
    const std::string& userId, const std::string& email, PlatformType platformType, const std::string& idToken, const OnReply& onFinished)
{
    return Post("UserDB/ChangeUserAccount.php",
        { PlayerId, { "userId", userId }, { "email", email }, { "platform", platformType }, DeviceId, Version, Os, { "domain", Device::PackageId() },
            { "idToken", idToken } },
        onFinished);
}
// By now the user is gone from the sign-in service, which could prove nothing any more: the session does.
Task<bool> NetworkAPI::DeleteUserAccount(const std::string& playerId, const std::string& userId, int token, const OnReply& onFinished)
{
    return Post("UserDB/DeleteUserAccount.php", { { "playerId", playerId }, { "userId", userId }, { "token", token } }, onFinished, { .onConnectFail = [] {} });
}
Task<bool> NetworkAPI::SetTosConfirm(const OnReply& onFinished)
{
    return NetworkHelper::SendQueue("UserDB/SetTosConfirm.php", Object({ PlayerId, DeviceId, Version, Os }), onFinished);
}

// --- the player's data -----------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::EnterServer(const OnReply& onFinished)
{
    return Post("GameDB/Server/EnterServer.php", { PlayerId, Token }, [onFinished](const NetworkReturnObject& reply) {
        const Json& entered = reply.returnValue;
        if (reply.isSuccess && entered)
            State<ServerContext>().SetShardSession(
                JsonUtils::GetString(entered, "shardSession"), JsonUtils::GetInt(entered, "serverId"), JsonUtils::GetInt(entered, "sessionEpoch"));
        if (onFinished)
            onFinished(reply);
    });
}

Task<bool> NetworkAPI::GetAllDatas()
{
    // Data of an earlier sign-in must not be taken for this player's.
    State<NetworkSession>().getTableData = {};
    co_await Post("GameDB/GetAllDatas.php", { PlayerId, DeviceId, Version, Os, ShardSession }, [](const NetworkReturnObject& reply) {
        const Json& tables = reply.returnValue["tableInfos"];
        if (!reply.isSuccess || !tables.IsObject() || !State<ServerContext>().VerifyGameDataContext(reply.rawData))
            return;
        AllDataReaders::ForEach([&](AllDataReader, auto read) { read(reply.returnValue); });
        State<NetworkSession>().getTableData = tables;
    });
    co_return State<NetworkSession>().getTableData.IsObject();
}

Task<bool> NetworkAPI::UpdateTableInfo(
    const std::string& url, const Json& sendData, const OnReply& onFinished, std::function<void()> onConnectFail, bool isIndicator)
{
    RequestOptions options = NetworkHelper::queued;
    options.onConnectFail = std::move(onConnectFail);
    options.isShowIndicator = isIndicator;
    return NetworkHelper::SendQueue(url, sendData, onFinished, std::move(options));
}

// --- moving to another game server -----------------------------------------------------------------------------------

// In the queue, so that a save raised meanwhile waits for the answer in place of reaching the old server.
static Task<bool> Move(std::string path, int targetServerId, std::string idempotencyKey, OnReply onFinished)
{
    using namespace NetworkAPI;
    State<ServerContext>().IsMoving = true;
    const bool isMoved = co_await NetworkHelper::SendQueue(
        std::move(path), Object({ PlayerId, Token, { "targetServerId", targetServerId }, { "idempotencyKey", idempotencyKey } }), onFinished, RequestOptions{});
    State<ServerContext>().IsMoving = false;
    co_return isMoved;
}
Task<bool> NetworkAPI::RequestServerMove(int targetServerId, const std::string& idempotencyKey, const OnReply& onFinished)
{
    return Move("UserDB/RequestServerMove.php", targetServerId, idempotencyKey, onFinished);
}
Task<bool> NetworkAPI::ChangeUserServerMove(int targetServerId, const std::string& idempotencyKey, const OnReply& onFinished)
{
    return Move("UserDB/ChangeUserServerMove.php", targetServerId, idempotencyKey, onFinished);
}

static OnReply EndHereAfter(OnReply onFinished)
{
    return [onFinished = std::move(onFinished)](const NetworkReturnObject& reply) {
        if (reply.isSuccess)
            State<ServerContext>().BeginMoveTermination();
        if (onFinished)
            onFinished(reply);
    };
}
Task<bool> NetworkAPI::ExecuteServerMove(int targetServerId, OnReply onFinished)
{
    co_await NetworkHelper::WaitForQueueIdle();
    co_return co_await RequestServerMove(targetServerId, NewGuid(), EndHereAfter(std::move(onFinished)));
}
Task<bool> NetworkAPI::ExecuteServerDataMove(int targetServerId, std::string idempotencyKey, OnReply onFinished)
{
    co_await NetworkHelper::WaitForQueueIdle();
    co_return co_await ChangeUserServerMove(targetServerId, idempotencyKey, EndHereAfter(std::move(onFinished)));
}
