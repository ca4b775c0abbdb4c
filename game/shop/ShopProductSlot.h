#pragma once
#include "data/MetaImageInfo.h"
#include "displays/BuyItemSlot.h"
#include <functional>

class GoodsChest;
class Graphic;
class Label;
class PriceDisplay;
class RemainTimer;
class SlotGenerator;
class SwitchComponent;
class UIButton;
struct MetaProductInfo;

Color32 GroundOfGoods(int place);                   // neighbours lie on different colours
double PriceOfParts(const MetaProductInfo& bundle); // when its goods are also sold one by one, else 0

// One of a product's goods, with a mark for what comes on each of thirty days.
class ShopRewardSlot : public BuyItemSlot {
public:
    void ShowReward(const ItemAmount& item, bool isDaily);
    void SetFirst(bool isFirst);
    FIELDS(BuyItemSlot, remain30DayIconGbj, nameText, plus)

private:
    Ref<GameObject> remain30DayIconGbj;
    Ref<GameObject> plus; // joins it to the one before
    Ref<Label> nameText;
};

// What any screen shows of a product: a card of the shop, the question before a purchase, an offer. Each shows what its template has.
class ShopProductSlot : public Component {
public:
    void SetInfo(const MetaProductInfo* next, std::function<void()> onBuy);
    void RefreshUI();
    void OnClickPurchaseBtn() { onClickPurchaseBtn(); }

    void OnEnabled() override;
    FIELDS(Component, well, iconSpriteChanger, itemSlot, itemSlotGenerator, chest, nameText, descText_1, descText_2, remainBuyCountText, limitRemainTimerGbj,
        limitRemainTimer, switchPriceType, priceDisplay, partsPriceDisplay, cashPriceText, freeMileagePriceDisplay, ratioObject, ratioText, purchaseBtn,
        purchaseableSwitch, purchasedText, requiredProductGbj, mostGoods, priceColor)
    OPERATIONS(ShopProductSlot, Component, OnClickPurchaseBtn)

private:
    void ShowGoods();
    void ShowPrice();
    void FollowMoney(Name itemId);

    Ref<Graphic> well;
    Ref<SpriteChanger> iconSpriteChanger;
    Ref<BuyItemSlot> itemSlot;            // for a single thing
    Ref<SlotGenerator> itemSlotGenerator; // of ShopRewardSlots
    Ref<GoodsChest> chest;
    Ref<Label> nameText, descText_1, descText_2, remainBuyCountText, ratioText, purchasedText;
    Ref<GameObject> limitRemainTimerGbj, ratioObject, requiredProductGbj;
    Ref<RemainTimer> limitRemainTimer;
    Needed<UIButton> purchaseBtn;
    Needed<SwitchComponent> switchPriceType;
    Needed<PriceDisplay> priceDisplay;
    Needed<Label> cashPriceText;
    Ref<SwitchComponent> purchaseableSwitch;
    Ref<PriceDisplay> freeMileagePriceDisplay;
    Ref<PriceDisplay> partsPriceDisplay; // of a bundle, when its parts are bought one by one
    std::string priceColor = "#FFFFFF";  // while the player can pay it
    int mostGoods = 0;                   // that there is room for; 0: any number
    const MetaProductInfo* metaProductInfo = nullptr;
    std::function<void()> onClickPurchaseBtn;
};
