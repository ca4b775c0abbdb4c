#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Http.h"
#include "network/NetworkReturnObject.h"
#include <cmath>
#include <string>
#include <string_view>

// What the player sees of the connection. A program without a screen leaves these empty.
inline FeatureCall<Task<>()> showRequestIndicator{ "showRequestIndicator" }; // every showing has its hiding
inline FeatureCall<Task<>()> hideRequestIndicator{ "hideRequestIndicator" };
inline FeatureCall<void(std::string source)> connectionLost{ "connectionLost" }; // a message that ends the program
inline FeatureCall<void()> connectionMissing{ "connectionMissing" };             // a word to the player, who plays on

// A server that neither answers nor refuses is given up after minutes. The player isn't kept from everything for so long.
inline constexpr double longestBusySign = 15; // seconds

// Around a request with `isBooked`.
enum class SavesHeld { No, Yes, Silence };                      // No: nobody plays yet. Silence: no answer came, and nothing may be booked
inline FeatureCall<Task<SavesHeld>()> holdSaves{ "holdSaves" }; // saves all that has changed, and no more from then on
inline FeatureCall<void()> releaseSaves{ "releaseSaves" };      // from the next frame on: by then the answer has gone into the records

struct RequestOptions {
    std::function<void()> onConnectFail; // in place of the message that ends the program
    bool isShowIndicator = true;         // the busy sign, which takes every touch: not for what the clock asks instead of the player
    double connectTrySecond = 30;        // between two attempts, in real seconds
    int tryCount = 0;                    // attempts that count as made
    bool isPatient = false;              // tried again however often, until `longestWait` is over
    double longestWait = INFINITY;       // real seconds for all attempts together
    // The server pays out or takes something by itself. It counts with the saved amounts, so all is saved before; and the next save waits for
    // the answer, as the amounts from before would undo what was booked.
    bool isBooked = false;
};

// The one road from the game to its server. Each request of a feature is an operation in NetworkAPI.h, which sends it here.
//
// An attempt fails when there is no answer within 60 s, an error in place of one, or one that can't be read. After the third
// `onConnectFail` runs or, without it, the game stands still behind a message that ends the program. `onFinished` gets every
// reply, also a refusal. The task gives true for a success, and fails when `onFinished` does.
namespace NetworkHelper {
// For what the clock or the fight asks, not the player: no busy sign, and no message when nobody answers. The saves tell him when the server stays away.
inline const RequestOptions unseen{ .onConnectFail = [] {}, .isShowIndicator = false };
// For what the player wants to look at, or can simply ask for again: tried again at once, and given up with a word. The game goes on.
inline const RequestOptions casual{ .onConnectFail = [] { connectionMissing(); }, .connectTrySecond = 0.1, .longestWait = longestBusySign };
// The same without the busy sign. What he has written goes out like this, too: the tap that ended it still means something, and the sign would take it.
inline const RequestOptions inPassing{
    .onConnectFail = [] { connectionMissing(); }, .isShowIndicator = false, .connectTrySecond = 0.1, .longestWait = longestBusySign
};

// `sendData` is an object, whose members keep their order; without one it is a GET.
Task<bool> SendRequest(std::string url, Json sendData = {}, OnReply onFinished = {}, RequestOptions options = {});
// Plain text both ways, and one attempt that nobody hears of when it fails.
Task<bool> SendRequestNotCrypto(std::string url, Json sendData = {}, OnReply onFinished = {});

// Saves go one after the other, in the order of the calls, and an empty reply is a failed attempt. A request that had to wait
// for others shows no indicator.
inline const RequestOptions queued{ .isShowIndicator = false, .connectTrySecond = 0.1 };
Task<bool> SendQueue(std::string url, Json sendData, OnReply onFinished = {}, RequestOptions options = queued);
bool IsQueueIdle();
Task<> WaitForQueueIdle();

// The form in which requests and replies travel. Reading throws what was made with another key or is no JSON.
std::string EncodeServerData(const Json& value);
Json DecodeServerData(std::string_view text);

// Accounts are kept at one address for all servers, the game at that of the player's own. Both end with "/".
std::string ResolveBaseUrl(std::string_view url);
std::string GetGlobalAuthUrl();
std::string GetGameBaseUrl();
bool IsGlobalRoute(std::string_view url);
bool IsBlockedByMoveTermination(std::string_view url);

// The address for all servers is chosen by a key, which the device keeps.
inline constexpr std::string_view SaveKeyServerUrl = "ServerUrl", GlobalRealServerKey = "globalRealServer", KorServerKey = "kor", GlobalServer1Key = "kor_real",
                                  TestServerKey = "TestServer", LocalServerKey = "localServer";
std::vector<std::string> GetServerUrlKeys(); // all that there are
std::string GetServerUrlKey();               // the chosen one
void SetServerUrl(std::string_view key);     // an unknown one changes nothing
std::string GetServerUrl();
bool IsKorServer();

// `source` names the place for `do traffic`.
void QuitWithConnectionLog(std::string_view source);
void LogConnectionIssue(std::string_view source, std::string_view message);
}

// How requests leave the program. Whoever plays offline reaches nobody, though a server may be running. A test puts its own server here.
struct NetworkTransport {
    NetworkTransport();
    std::function<Completion<HttpAnswer>(HttpRequest)> send;
};
