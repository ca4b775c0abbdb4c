#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Fields.h"
#include "network/NetworkHelper.h"

inline FeatureCall<std::string()> accountNickname{ "accountNickname" }; // of the account that is signed in

// Who is signed in: State<NetworkSession>().playerId
struct NetworkSession {
    std::string playerId; // empty before
    int token = 0;
    Json getTableData; // the player's tables by name, from the last good GetAllDatas
};

// What an account signs in with.
NAMED_ENUM(PlatformType, Google, Apple, Facebook, Guest, NotLogin)

// Who takes something of the player's data beside the tables. A member that is missing there reads as an empty list.
enum class AllDataReader { Hideout, Artifacts, Count };
using AllDataReaders = FeatureCalls<AllDataReader, void(const Json& returnValue)>;

// The requests of the game, an operation for each. These are start-up, account and saves; the features' stand in
// SocialRequests.h, EventRequests.h, GuildRequests.h, RankRequests.h and GrowthRequests.h.
//
// `onFinished` gets the reply, also a refusal, and the task gives true for a success. An operation that takes RequestOptions
// leaves indicator and lost connection to the caller.
namespace NetworkAPI {
Task<bool> GetContentsBlockInfos(const OnReply& onFinished = {});
Task<bool> GetChartFiles(const OnReply& onFinished = {}); // where the game's tables lie, and their checksum
Task<bool> DownloadGameData(std::string game_data_url, std::function<void(const std::string& bytes)> onSuccess);
Task<bool> GetVersion(const OnReply& onFinished); // which version of the client the server asks for
Task<bool> GetMaintenanceInfo(const OnReply& onFinished = {});
Task<bool> GetServerTime(const OnReply& onFinished = {}, const RequestOptions& options = {});
Task<bool> IsConnectNetwork(); // whether the server can be reached; shows nothing
Task<bool> CanReachServer();   // the same for a player who waits for it, behind the busy sign

// `idToken` comes fresh from the sign-in service and proves that the caller is that user.
Task<bool> GetUserInfo(const std::string& userId, const std::string& email, PlatformType platform, const std::string& idToken, const OnReply& onFinished = {});
Task<bool> ChangeUserAccount(
    const std::string& userId, const std::string& email, PlatformType platformType, const std::string& idToken, const OnReply& onFinished = {});
// Of a session that may be over; without an answer: false.
Task<bool> DeleteUserAccount(const std::string& playerId, const std::string& userId, int token, const OnReply& onFinished = {});
Task<bool> SetTosConfirm(const OnReply& onFinished = {});

Task<bool> EnterServer(const OnReply& onFinished = {});
// True only when the data has come whole and from the present session. Otherwise there is none, and nothing may be saved.
Task<bool> GetAllDatas();
// Waits its turn among the saves.
Task<bool> UpdateTableInfo(
    const std::string& url, const Json& sendData, const OnReply& onFinished = {}, std::function<void()> onConnectFail = {}, bool isIndicator = false);

// Moves the player to another game server, once all saves have arrived; later ones wait for the answer. After a success
// nothing reaches the old server any more, and the program has to end. A second try of one move needs the same key.
Task<bool> ExecuteServerMove(int targetServerId, OnReply onFinished = {});
Task<bool> ExecuteServerDataMove(int targetServerId, std::string idempotencyKey, OnReply onFinished = {});
Task<bool> RequestServerMove(int targetServerId, const std::string& idempotencyKey, const OnReply& onFinished = {});
Task<bool> ChangeUserServerMove(int targetServerId, const std::string& idempotencyKey, const OnReply& onFinished = {});

// What requests say of this program.
std::string GetDeviceId();
std::string GetVersion();
int GetOS();
}
