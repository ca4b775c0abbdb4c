#include "guild/GuildShopUtils.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/FirstOf.h"
#include "framework/ToastPopup.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include "player/RewardUtils.h"
#include <algorithm>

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

std::vector<const MetaGuildShopInfo*> GuildShopUtils::FindUseful()
{
    std::vector<const MetaGuildShopInfo*> rows(MetaInfoManager::metaGuildShopInfos.begin(), MetaInfoManager::metaGuildShopInfos.end());
    std::erase_if(rows, [](const auto* row) { // who wants to choose a dungeon or to swap levels knows that himself
        return GetRemainBuyCount(*row) < 1 || row->itemId == ItemUtils::ITEM_ID_ALL_ENTER_TICKET || row->itemId == ItemUtils::ITEM_ID_ALTER_LEVEL_CHANGE_TICKET;
    });
    std::ranges::stable_sort(rows, std::greater(), &MetaGuildShopInfo::priceAmount);
    return rows;
}

const MetaGuildShopInfo* GuildShopUtils::FindNext()
{
    return FirstOf(FindUseful(), [](const auto* row) { return ItemUtils::HasItem(row->priceId, row->priceAmount); });
}

void GuildShopUtils::InitGuildShopBuyInfos()
{
    for (const auto& [key, record] : GuildShopBuyInfoManager::Instance()->CurrServerInfos())
        record->buyCount = 0;
}
