#pragma once
#include "engine/Task.h"
#include "player/ServerManager.h"

class BlockInfo : public ServerInfo {
public:
    std::string blockUserNickname;
    FIELDS(ServerInfo, blockUserNickname)
};
class BlockInfoManager : public ServerManager<BlockInfoManager, BlockInfo, &BlockInfo::blockUserNickname> {};

// Players of whom this one wants to hear nothing, by the names they have now.
namespace BlockUtils {
bool IsBlockUser(const std::string& nickname);
bool AddBlockUser(const std::string& nickname); // false: he was blocked already
Task<> RemoveBlockUser(std::string nickname);   // and says whether the server agreed
}
