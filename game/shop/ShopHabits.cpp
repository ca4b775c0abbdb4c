#include "data/ShopTables.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "shop/ShopUtils.h"

// A plain player takes what is free, and changes what he has earned elsewhere into tickets. Adverts and money stay out of it.
static const Habits::Fill exchange{ Habit::Shops,
    +[] {
        if (!ContentsLockUtils::CanEnterContents("MainUIButton_Shop"))
            return;
        for (const MetaProductInfo* row : MetaInfoManager::metaProductInfos) {
            const bool isExchange = row->shopType == ShopUtils::ShopTypeExchange && row->priceType == PriceType::ITEM;
            const bool canPay = row->priceType == PriceType::FREE || (isExchange && ItemUtils::HasItem(row->priceItemId, row->priceItemAmount));
            if (canPay && ShopUtils::ComputeBuyState(row) == BuyState::CanBuy && ShopUtils::IsRemainBuyCount(row))
                ShopUtils::BuyProduct(row, {});
        }
    } };
