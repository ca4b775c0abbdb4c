#include "player/ServerSaveUtils.h"
#include "data/JsonUtils.h"
#include "engine/DeveloperCommand.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "network/ConnectionScreens.h"
#include "network/NetworkAPI.h"
#include "network/NetworkHelper.h"
#include "player/PlayerInfo.h"
#include "player/ServerManager.h"
#include "player/UserUtils.h"
#include "start/ServerCheckInfo.h"

static const Fill saveOnHide{ updateServerInfos, +[] { ServerSaveUtils::UpdateServerInfos(); } };

namespace {
struct Request {
    std::string url_name;
    ServerSaveUtils::Save save;
};

struct SaveState {
    OrderedMap<Name, ServerTable*> tables; // in the order in which their managers were made
    std::function<DateTime()> stamp;       // notes the time of the save in the player's record and tells it
    bool isSaveable = false, isOfflineSaveUnlock = false;
    bool isUpdateInFlight = false, isLastAccepted = true, isHeld = false;
    std::optional<Request> pending;
    double quietSince = GameTime::RealSeconds(); // the last accepted save, the last message about its lack, or the beginning
    std::optional<double> silentSince;           // the first save without an answer since the last one that had any
    double askedSince = 0;                       // when the server was last asked to save, or to book
    bool isDiskFull = false, isWaitingForServer = false;
};

// Whether the rows are stored.
bool TakeReply(const std::string& url_name, const ServerSaveUtils::Save& save, const NetworkReturnObject& reply)
{
    constexpr int stored = 201;
    const auto log = [&](const char* what) {
        NetworkHelper::LogConnectionIssue(
            std::string("ServerSaveUtils.SendQueueTableUpdate.") + what, "url_name : " + url_name + "\nNRO : " + reply.ToString());
    };
    if (ServerSaveUtils::IsTokenAuthFailed(reply)) {
        log("TokenAuthFailed");
        if (save.onError)
            save.onError(reply);
        return false;
    }
    if (ServerSaveUtils::IsMaintenance(reply))
        return log("Maintenance"), false;
    if (ServerSaveUtils::IsBlockUser(reply))
        return log("BlockUser"), false;
    if (reply.isSuccess)
        PlayerManager::Instance()->TakeTime(JsonUtils::GetDateTime(reply.returnValue.IsObject() ? reply.returnValue : Json::EmptyObject(), "curr_server_time"));
    if (!reply.isSuccess || reply.code != stored)
        log("ResponseFailed");
    if (reply.code == stored && save.onSuccess)
        Loop::Guard("ServerSaveUtils", [&] { save.onSuccess(reply); });
    return reply.code == stored || reply.isSuccess;
}

// The request with all that has changed; empty when nothing has.
Json Collect(const Request& request)
{
    SaveState& state = State<SaveState>();
    const bool isStamped = request.save.isOfflineInfoSave && state.isOfflineSaveUnlock && state.stamp;
    const DateTime stampedAt = isStamped ? state.stamp() : DateTime();
    Json body = Json::EmptyObject();
    for (const auto& [name, table] : state.tables)
        if (Json changed = table->GetServerDatas())
            body.Set(name.Text(), std::move(changed));
    if (body.Count() == 0)
        return {};
    if (isStamped) {
        body.Set("isOfflineSave", 1);
        body.Set("lastSaveTime", stampedAt.Text());
    }
    const NetworkSession& session = State<NetworkSession>();
    body.Set("playerId", session.playerId);
    body.Set("token", session.token);
    body.Set("device_id", NetworkAPI::GetDeviceId());
    body.Set("version", NetworkAPI::GetVersion());
    body.Set("os", NetworkAPI::GetOS());
    body.Set("url_name", request.url_name);
    body.Set("language", LocalUtils::GetLanguageTypeToString());

    return body;
}

void End(const ServerSaveUtils::Save& save, bool isStored)
{
    if (save.onEnd)
        Loop::Guard("ServerSaveUtils", [&] { save.onEnd(isStored); });
}

void WatchForRefusals(bool isDiskFull)
{
    constexpr double patience = 600; // seconds; a full disk won't mend itself
    SaveState& state = State<SaveState>();
    const bool isNews = isDiskFull && !state.isDiskFull;
    const double now = GameTime::RealSeconds();
    state.isDiskFull = isDiskFull;
    if (!state.isLastAccepted && !isNews && now - state.quietSince < patience)
        return;
    state.quietSince = now;
    if (!state.isLastAccepted && !IsEndTold())
        ConfirmPopup::CreatePopup(isDiskFull ? "save_diskFull" : "save_refused").Forget();
}

// What got no answer goes out once the server is back. Else the next short gap, minutes later, would count as one with this.
Task<> SaveOnceBack()
{
    constexpr double pause = 20; // seconds
    bool& isWaiting = State<SaveState>().isWaitingForServer;
    if (std::exchange(isWaiting, true))
        co_return;
    do
        co_await GameTime::DelayReal(pause);
    while (!co_await NetworkAPI::IsConnectNetwork());
    isWaiting = false;
    ServerSaveUtils::UpdateServerInfos();
}

void WatchForSilence(bool isAnswered)
{
    constexpr double patience = 180; // seconds
    std::optional<double>& since = State<SaveState>().silentSince;
    const double now = GameTime::RealSeconds();
    since = isAnswered ? std::nullopt : std::optional(since.value_or(now));
    if (since && now - *since >= patience)
        connectionLost("ServerSaveUtils.SendQueueTableUpdate.ConnectFail");
    else if (since)
        SaveOnceBack().Forget();
}

// However a save ends, what wasn't stored is marked again before the next one is built.
Task<> Send(Request request)
{
    constexpr int diskFull = 507; // the server's
    SaveState& state = State<SaveState>();
    while (const Json body = Collect(request)) {
        state.isUpdateInFlight = true;
        state.askedSince = GameTime::RealSeconds();
        state.isLastAccepted = false;
        bool isDiskFull = false, isAnswered = true;
        co_await NetworkAPI::UpdateTableInfo(
            std::string(ServerSaveUtils::url_common), body,
            [&](const NetworkReturnObject& reply) {
                isDiskFull = reply.errorCode == diskFull;
                Loop::Guard("ServerSaveUtils", [&] { state.isLastAccepted = TakeReply(request.url_name, request.save, reply); });
            },
            [&] {
                NetworkHelper::LogConnectionIssue("ServerSaveUtils.SendQueueTableUpdate.ConnectFail", "url_name : " + request.url_name);
                isAnswered = false;
            },
            request.save.isIndicator);
        for (const auto& [name, table] : state.tables)
            table->SaveFinished(state.isLastAccepted);
        if (isAnswered)
            WatchForRefusals(isDiskFull);
        WatchForSilence(isAnswered);
        End(request.save, state.isLastAccepted); // whoever saves again because of it waits behind the others
        state.isUpdateInFlight = false;
        if (!state.pending || state.isHeld)
            co_return;
        request = *std::exchange(state.pending, std::nullopt);
    }
    End(request.save, true); // all had been stored before
}
}

static const Fill hold{ holdSaves,
    +[]() -> Task<SavesHeld> {
        SaveState& state = State<SaveState>();
        if (!state.isSaveable || State<NetworkSession>().playerId.empty())
            co_return SavesHeld::No;
        while (state.isHeld || state.isUpdateInFlight) {
            if (ServerSaveUtils::Hangs())
                co_return SavesHeld::Silence;
            co_await GameTime::NextFrame();
        }
        state.isHeld = true;
        state.askedSince = GameTime::RealSeconds();
        Send({ "Booking", {} }).Forget(); // goes on when nobody waits for it any more
        while (state.isUpdateInFlight && !ServerSaveUtils::Hangs())
            co_await GameTime::NextFrame();
        if (!state.isUpdateInFlight && !state.silentSince)
            co_return SavesHeld::Yes;
        releaseSaves();
        co_return SavesHeld::Silence;
    } };
static Task<> Release()
{
    co_await GameTime::NextFrame();
    SaveState& state = State<SaveState>();
    state.isHeld = false;
    if (state.pending && !state.isUpdateInFlight) // else it follows that one
        co_await Send(*std::exchange(state.pending, std::nullopt));
}
static const Fill release{ releaseSaves, +[] { Release().Forget(); } };

void ServerSaveUtils::UpdateServerInfos(std::string url_name, Save save)
{
    SaveState& state = State<SaveState>();
    if (!state.isSaveable)
        return End(save, false);
    if (State<NetworkSession>().playerId.empty())
        return Log::Error("UserID is empty"), End(save, false);
    Request request{ std::move(url_name), std::move(save) };
    if (state.isUpdateInFlight || state.isHeld) {
        if (state.pending && state.pending->save.onEnd) // the last one counts, and carries what the other would have
            request.save.onEnd = [replaced = std::move(state.pending->save.onEnd), own = std::move(request.save.onEnd)](bool isStored) {
                replaced(isStored);
                if (own)
                    own(isStored);
            };
        state.pending = std::move(request);
    } else
        Send(std::move(request)).Forget();
}

Task<> ServerSaveUtils::ShowIndicator()
{
    co_await showRequestIndicator();
    co_await GameTime::Until([] { return !IsUpdateInFlight() || Hangs(); });
    co_await hideRequestIndicator();
}

void ServerSaveUtils::AddTable(ServerTable& table) { State<SaveState>().tables[table.GetTableName()] = &table; }
void ServerSaveUtils::SetCallbackOfflineInfoSave(std::function<DateTime()> action) { State<SaveState>().stamp = std::move(action); }
bool ServerSaveUtils::IsSaveable() { return State<SaveState>().isSaveable; }
void ServerSaveUtils::SetSaveable(bool isSaveable) { State<SaveState>().isSaveable = isSaveable; }
bool ServerSaveUtils::IsOfflineSaveUnlock() { return State<SaveState>().isOfflineSaveUnlock; }
void ServerSaveUtils::SetOfflineSaveUnlock(bool isUnlocked) { State<SaveState>().isOfflineSaveUnlock = isUnlocked; }
bool ServerSaveUtils::IsUpdateInFlight() { return State<SaveState>().isUpdateInFlight; }
bool ServerSaveUtils::Hangs() { return GameTime::RealSeconds() - State<SaveState>().askedSince >= longestBusySign; }
bool ServerSaveUtils::IsIdle() { return !IsUpdateInFlight() && !State<SaveState>().isHeld && !State<SaveState>().pending; }
bool ServerSaveUtils::IsLastAccepted() { return State<SaveState>().isLastAccepted; }

bool ServerSaveUtils::IsMaintenance(const NetworkReturnObject& reply)
{
    if (reply.code != 300)
        return false;
    const Json& row = reply.returnValue[0];
    if (row.IsObject())
        TellAndQuit(ServerCheckInfo(row).maintenance_message, "ServerSaveUtils.Maintenance");
    return true;
}

bool ServerSaveUtils::IsBlockUser(const NetworkReturnObject& reply)
{
    if (reply.code != 301)
        return false;
    const Json& row = reply.returnValue[0];
    if (!row.IsObject() || !JsonUtils::GetBool(row, "isBlock"))
        return true;
    const DateTime end = JsonUtils::GetDateTime(row, "block_end_date");
    if (end > GameUtils::GetTime())
        TellAndQuit(Format(Text("blockUserDesc"), JsonUtils::GetString(row, "block_reason"), UserUtils::DaysOfBlock(end)), "ServerSaveUtils.BlockUser");
    return true;
}

bool ServerSaveUtils::IsTokenAuthFailed(const NetworkReturnObject& reply)
{
    const bool isRefused = !reply.isSuccess && reply.errorCode == 400;
    if (isRefused && !State<ServerContext>().IsMoving)
        TellAndQuit("tokenAuthFail", "ServerSaveUtils.TokenAuthFailed");
    return isRefused;
}

static const DeveloperCommand save{ "save", "[REASON]: saves what has changed",
    [](const Arguments& arguments) {
        if (!ServerSaveUtils::IsSaveable())
            throw std::runtime_error("nobody is signed in");
        ServerSaveUtils::UpdateServerInfos(arguments.Text(0, "ManualSave"));
    } };
