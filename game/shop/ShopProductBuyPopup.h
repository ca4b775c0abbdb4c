#pragma once
#include "framework/PopupManager.h"
#include <functional>

class SlotGenerator;
struct MetaProductInfo;

// What a purchase for goods brings and costs, before it happens.
class ShopProductBuyPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/shop/ShopProductBuyPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<ShopProductBuyPopup>> CreatePopup(const MetaProductInfo* product, std::function<void()> onClickBuy)
    {
        return PopupManager::ShowPopup<ShopProductBuyPopup>(product, std::move(onClickBuy));
    }
    static Task<> OpenSample();

    void SetInfo(const MetaProductInfo* product, std::function<void()> onClickBuy);
    void OnEnabled() override;
    FIELDS(CommonPopup, goods)

private:
    Needed<SlotGenerator> goods;
};
