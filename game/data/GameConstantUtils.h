#pragma once
#include "data/ConstantTables.h"
#include "engine/Context.h"

// The constants of the game and of guilds, and what the server says of the program at the start.
namespace GameConstantUtils {
struct ServerValues {
    std::string Version; // of the store; empty until the server has said it
    bool isiOSCouponOn = true;
    bool isWebShop = true;
};
inline ServerValues& FromServer() { return State<ServerValues>(); }

inline const MetaGameConstantInfo& ConstantInfo() { return *MetaInfoManager::metaGameConstantInfo; }
inline const MetaGuildConstantInfo& GuildConstantInfo() { return *MetaInfoManager::metaGuildConstantInfo; }

// Of the store that this program was published in.
const std::string& GetStoreLink();
const std::string& GetStoreReviewLink();
}
