#include "shop/ShopUtils.h"
#include "battle/StageUtils.h"
#include "data/ShopTables.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "equipment/CostumeUtils.h"
#include "framework/Build.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/CollectionUtils.h"
#include "player/ItemUtils.h"
#include "shop/PremiumPackageUtils.h"
#include "shop/ShopInfo.h"
#include "summons/Summon.h"
#include "summons/SummonEquipmentUtils.h"
#include <algorithm>
#include <climits>
#include <cmath>

static const RedDotSources::Fill dots{ RedDotSource::Shop, &ShopUtils::RefreshRedDots };

using Row = MetaProductInfo;

const Row* ShopUtils::FindMetaProductInfo(Name productKey) { return FirstOf(MetaInfoManager::metaProductInfos, productKey, &Row::productKey); }

// --- how often --------------------------------------------------------------------------------------------------------

int ShopUtils::GetBuyCount(Name productKey)
{
    const ProductKeyInfo* record = ProductKeyManager::Instance()->Find(productKey);
    return record ? record->buyCount.Get() : 0;
}
bool ShopUtils::IsBuyProductKey(Name productKey) { return GetBuyCount(productKey) > 0; }
bool ShopUtils::IsAdRemove() { return ProductKeyManager::Instance()->Find(ProductKeySkipAd); }

// Pieces of a collection are sold while the player lacks some; -1: the product has none.
static int PiecesLeft(const Row& row)
{
    int least = -1;
    for (const Name id : row.itemIds)
        if (const MetaItemInfo* item = ItemUtils::FindItemInfo(id); item && item->collection_id)
            if (const int left = static_cast<int>(CollectionUtils::GetUnownedPieces(item->collection_id).size()); least < 0 || left < least)
                least = left;
    return least;
}

int ShopUtils::GetRemainBuyCount(const Row* row)
{
    const int left = row->buyCount - GetBuyCount(row->productKey), pieces = PiecesLeft(*row);
    return pieces >= 0 ? std::min(left, pieces) : left;
}

static bool IsBoughtOut(const Row* row) { return row && row->buyCount > 0 && row->buyCount <= ShopUtils::GetBuyCount(row->productKey); }

// What is sold out with another; in the exchange, as soon as that was had once.
static bool IsSoldOutWithAnother(const Row& row)
{
    const bool isExchanged = row.shopType == ShopUtils::ShopTypeExchange && ShopUtils::IsBuyProductKey(row.soldoutKeys);
    return isExchanged || IsBoughtOut(ShopUtils::FindMetaProductInfo(row.soldoutKeys));
}

// The bundle of the day asks for all its parts.
static bool LacksPart(const Row& row)
{
    return std::ranges::any_of(MetaInfoManager::metaProductInfos, [&](const Row* part) { return part->soldoutKeys == row.productKey && IsBoughtOut(part); });
}

bool ShopUtils::IsRemainBuyCount(const Row* row)
{
    if (!row || PiecesLeft(*row) == 0)
        return false;
    if (row->productKey == ProductKeyDailyTicket30d || row->productKey == ProductKeyConquest30d)
        return !PremiumPackageUtils::IsFull(row->productKey);
    return row->buyCount < 1 || (!IsSoldOutWithAnother(*row) && !LacksPart(*row) && GetRemainBuyCount(row) > 0);
}

int ShopUtils::GetCanBuyCount(const Row* row)
{
    if (!row || (row->priceType != PriceType::ITEM && row->priceType != PriceType::AD))
        return 1;
    if (row->priceType == PriceType::AD)
        return IsAdRemove() && row->buyCount > 0 ? std::max(GetRemainBuyCount(row), 0) : 1;
    const ItemAmount price = GetPrice(row);
    double count = price.amount > 0 ? std::floor(ItemUtils::GetItemAmount(price.itemId) / price.amount) : INT_MAX;
    if (row->buyCount > 0)
        count = std::min<double>(count, GetRemainBuyCount(row));
    else if (const int pieces = PiecesLeft(*row); pieces >= 0)
        count = std::min<double>(count, pieces);
    return static_cast<int>(std::clamp<double>(count, 0, INT_MAX));
}

// --- what is offered --------------------------------------------------------------------------------------------------

bool ShopUtils::IsTimeOutProduct(const Row* row)
{
    const DateTime now = GameUtils::GetKstTime();
    return !row || (!row->startDate.IsEmpty() && now <= row->startDate) || (!row->endDate.IsEmpty() && now > row->endDate.AddDays(1));
}
bool ShopUtils::IsClearStageProduct(const Row* row) { return row && StageUtils::GetCurrentStageHighLevel() >= row->stageLevel; }
bool ShopUtils::IsBoughtRequiredProdctKey(const Row* row) { return std::ranges::all_of(row->requiredProducts, &IsBuyProductKey); }

static bool HasDisappeared(const Row& row)
{
    return row.isDisappear && std::ranges::any_of(row.disappearKeys, [](Name key) {
        return ProductDisappearKeyInfoManager::Instance()->Find(key) || ProductKeyManager::Instance()->Find(key);
    });
}

// Whoever owns a garment doesn't see it any more.
static bool IsOwnedCostume(const Row& row)
{
    if (row.subShopType != ShopUtils::SubShopTypeCostume)
        return false;
    const MetaCostumeInfo* costume = row.itemIds.empty() ? nullptr : CostumeUtils::FindMetaCostumeInfo(row.itemIds.front());
    return !costume || CostumeUtils::IsOwnCostume(costume->id);
}

static bool IsOffered(const Row* row)
{
    return !Build::IsClientVersionLow(row->appearVersion) && !ShopUtils::IsTimeOutProduct(row) && !HasDisappeared(*row) && ShopUtils::IsClearStageProduct(row)
        && (row->summonType == EquipType::None || SummonEquipmentUtils::ComputeLevel(row->summonType) >= row->summonLevel)
        && !(row->disappearItemId && ItemUtils::HasItem(row->disappearItemId)) && std::ranges::all_of(row->appearKeys, &ShopUtils::IsBuyProductKey)
        && !(row->isDisappear && ShopUtils::GetRemainBuyCount(row) < 1) && !IsOwnedCostume(*row);
}

bool ShopUtils::IsSoldOutLast(Name shopType, Name subShopType)
{
    return shopType == ShopTypeLimited || shopType == ShopTypeExchange || subShopType == SubShopTypeWeeklyMonthly;
}

std::vector<const Row*> ShopUtils::GetCanCreateProductInfos(Name shopType, Name subShopType)
{
    std::vector<const Row*> rows;
    for (const Row* row : MetaInfoManager::metaProductInfos)
        if (row->shopType == shopType && row->subShopType == subShopType && IsOffered(row))
            rows.push_back(row);
    std::ranges::stable_sort(
        rows, {}, [isLimited = shopType == ShopTypeLimited](const Row* row) { return std::pair(isLimited ? row->endDate : DateTime(), row->showOrder); });
    return rows;
}

std::vector<Name> ShopUtils::GetSubShopTypeInfos1(Name shopType)
{
    std::vector<Name> types;
    for (const Row* row : MetaInfoManager::metaProductInfos)
        if (row->shopType == shopType && std::ranges::find(types, row->subShopType) == types.end() && IsOffered(row))
            types.push_back(row->subShopType);
    return types;
}

bool ShopUtils::IsCashBuy()
{
    return std::ranges::any_of(
        MetaInfoManager::metaProductInfos, [](const Row* row) { return row->priceType == PriceType::CASH && IsBuyProductKey(row->productKey); });
}
double ShopUtils::GetAmountBoughtForMoney(Name itemId)
{
    double amount = 0;
    for (const Row* row : MetaInfoManager::metaProductInfos)
        if (const int count = row->priceType == PriceType::CASH ? GetBuyCount(row->productKey) : 0)
            for (const ItemAmount& item : GetGoods(row, count))
                amount += item.itemId == itemId ? item.amount : 0;
    return amount;
}

// --- what screens say -------------------------------------------------------------------------------------------------

static const char* LimitText(ProductInitType startsAnew)
{
    switch (startsAnew) {
    case ProductInitType::DAILY: return "ui.shop.buyLimit_daily";
    case ProductInitType::WEEKLY: return "ui.shop.buyLimit_weekly";
    case ProductInitType::MONTHLY: return "ui.shop.buyLimit_monthly";
    default: return "ui.shop.buyLimit_limit";
    }
}
std::string ShopUtils::GetBuyCountString(const Row* row)
{
    if (row->buyCount < 1)
        return "";
    const int left = IsRemainBuyCount(row) || LacksPart(*row) ? GetRemainBuyCount(row) : 0;
    return Format(LocalUtils::GetLocalText(LimitText(row->productInitType)), left, row->buyCount);
}
std::string ShopUtils::GetCashPriceText(const Row* row) { return Format(Text("shop_money_desc"), row->store_price); }

const char* ShopUtils::GetEndText(const Row* row)
{
    if (row->shopType == ShopTypeLimited && row->subShopType == SubShopTypeNormal) // a benefit goes on
        return "event_boosting_buff_status_start";
    if (LacksPart(*row))
        return "shop_partBought";
    return row->priceType == PriceType::FREE || row->priceType == PriceType::AD ? "ui_claimed" : "ui.shop.soldOut";
}

static bool CanExchange(const Row* row, int many)
{
    const ItemAmount price = ShopUtils::GetPrice(row, many);
    const auto isFor = [row](const AnySummon& summon) { return summon->TicketId() == row->itemIds.front(); }; // else it may lie idle for weeks
    const bool isForPoints =
        row->shopType == ShopUtils::ShopTypeExchange && row->priceType == PriceType::ITEM && std::ranges::any_of(Summons::Tactics(), isFor);
    return isForPoints && ShopUtils::IsRemainBuyCount(row) && ItemUtils::HasItem(price.itemId, price.amount);
}
static double GetShareOfGauge(const Row* row) // of the summon that its tickets are for: a full one brings a fine piece
{
    for (const AnySummon& summon : Summons::Tactics())
        if (const SummonGauge gauge = summon->Gauge(); summon->TicketId() == row->itemIds.front() && gauge.maximum > 0)
            return gauge.current / gauge.maximum;
    return 0;
}
bool ShopUtils::IsToExchange(const Row* row, int many)
{
    if (!CanExchange(row, many))
        return false;
    auto rows = GetCanCreateProductInfos(row->shopType, row->subShopType);
    std::erase_if(rows, [many](const Row* other) { return !CanExchange(other, many); });
    return rows.empty() || *std::ranges::max_element(rows, {}, &GetShareOfGauge) == row;
}

bool ShopUtils::IsToWatch(const Row* row)
{
    constexpr int aSummon = 2; // for its tickets
    return row->priceType == PriceType::AD && IsRemainBuyCount(row) && GetBuyCount(row->productKey) < aSummon;
}

void ShopUtils::RefreshRedDots()
{
    RedDotUtils::ChangeValue(RedDotUtils::EXCHANGE_ANI, std::ranges::any_of(GetCanCreateProductInfos(ShopTypeExchange, SubShopTypeAd), &IsRemainBuyCount));
    const auto isGift = [](const Row* row) { return row->priceType == PriceType::FREE && IsRemainBuyCount(row); };
    RedDotUtils::ChangeValue(RedDotUtils::SHOP_EVENT_ANI, std::ranges::any_of(GetCanCreateProductInfos(ShopTypeLimited, SubShopEvent), isGift));
    RedDotUtils::ChangeValue(RedDotUtils::SHOP_ITEM_ANI, std::ranges::any_of(GetCanCreateProductInfos(ShopTypeAsset, SubShopTypeItem), isGift));
}
