#include "battle/EnemyUtils.h"
#include "battle/EnemyWorth.h"
#include "battle/StageUtils.h"
#include "data/GlobalValueUtils.h"
#include "data/ShopTables.h"
#include "device/AdBuffUtils.h"
#include "device/AdManager.h"
#include "displays/GainItemPopup.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SoundManager.h"
#include "framework/ToastPopup.h"
#include "missions/AttendanceUtils.h"
#include "missions/PostManager.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/GuideQuestUtils.h"
#include "shop/PremiumPackageUtils.h"
#include "shop/ShopInfo.h"
#include "shop/ShopProductBuyPopup.h"
#include "shop/ShopUtils.h"
#include "shop/SpecialShopUtils.h"
#include "shop/Store.h"
#include <algorithm>

using Row = MetaProductInfo;

// --- what it costs, what it brings ------------------------------------------------------------------------------------

ItemAmount ShopUtils::GetPrice(const Row* row, int count)
{
    if (row->priorPriceItemId && row->priorPriceItemAmount > 0 && ItemUtils::HasItem(row->priorPriceItemId, row->priorPriceItemAmount * count))
        return { row->priorPriceItemId, row->priorPriceItemAmount * count };
    return { row->priceItemId, row->priceItemAmount * count };
}

// What a day's fights bring on the highest stage.
static double DayOf(Name itemId)
{
    const MetaEnemyInfo enemy = EnemyUtils::FindEnemyInfo(StageUtils::GetCurrentStageHighLevel());
    const double kills = GlobalValueUtils::GetMetaValue("dailyMonster", 0);
    if (itemId == ItemUtils::ITEM_ID_EXP)
        return enemy.exp * kills;
    const std::vector<EnemyWorth::Drop> drops = EnemyWorth::DropsOf(enemy);
    const auto found = std::ranges::find(drops, itemId, &EnemyWorth::Drop::itemId);
    return found == drops.end() ? 0 : found->Average() * kills;
}

ItemAmounts ShopUtils::GetGoods(const Row* row, int count)
{
    ItemAmounts goods = JoinAmounts(row->itemIds, row->itemCounts);
    for (ItemAmount& item : goods)
        item.amount = (row->subShopType == SubShopTypeDaily ? DayOf(item.itemId) : item.amount) * count;
    return goods;
}

// --- the purchase -----------------------------------------------------------------------------------------------------

BuyState ShopUtils::ComputeBuyState(const Row* row)
{
    if (!row)
        return BuyState::LackMoney;
    if (!IsBoughtRequiredProdctKey(row))
        return BuyState::NeedBuyRequiredProdcut;
    if (const ItemAmount price = GetPrice(row); row->priceType == PriceType::ITEM && !ItemUtils::HasItem(price.itemId, price.amount))
        return price.itemId == ItemUtils::ITEM_ID_CASH ? BuyState::LackCash : BuyState::LackMoney;
    return IsRemainBuyCount(row) ? BuyState::CanBuy : BuyState::NeedMoreBuyCount;
}

void ShopUtils::AddBuyCount(const Row* row, int count)
{
    ProductKeyInfo& record = ProductKeyManager::Instance()->FindOrAdd(row->productKey);
    if (record.buyCount == 0)
        record.productType = row->productInitType;
    record.buyCount += count;
}

static void AddDisappearKeys(const Row& row)
{
    for (const Name key : row.disappearKeys) {
        if (ProductDisappearKeyInfoManager::Instance()->Find(key))
            continue;
        ProductDisappearKeyInfoManager::Instance()->FindOrAdd(key);
        if (const Row* appears = FirstOf(MetaInfoManager::metaProductInfos, [key](const Row* other) { return std::ranges::count(other->appearKeys, key); }))
            ToastPopup::CreatePopup(Format(Text("newProductAppear"), Text(appears->localId)), { .isDone = true }).Forget();
    }
}

// What a purchase begins besides its goods.
static void BeginBenefit(const Row& row)
{
    PremiumPackageUtils::Extend(row.productKey);
    if (row.productKey != ShopUtils::ProductKeySkipAd)
        return;
    for (const MetaAdBuffInfo* buff : MetaInfoManager::metaAdBuffInfos)
        AdBuffUtils::LoopAdBuffItem(buff);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    GuideQuestUtils::CheckGuideQuestException(); // one asks for them
}

static Task<> TellIfLate(Completion<bool> arrived)
{
    co_await GameTime::DelayReal(3);
    if (!arrived.IsComplete())
        ToastPopup::CreatePopup("ui_purchasePending").Forget();
}
// What was paid for comes by mail, with the save that tells of it: without one the player would look for it in vain.
static Task<> AskForGoods(std::string saveReason, std::function<void()> onStored)
{
    constexpr double pause = 10; // seconds
    Completion<bool> arrived;
    TellIfLate(arrived).Forget();
    for (;;) {
        Completion<bool> saved;
        ServerSaveUtils::UpdateServerInfos(saveReason, { .onEnd = [saved](bool isStored) mutable { saved.TryComplete(isStored); } });
        if (co_await saved)
            break;
        co_await GameTime::Delay(pause);
    }
    arrived.TryComplete(true);
    ToastPopup::CreatePopup("shopProductMail", { .isDone = true }).Forget();
    PostManager::RefreshPostInfos(NetworkHelper::unseen).Forget();
    if (onStored)
        onStored();
}

void ShopUtils::BuyProduct(const Row* row, Purchase purchase)
{
    if (!row)
        return;
    if (const ItemAmount price = GetPrice(row, purchase.count); price.itemId && price.amount > 0)
        ItemUtils::AddItemWithEvent(price.itemId, -price.amount);
    const ItemAmounts goods = GetGoods(row, purchase.count);
    const ItemAmounts added = purchase.isRealMoney ? ItemAmounts() : ItemUtils::AddItems(goods);
    AddBuyCount(row, purchase.count);
    AddDisappearKeys(*row);
    BeginBenefit(*row);

    Deeds::Report(Deed::GoodsBought, row->productKey, purchase.count);
    if (row->priceType == PriceType::AD)
        Deeds::Report(Deed::AdGoodsTaken, row->productKey, purchase.count);
    SpecialShopUtils::CheckConditionBuyProduct(row->productKey);
    SoundManager::PlayUI("Sfx_UI_Purchase");
    if (!purchase.isRealMoney)
        GainItemPopup::CreatePopup(added).Forget();
    RefreshRedDots();
    FirstCashAttendanceUtils.RefreshRedDots();
    RefundAttendanceUtils.RefreshRedDots();
    EventUtils::TriggerEventListener(EventName::BuyProduct);
    if (purchase.isRealMoney)
        EventUtils::TriggerEventListener(EventName::PurchaseSuccess);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshAdBuff);
    const std::string saveReason = "Shop " + row->productKey.Text();
    if (purchase.isRealMoney)
        AskForGoods(saveReason, purchase.onStored).Forget();
    else
        ServerSaveUtils::UpdateServerInfos(saveReason);
}

// Whoever has no adverts to watch takes all that they pay for at once.
static void TakeAllAdGoods()
{
    ItemAmounts goods;
    for (const Row* row : ShopUtils::GetCanCreateProductInfos(ShopUtils::ShopTypeExchange, ShopUtils::SubShopTypeAd)) {
        const int count = ShopUtils::IsRemainBuyCount(row) ? ShopUtils::GetCanBuyCount(row) : 0;
        if (count < 1)
            continue;
        ShopUtils::AddBuyCount(row, count);
        Deeds::Report(Deed::AdGoodsTaken, row->productKey); // one advert each, however much of it there was
        Deeds::Report(Deed::AdWatched);
        for (const ItemAmount& item : ShopUtils::GetGoods(row, count))
            AddAmount(goods, item);
    }
    GainItemPopup::CreatePopup(ItemUtils::AddItems(goods)).Forget();
    ShopUtils::RefreshRedDots();
    EventUtils::TriggerEventListener(EventName::BuyProduct);
    ServerSaveUtils::UpdateServerInfos("Shop BuyAdAllProduct");
}

// --- the answer to "buy" ----------------------------------------------------------------------------------------------

// True when it can't be bought, which the player is then told.
static bool Refuses(const Row& row, const std::function<bool()>& isOffered)
{
    const bool isSoldOut = !ShopUtils::IsRemainBuyCount(&row);
    if (isSoldOut || ShopUtils::IsTimeOutProduct(&row) || (isOffered && !isOffered()))
        return ToastPopup::CreatePopup(isSoldOut ? ShopUtils::GetEndText(&row) : "offer_over").Forget(), true;
    switch (ShopUtils::ComputeBuyState(&row)) {
    case BuyState::CanBuy: return false;
    case BuyState::LackMoney: ConfirmPopup::CreatePopup(Format(Text("shopLackMoney"), ItemUtils::GetItemName(row.priceItemId))).Forget(); break;
    case BuyState::NeedBuyRequiredProdcut: ToastPopup::CreatePopup("need_required_product_msg").Forget(); break;
    case BuyState::NeedMoreBuyCount: ConfirmPopup::CreatePopup("shopNeedMoreBuyCount").Forget(); break;
    case BuyState::LackCash:
        YNPopup::CreatePopup("not_enough_cash", [] {
            PopupManager::Instance()->LeadTo("ShopPopup", ShopUtils::ShopTypeAsset.Text(), ShopUtils::SubShopTypeCash.Text());
        }).Forget();
        break;
    }
    return true;
}

void ShopUtils::Buy(const Row* row, std::function<bool()> isOffered)
{
    if (!row || Refuses(*row, isOffered))
        return;
    const auto pay = [row, isOffered] {
        if (!Refuses(*row, isOffered))
            BuyProduct(row, {});
    };
    switch (row->priceType) {
    case PriceType::CASH: return Store::Purchase(row);
    case PriceType::ITEM: return row->shopType == ShopTypeExchange ? pay() : ShopProductBuyPopup::CreatePopup(row, pay).Forget();
    case PriceType::AD:
        if (row->shopType == ShopTypeExchange && IsAdRemove())
            return TakeAllAdGoods();
        return row->shopType == ShopTypeAsset ? pay() : AdManager::ShowRewardAd(pay);
    default: return pay();
    }
}
