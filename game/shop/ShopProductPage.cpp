#include "shop/ShopProductPage.h"
#include "data/ShopTables.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/UITabGroup.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemDisplay.h"
#include "shop/ShopPopup.h"
#include "shop/ShopProductSlot.h"
#include "shop/ShopUtils.h"
#include <algorithm>

COMPONENT(ShopProductPage)
static const ShopPages::Fill pages[] = {
    { ShopCategory::Limited, +[] { return "templates/shop/LimitedPage"; } }, { ShopCategory::Package, +[] { return "templates/shop/PackagePage"; } },
    { ShopCategory::Asset, +[] { return "templates/shop/AssetPage"; } }, { ShopCategory::Exchange, +[] { return "templates/shop/ExchangePage"; } },
};
static const NeededTemplates templates{ [] {
    std::vector<NeededTemplate> needed;
    for (const ShopCategory category : { ShopCategory::Limited, ShopCategory::Package, ShopCategory::Asset, ShopCategory::Exchange })
        needed.push_back(NeededTemplate::With<ShopProductPage>(ShopPages::At(category)()));
    return needed;
} };

void ShopProductPage::OnCreated() { tabGroup->SetOnSetTab({ this, &ShopProductPage::OnClickTabCategory }); }
void ShopProductPage::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::BuyProduct, { this, &ShopProductPage::CreateProductSlots });
    ContentsTimerUtils::FollowDays(*this, { this, &ShopProductPage::CreateProductSlots }).Forget();
}

void ShopProductPage::Init(std::string subKey)
{
    const auto kinds = ShopUtils::GetSubShopTypeInfos1(shopType);
    tabGroup->Object().SetActive(kinds.size() > 1);
    tabSlotGenerator->Show<UITab>(kinds, [](UITab& tab, Name kind) {
        tab.SetKey(kind.Text());
        tab.SetTitle(kind.Text());
        tab.ChangeRedDotTag(kind == ShopUtils::SubShopEvent ? RedDotUtils::SHOP_EVENT_ANI : kind == ShopUtils::SubShopTypeAd ? RedDotUtils::EXCHANGE_ANI : RedDotUtils::DEFAULT);
    });
    if (!subKey.empty())
        tabGroup->SetKey(subKey);
    tabGroup->Init();
}

void ShopProductPage::OnClickTabCategory(const std::string& key)
{
    subTabKey = key;
    CreateProductSlots();
}

void ShopProductPage::CreateProductSlots()
{
    const auto products = ShopUtils::GetCanCreateProductInfos(shopType, subTabKey);
    constexpr int aRow = 3;
    const auto isSingle = [](const MetaProductInfo* product) { return PriceOfParts(*product) == 0 && (product->itemIds.size() <= 1 || product->priceType == PriceType::CASH); };
    const bool fillsGrid = products.size() > aRow && std::ranges::count_if(products, isSingle) >= aRow;
    std::vector<const MetaProductInfo*> wholes, several, single;
    for (const MetaProductInfo* product : products)
        (PriceOfParts(*product) > 0 ? wholes : fillsGrid && isSingle(product) ? single : several).push_back(product);
    const auto fill = [](ShopProductSlot& slot, const MetaProductInfo* product) { slot.SetInfo(product, [product] { ShopUtils::Buy(product); }); };
    bundles->Show<ShopProductSlot>(wholes, fill);
    rows->Show<ShopProductSlot>(several, fill);
    cards->Show<ShopProductSlot>(single, fill);
    nothingObject->SetActive(products.empty());

    std::vector<Name> items = ownItems;
    for (const MetaProductInfo* product : products)
        if (ownItems.empty() && product->priceItemId && std::ranges::find(items, product->priceItemId) == items.end())
            items.push_back(product->priceItemId);
    purses->Show<ItemDisplay>(items, [](ItemDisplay& purse, Name item) { purse.SetInfo(item); });
    const bool isDaily = !products.empty() && std::ranges::all_of(products, [](const MetaProductInfo* product) { return product->productInitType == ProductInitType::DAILY; });
    remainTimer->Object().SetActive(isDaily);
    remainTimer->SetInfo(GameUtils::GetKstNextDayTicks());
}
