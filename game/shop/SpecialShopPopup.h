#pragma once
#include "framework/PopupManager.h"
#include "shop/SpecialShopUtils.h"

class Image;
class Label;
class PriceDisplay;
class RemainTimer;
class ShopProductSlot;
class SlotGenerator;
class UITabGroupBase;

// Offers that are open now, one at a time. Those of the first days may cost goods or real money, and one of the two is enough.
class SpecialShopPopup : public CommonPopup {
public:
    enum class First { Oldest, Latest };
    static constexpr PopupKind kind{ .path = "templates/shop/SpecialShopPopup" };
    static Task<Ref<SpecialShopPopup>> CreatePopup(int shopType, First first) { return PopupManager::ShowPopup<SpecialShopPopup>(shopType, first); }
    static Task<> OpenSample();

    void SetInfo(int nextType, First first);
    void Refresh(); // what is open has changed
    void OnClickNumber(const std::string& key);
    void OnClickCategory(const std::string& key);
    void OnClickLeftArrow();
    void OnClickRightArrow();
    void OnClickCash();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(
        CommonPopup, product, titleText, scene, remainTimer, leftArrow, rightArrow, numbers, numberSlots, categories, cashObject, cashPriceText_2, cashMileage)
    OPERATIONS(SpecialShopPopup, CommonPopup, OnClickLeftArrow, OnClickRightArrow, OnClickCash)

private:
    void Follow();
    void ShowOffer();

    Needed<ShopProductSlot> product;
    Needed<Label> titleText, cashPriceText_2;
    Needed<Image> scene;
    Needed<RemainTimer> remainTimer;
    Needed<GameObject> leftArrow, rightArrow, cashObject;
    Needed<UITabGroupBase> numbers, categories;
    Needed<SlotGenerator> numberSlots;
    Needed<PriceDisplay> cashMileage;
    std::vector<SpecialShopUtils::Offer> offers;
    int shopType = 0, index = 0;
    std::string category = "specialShopTab_all";
};
