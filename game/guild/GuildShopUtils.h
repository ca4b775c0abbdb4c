#pragma once
#include "data/GuildTables.h"
#include "player/ServerManager.h"

class GuildShopBuyInfo : public ServerInfo {
public:
    int productId = 0;
    Saved<int> buyCount; // this week
    FIELDS(ServerInfo, productId, buyCount)
};
class GuildShopBuyInfoManager : public ServerManager<GuildShopBuyInfoManager, GuildShopBuyInfo, &GuildShopBuyInfo::productId> {};

// What members buy for the guild's coins, so much of each in a week.
namespace GuildShopUtils {
int GetRemainBuyCount(const MetaGuildShopInfo& row);
bool CanBuyProduct(const MetaGuildShopInfo& row, int count); // false, and the player knows why
bool BuyProduct(const MetaGuildShopInfo& row, int count);    // the same
std::vector<const MetaGuildShopInfo*> FindUseful();          // what is left of what helps everyone, the dearest first
const MetaGuildShopInfo* FindNext();                         // of these that he can pay; null: none
void InitGuildShopBuyInfos();
}
