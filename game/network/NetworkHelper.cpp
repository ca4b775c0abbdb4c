#include "network/NetworkHelper.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "engine/Guid.h"
#include "engine/Loop.h"
#include "engine/Maps.h"
#include "engine/StartOptions.h"
#include "framework/SaveUtils.h"
#include "network/LocalServer.h"
#include "network/OsCrypto.h"
#include "network/ServerContext.h"
#include "network/ServerOperator.h"
#include <chrono>
#include <cmath>
#include <deque>

namespace {
constexpr int MAX_TRY_COUNT = 3;
constexpr double longestAttempt = 60; // seconds

struct NetworkRequest {
    std::string url;
    Json sendData;
    OnReply onFinished;
    RequestOptions options;
    Completion<bool> result;
};
struct NetworkQueue {
    std::deque<NetworkRequest> networkQueue;
    bool isProcessingQueue = false;
};

// How the last attempts ended. Never what was sent or answered: that holds tokens.
struct ConnectionLog {
    std::deque<std::string> lines;
    void Add(std::string line)
    {
        lines.push_back(std::move(line));
        if (lines.size() > 50)
            lines.pop_front();
    }
};
const DeveloperCommand traffic{ "traffic", "the last requests, how they ended and how long they took",
    [](const Arguments&) {
        std::string text;
        for (const std::string& line : State<ConnectionLog>().lines)
            text.append(text.empty() ? "" : "\n").append(line);
        return text;
    } };

// --- one attempt -----------------------------------------------------------------------------------------------------

enum class EmptyReply { IsSuccess, IsFailure };

struct Attempt {
    std::optional<NetworkReturnObject> reply;
    std::string failure; // none and no reply either: an empty one
};

Attempt Read(const HttpAnswer& answer, EmptyReply emptyReply)
{
    switch (answer.end) {
    case HttpAnswer::End::TimedOut: return { .failure = "TimeOut" };
    case HttpAnswer::End::Aborted: return { .failure = "Aborted" };
    case HttpAnswer::End::Failed: return { .failure = answer.error.empty() ? "Error" : "Error: " + answer.error };
    case HttpAnswer::End::Finished: break;
    }
    if (!answer.IsSuccess())
        return { .failure = Format("HTTP Status Error: {0} {1}", answer.status, answer.statusText) };
    if (answer.body.empty())
        return { .failure = emptyReply == EmptyReply::IsFailure ? "Empty reply" : "" };
    try {
        return { .reply = NetworkReturnObject(NetworkHelper::DecodeServerData(answer.body)) };
    } catch (const std::exception& error) {
        return { .failure = error.what() };
    }
}

std::string Summary(const Attempt& attempt)
{
    if (!attempt.reply)
        return attempt.failure.empty() ? "Empty reply" : attempt.failure;
    return Format(attempt.reply->isSuccess ? "success, code {0}" : "refused, code {0}, error {1}", attempt.reply->code, attempt.reply->errorCode);
}

bool IsLocalServerUrl(std::string_view baseUrl) { return baseUrl.starts_with("http://127.0.0.1/") || baseUrl.starts_with("http://localhost/"); }

// Throws for an address that is none.
Completion<HttpAnswer> Send(const std::string& url, const std::string& data, const std::string& key = "", double timeLimit = longestAttempt)
{
    ServerOperator::KeepTime();
    const std::string baseUrl = NetworkHelper::ResolveBaseUrl(url);
    return State<NetworkTransport>().send({ .url = baseUrl + url,
        .field = data.empty() ? "" : "data",
        .value = data,
        .key = key,
        .timeLimit = timeLimit,
        .keepsConnection = !IsLocalServerUrl(baseUrl) });
}

// --- all attempts ----------------------------------------------------------------------------------------------------

// When the caller's part fails, the server has done its own: another request would do it twice.
void Tell(const OnReply& onFinished, const NetworkReturnObject& reply, const std::string& url)
{
    try {
        if (onFinished)
            onFinished(reply);
    } catch (const std::exception& error) {
        Log::Error(Format("[NetworkHelper] Response callback failed without an HTTP retry. requestUrl={0}, error={1}", url, error.what()));
        throw;
    }
}

struct HeldSaves {
    const bool areHeld;
    ~HeldSaves()
    {
        if (areHeld)
            releaseSaves();
    }
};

// How one attempt ends.
Task<Attempt> Outcome(std::string url, Completion<HttpAnswer> answer, EmptyReply emptyReply)
{
    const auto start = std::chrono::steady_clock::now(); // the game's clock may stand still meanwhile
    const Attempt attempt = Read(co_await answer, emptyReply);
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
    State<ConnectionLog>().Add(Format("{0}: {1}, {2:F1} ms", url, Summary(attempt), took.count()));
    co_return attempt;
}

// Before the next attempt. While the program ends, its last save waits for a booked request.
Task<> Pause(double seconds, bool areSavesHeld)
{
    co_await GameTime::Until([since = GameTime::RealSeconds(), seconds, areSavesHeld] {
        constexpr double atEnd = 0.5;
        const double passed = GameTime::RealSeconds() - since;
        return passed >= seconds || (areSavesHeld && Loop::IsEnding() && passed >= atEnd);
    });
}

Task<bool> SendInTries(std::string url, Json sendData, OnReply onFinished, RequestOptions options, EmptyReply emptyReply)
{
    if (NetworkHelper::IsBlockedByMoveTermination(url))
        co_return false;
    const std::string data = sendData ? NetworkHelper::EncodeServerData(sendData) : "", key = sendData ? NewGuid() : "";
    if (options.isBooked && options.isShowIndicator)
        co_await showRequestIndicator();
    const SavesHeld held = options.isBooked && holdSaves ? co_await holdSaves() : SavesHeld::No;
    if (held == SavesHeld::Silence) {
        if (options.isShowIndicator) {
            co_await hideRequestIndicator();
            connectionMissing();
        }
        co_return false;
    }
    const HeldSaves saves{ held == SavesHeld::Yes };
    const double since = GameTime::RealSeconds();
    const auto left = [&] { return options.longestWait - (GameTime::RealSeconds() - since); };
    const auto send = [&] { return Send(url, data, key, std::min(longestAttempt, left())); };
    const Completion<HttpAnswer> first = send();
    if (!options.isBooked && options.isShowIndicator)
        co_await showRequestIndicator();

    Attempt attempt = co_await Outcome(url, first, emptyReply);
    bool isBlocked = false;
    // The last save is tried again for as long as the program waits for it.
    for (int tryCount = options.tryCount + 1; !attempt.failure.empty() && (options.isPatient || tryCount < MAX_TRY_COUNT || Loop::IsEnding()); tryCount++) {
        if (left() <= options.connectTrySecond)
            break;
        co_await Pause(options.connectTrySecond, saves.areHeld);
        isBlocked = NetworkHelper::IsBlockedByMoveTermination(url);
        if (isBlocked)
            break;
        attempt = co_await Outcome(url, send(), emptyReply);
    }
    if (options.isShowIndicator)
        co_await hideRequestIndicator();

    if (!attempt.failure.empty() && !isBlocked && !State<StartOptions>().isOffline) { // who plays without a server has none to lose
        if (options.onConnectFail)
            options.onConnectFail();
        else {
            GameTime::SetScale(0);
            connectionLost("NetworkHelper.ConnectFailPopup");
            // Nobody knows whether the server has booked it, and a save from before would undo that. So there is none until the server has told.
            while (saves.areHeld && !attempt.failure.empty()) {
                co_await Pause(INFINITY, true);
                attempt = co_await Outcome(url, Send(url, data, key), emptyReply);
            }
        }
    }
    if (attempt.reply)
        Tell(onFinished, *attempt.reply, url);
    co_return attempt.reply ? attempt.reply->isSuccess : attempt.failure.empty();
}

// One request after the other. Whatever becomes of one, the next has its turn.
Task<> Drain()
{
    NetworkQueue& queue = State<NetworkQueue>();
    queue.isProcessingQueue = true;
    for (bool hasWaited = false; !queue.networkQueue.empty(); hasWaited = true) {
        NetworkRequest request = std::move(queue.networkQueue.front());
        queue.networkQueue.pop_front();
        if (hasWaited)
            request.options.isShowIndicator = false;
        bool isSuccess = false;
        try {
            isSuccess = co_await SendInTries(request.url, request.sendData, request.onFinished, request.options, EmptyReply::IsFailure);
        } catch (...) {
            Loop::LogCaught("NetworkHelper.SendQueue");
        }
        request.result.TryComplete(isSuccess);
    }
    queue.isProcessingQueue = false;
}

Task<bool> ResultOf(Completion<bool> result) { co_return co_await result; }
}

Task<bool> NetworkHelper::SendRequest(std::string url, Json sendData, OnReply onFinished, RequestOptions options)
{
    // What the server has booked is in its answer. Under the same key it tells it once more.
    const EmptyReply emptyReply = options.isBooked ? EmptyReply::IsFailure : EmptyReply::IsSuccess;
    return SendInTries(std::move(url), std::move(sendData), std::move(onFinished), std::move(options), emptyReply);
}

Task<bool> NetworkHelper::SendRequestNotCrypto(std::string url, Json sendData, OnReply onFinished)
{
    if (IsBlockedByMoveTermination(url))
        co_return false;
    const HttpAnswer answer = co_await Send(url, sendData ? sendData.Text() : "");
    if (!answer.IsSuccess() || answer.body.empty())
        co_return answer.IsSuccess();
    bool isSuccess = false;
    Loop::Guard("NetworkHelper.SendRequestNotCrypto", [&] {
        const NetworkReturnObject reply(Json::Parse(answer.body));
        if (onFinished)
            onFinished(reply);
        isSuccess = reply.isSuccess;
    });
    co_return isSuccess;
}

Task<bool> NetworkHelper::SendQueue(std::string url, Json sendData, OnReply onFinished, RequestOptions options)
{
    NetworkQueue& queue = State<NetworkQueue>();
    const Completion<bool> result;
    queue.networkQueue.push_back({ std::move(url), std::move(sendData), std::move(onFinished), std::move(options), result });
    if (!queue.isProcessingQueue)
        Drain().Forget();
    return ResultOf(result);
}
bool NetworkHelper::IsQueueIdle() { return State<NetworkQueue>().networkQueue.empty() && !State<NetworkQueue>().isProcessingQueue; }
Task<> NetworkHelper::WaitForQueueIdle() { co_await GameTime::Until(&IsQueueIdle); }

std::string NetworkHelper::EncodeServerData(const Json& value) { return Ostrelle::OsCrypto::EncryptData(value.Text()); }
Json NetworkHelper::DecodeServerData(std::string_view text) { return Json::Parse(Ostrelle::OsCrypto::DecryptData(text)); }

NetworkTransport::NetworkTransport()
    : send([](HttpRequest request) {
          if (!State<StartOptions>().isOffline)
              return Http::Send(std::move(request));
          Completion<HttpAnswer> answer;
          answer.TryComplete({ .error = "there is no server" });
          return answer;
      })
{
}

// --- addresses -------------------------------------------------------------------------------------------------------

namespace {
std::string WithSlash(std::string url) { return url.ends_with('/') ? url : url + '/'; }

struct ServerUrls {
    OrderedMap<std::string, std::string> serverUrl; // by key
    ServerUrls()
    {
        const std::string& given = State<StartOptions>().server;
        serverUrl[std::string(NetworkHelper::GlobalRealServerKey)] = WithSlash(given.empty() ? LocalServer::baseUrl : given);
    }
};
}

std::vector<std::string> NetworkHelper::GetServerUrlKeys()
{
    std::vector<std::string> keys;
    for (const auto& [key, url] : State<ServerUrls>().serverUrl)
        keys.push_back(key);
    return keys;
}
std::string NetworkHelper::GetServerUrlKey()
{
    std::string key = SaveUtils::Get(SaveKeyServerUrl, std::string(GlobalRealServerKey));
    if (!State<ServerUrls>().serverUrl.Contains(key)) {
        key = GlobalRealServerKey;
        SaveUtils::Set(SaveKeyServerUrl, key);
    }
    Log::InfoOnce("### GetServerUrlKey : " + key);
    return key;
}
void NetworkHelper::SetServerUrl(std::string_view key)
{
    if (State<ServerUrls>().serverUrl.Contains(std::string(key)))
        SaveUtils::Set(SaveKeyServerUrl, std::string(key));
}
std::string NetworkHelper::GetServerUrl() { return *State<ServerUrls>().serverUrl.Find(GetServerUrlKey()); }
bool NetworkHelper::IsKorServer() { return GetServerUrlKey() == KorServerKey; }

bool NetworkHelper::IsGlobalRoute(std::string_view url) { return url.starts_with("UserDB/") || url.starts_with("Authenticate/"); }
std::string NetworkHelper::GetGlobalAuthUrl() { return GetServerUrl(); }
std::string NetworkHelper::GetGameBaseUrl()
{
    const std::string usual = GetServerUrl();
    const ServerContext& context = State<ServerContext>();
    if (IsLocalServerUrl(usual) || !context.HasBootstrap || context.CurrentServerId <= 0)
        return usual;
    const GameServerInfo* server = context.FindServer(context.CurrentServerId);
    return server && !server->serverUrl.empty() ? WithSlash(server->serverUrl) : usual;
}
std::string NetworkHelper::ResolveBaseUrl(std::string_view url) { return IsGlobalRoute(url) ? GetGlobalAuthUrl() : GetGameBaseUrl(); }
bool NetworkHelper::IsBlockedByMoveTermination(std::string_view url) { return State<ServerContext>().MoveTerminationActive && !IsGlobalRoute(url); }

void NetworkHelper::QuitWithConnectionLog(std::string_view source)
{
    LogConnectionIssue(source, "the program ends");
    Loop::Quit();
}
void NetworkHelper::LogConnectionIssue(std::string_view source, std::string_view message)
{
    State<ConnectionLog>().Add(std::string(source).append(": ").append(message));
}
