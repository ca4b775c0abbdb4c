#include "guild/GuildShopUtils.h"
#include "displays/ToastPopupWithImage.h"
#include "framework/ToastPopup.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include "player/RewardUtils.h"

SERVER_TABLE(GuildShopBuyInfoManager)
static const WeeklyResets::Fill newWeek{ WeeklyReset::GuildShop, &GuildShopUtils::InitGuildShopBuyInfos };

int GuildShopUtils::GetRemainBuyCount(const MetaGuildShopInfo& row)
{
    const GuildShopBuyInfo* record = GuildShopBuyInfoManager::Instance()->Find(row.id);
    return row.maxBuyAmount - (record ? record->buyCount.Get() : 0);
}

bool GuildShopUtils::CanBuyProduct(const MetaGuildShopInfo& row, int count)
{
    if (count < 1 || GetRemainBuyCount(row) < count)
        return ToastPopup::CreatePopup("cantMoreGuildShopProduct").Forget(), false;
    if (!ItemUtils::HasItem(row.priceId, row.priceAmount * count))
        return ToastPopupWithImage::CreatePopupWithLackMsg(row.priceId).Forget(), false;
    return true;
}

bool GuildShopUtils::BuyProduct(const MetaGuildShopInfo& row, int count)
{
    if (!CanBuyProduct(row, count))
        return false;
    ItemUtils::AddItemWithEvent(row.priceId, -row.priceAmount * count);
    GuildShopBuyInfoManager::Instance()->FindOrAdd(row.id).buyCount += count;
    RewardUtils::Give({ { row.itemId, row.itemAmount * count } }, "GuildShopBuy");
    return true;
}

void GuildShopUtils::InitGuildShopBuyInfos()
{
    for (const auto& [key, record] : GuildShopBuyInfoManager::Instance()->CurrServerInfos())
        record->buyCount = 0;
}
