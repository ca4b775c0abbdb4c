#include "shop/ShopProductSlot.h"
#include "data/GameConstantUtils.h"
#include "data/ShopTables.h"
#include "displays/GoodsChest.h"
#include "displays/ItemDisplay.h"
#include "engine/Format.h"
#include "engine/Graphic.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/SwitchComponent.h"
#include "framework/UIButton.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/PremiumPackageUtils.h"
#include "shop/ShopUtils.h"
#include <cmath>

COMPONENT(ShopRewardSlot)
COMPONENT(ShopProductSlot)

static void Tell(const Ref<Label>& label, const std::string& text)
{
    if (!label)
        return;
    label->Object().SetActive(!text.empty());
    label->SetText(text);
}

void ShopRewardSlot::ShowReward(const ItemAmount& item, bool isDaily)
{
    SetInfo(item.itemId, item.amount);
    if (item.itemId == ItemUtils::ITEM_ID_CONQUEST_POINT && amountText)
        amountText->SetText("+" + FormatNumber(item.amount, "N0") + "%");
    if (remain30DayIconGbj)
        remain30DayIconGbj->SetActive(isDaily);
    if (nameText)
        nameText->SetText(ItemUtils::GetItemName(item.itemId));
}

void ShopRewardSlot::SetFirst(bool isFirst)
{
    if (plus)
        plus->SetActive(!isFirst);
}

void ShopProductSlot::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshItemAmount, { this, &ShopProductSlot::FollowMoney }); }

void ShopProductSlot::FollowMoney(Name itemId)
{
    if (metaProductInfo && (itemId == metaProductInfo->priceItemId || itemId == metaProductInfo->priorPriceItemId))
        ShowPrice();
}

void ShopProductSlot::SetInfo(const MetaProductInfo* next, std::function<void()> onBuy)
{
    metaProductInfo = next;
    onClickPurchaseBtn = std::move(onBuy);
    RefreshUI();
}

Color32 GroundOfGoods(int place)
{
    static constexpr Color32 grounds[] = { { 0x3C, 0x6E, 0xA0, 255 }, { 0xB8, 0x72, 0x2A, 255 }, { 0x5E, 0x6E, 0x78, 255 }, { 0x6A, 0x4A, 0xA0, 255 },
        { 0x2A, 0x7E, 0x6E, 255 }, { 0xA8, 0x50, 0x3C, 255 }, { 0x8A, 0x3A, 0x6A, 255 } };
    return grounds[static_cast<std::size_t>(place) % std::size(grounds)];
}

double PriceOfParts(const MetaProductInfo& bundle)
{
    double price = 0;
    for (const MetaProductInfo* part : MetaInfoManager::metaProductInfos)
        if (part->soldoutKeys == bundle.productKey)
            price += part->priceItemAmount;
    return price;
}

void ShopProductSlot::RefreshUI()
{
    const MetaProductInfo* product = metaProductInfo;
    if (!product)
        return;
    if (well)
        well->color = GroundOfGoods(product->showOrder);
    ShowGoods();
    if (iconSpriteChanger) // on a card it takes the place of the thing's own picture
        iconSpriteChanger->ChangeSprite(product->imgPath);
    Tell(nameText, Text(product->localId));
    Tell(descText_1, product->itemIds.empty() ? Text(product->descId) : ContentsTimerUtils::TellSupply(Text(product->descId), product->itemIds.front()));
    const std::string remaining = PremiumPackageUtils::GetRemainText(product->productKey);
    const bool isForGood = product->productKey == ShopUtils::ProductKeySkipAd; // "0 of 1 left" would sound as if it had run out
    const std::string left = remaining.empty() && !isForGood ? ShopUtils::GetBuyCountString(product) : remaining;
    Tell(descText_2, left);
    Tell(remainBuyCountText, left);
    ShowPrice();

    // The sale ends a day after its last date. One of years isn't counted down.
    const DateTime end = product->endDate.AddDays(1);
    const bool isCounted = !product->endDate.IsEmpty() && (end - GameUtils::GetKstTime()) < TimeSpan::Days(366);
    if (limitRemainTimerGbj)
        limitRemainTimerGbj->SetActive(isCounted);
    if (limitRemainTimer && isCounted)
        limitRemainTimer->SetInfo(end.ticks);
    if (ratioObject) {
        const bool isFree = product->priceType == PriceType::FREE;
        ratioObject->SetActive(isFree || product->efficiencyRatio > 100);
        ratioObject->Get<Graphic>()->color = isFree ? Color32{ 0x1F, 0x8E, 0x70, 255 } : Color32{ 0xD8, 0x44, 0x2F, 255 };
        ratioText->SetText(isFree ? Text("free_product") : Format(Text("shop_ratio"), product->efficiencyRatio));
    }
    if (purchaseableSwitch)
        purchaseableSwitch->SetCase(ShopUtils::IsRemainBuyCount(product) ? "Purchaseable" : "Purchased");
    if (purchasedText)
        purchasedText->SetText(LocalUtils::GetLocalText(ShopUtils::GetEndText(product)));
    if (requiredProductGbj)
        requiredProductGbj->SetActive(!ShopUtils::IsBoughtRequiredProdctKey(product));
}

void ShopProductSlot::ShowGoods()
{
    ItemAmounts goods = ShopUtils::GetGoods(metaProductInfo);
    for (ItemAmount& item : goods)
        item.amount = ItemUtils::WithGainRate(item.itemId, item.amount);
    if (itemSlot && !goods.empty())
        itemSlot->SetInfo(goods.front().itemId, goods.front().amount);
    if (chest) { // a costume is worth a look of its own
        const bool isPacked = metaProductInfo->imgPath.Text().starts_with("pictures/items/");
        chest->Object().SetActive(isPacked);
        chest->Show(goods);
        iconSpriteChanger->Object().SetActive(!isPacked);
    }
    if (!itemSlotGenerator)
        return;
    const std::size_t once = goods.size();
    for (const ItemAmount& ticket : metaProductInfo->productKey == ShopUtils::ProductKeyDailyTicket30d ? PremiumPackageUtils::GetDailyTickets() : ItemAmounts())
        goods.push_back(ticket);
    if (metaProductInfo->productKey == ShopUtils::ProductKeyConquest30d)
        goods.push_back({ ItemUtils::ITEM_ID_CONQUEST_POINT, std::nearbyint(GameConstantUtils::ConstantInfo().conquestProductBonus * 100) });
    if (mostGoods > 0 && goods.size() > static_cast<std::size_t>(mostGoods))
        goods.resize(static_cast<std::size_t>(mostGoods));
    itemSlotGenerator->Show<ShopRewardSlot>(goods, [&, place = std::size_t()](ShopRewardSlot& slot, const ItemAmount& item) mutable {
        slot.SetFirst(place == 0);
        slot.ShowReward(item, place++ >= once);
    });
}

void ShopProductSlot::ShowPrice()
{
    const bool canBuy = ShopUtils::ComputeBuyState(metaProductInfo) == BuyState::CanBuy, isFree = metaProductInfo->priceType == PriceType::FREE;
    purchaseBtn->SetRefusing(!canBuy);
    purchaseBtn->Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(
        makesStronger, canBuy && (isFree || ShopUtils::IsToWatch(metaProductInfo) || ShopUtils::IsToExchange(metaProductInfo)));
    switchPriceType->SetCase(EnumName(metaProductInfo->priceType));
    if (const ItemAmount price = ShopUtils::GetPrice(metaProductInfo); price.itemId) {
        priceDisplay->SetIsOwnAmountDisplay(price.itemId == metaProductInfo->priorPriceItemId);
        priceDisplay->SetInfo(price.itemId, price.amount);
        priceDisplay->SetColor(priceColor);
    }
    if (partsPriceDisplay) {
        const double parts = PriceOfParts(*metaProductInfo);
        partsPriceDisplay->Object().SetActive(parts > metaProductInfo->priceItemAmount);
        partsPriceDisplay->SetInfo(metaProductInfo->priceItemId, parts);
    }
    cashPriceText->SetText(ShopUtils::GetCashPriceText(metaProductInfo));
    if (freeMileagePriceDisplay) {
        freeMileagePriceDisplay->Object().SetActive(metaProductInfo->mileage > 0);
        freeMileagePriceDisplay->SetInfo(ItemUtils::ITEM_ID_MILEAGE, metaProductInfo->mileage);
    }
}
