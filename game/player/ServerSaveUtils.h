#pragma once
#include "engine/DateTime.h"
#include "engine/Task.h"
#include "network/NetworkReturnObject.h"
#include <functional>
#include <string>

class ServerTable;

// Saves the player's whole state: one request with the rows of all records that have changed since the last accepted save.
// One save is under way at a time and one more may wait; it is built when it is sent, so it carries everything up to then.
// What a save that isn't accepted carried goes with the next one, so one failure is no reason to disturb the player. He is told of
// refusals after each ten minutes without an accepted save, of a full disk at once. After three minutes without any answer the game
// ends; until then whoever waits for a save (`onEnd`) says what became of it.
namespace ServerSaveUtils {
inline constexpr std::string_view url_common = "GameDB/UpdateAllDatas.php"; // also the reason when nobody gives one

struct Save {
    OnReply onSuccess = {};                        // only when the save was stored
    OnReply onError = {};                          // only when the sign-in was refused
    std::function<void(bool isStored)> onEnd = {}; // however it ends; for one that a later save replaces, with that
    bool isOfflineInfoSave = true;                 // stamps the time of the save, from which an absence counts
    bool isIndicator = false;                      // until it ends, for who must not play on meanwhile
};
void UpdateServerInfos(std::string url_name, Save save); // the first names what was done: "StageClear"
inline void UpdateServerInfos(std::string url_name = std::string(url_common)) { UpdateServerInfos(std::move(url_name), Save{}); }

// The busy sign, while the save is under way that the player has just asked for. When the server hangs he plays on, and hears the end later.
Task<> ShowIndicator();

void AddTable(ServerTable& table); // a new object for a table replaces the old one
// Notes the time of a save in the player's record and answers it.
void SetCallbackOfflineInfoSave(std::function<DateTime()> action);

bool IsSaveable(); // nothing is saved before the player's data are loaded
void SetSaveable(bool isSaveable);
bool IsOfflineSaveUnlock(); // saves are stamped from now on
void SetOfflineSaveUnlock(bool isUnlocked);
bool IsUpdateInFlight();
bool Hangs();          // the one under way has had no answer for as long as anybody is kept behind the busy sign
bool IsIdle();         // none under way and none waiting
bool IsLastAccepted(); // also when there was none

// Replies that end the game: each shows its message, whose confirmation quits.
bool IsMaintenance(const NetworkReturnObject& reply);
bool IsBlockUser(const NetworkReturnObject& reply);
bool IsTokenAuthFailed(const NetworkReturnObject& reply);
}
