#pragma once
#include "engine/Task.h"
#include "network/NetworkReturnObject.h"

// The static tables as the server hands them out: one enciphered archive, downloaded when its checksum changes and kept as a
// file for each table.
namespace ServerSaveUtils {
// Takes the server's description of the archive. True once all tables are in MetaInfoManager::GameData(). Whatever goes wrong,
// the player is told once, and `onTold` runs when he has read it.
Task<bool> OnSuccessGameDataInfo(NetworkReturnObject reply, std::function<void()> onTold = {});
Task<bool> RefreshGameData(std::function<void()> onTold = {}); // asks for that description first
void ForgetGameData();                                         // the next description is a new one
}
