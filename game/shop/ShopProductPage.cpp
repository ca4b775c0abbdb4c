#include "shop/ShopProductPage.h"
#include "data/ShopTables.h"
#include "displays/ItemDisplay.h"
#include "engine/ScrollView.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/UITabGroup.h"
#include "player/ContentsTimerUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/ShopPopup.h"
#include "shop/ShopProductSlot.h"
#include "shop/ShopUtils.h"
#include <algorithm>

COMPONENT(ProductShelf)
COMPONENT(ShopProductPage)
static const ShopPages::Fill pages[] = {
    { ShopCategory::Limited, +[] { return "templates/shop/LimitedPage"; } },
    { ShopCategory::Package, +[] { return "templates/shop/PackagePage"; } },
    { ShopCategory::Asset, +[] { return "templates/shop/AssetPage"; } },
    { ShopCategory::Exchange, +[] { return "templates/shop/ExchangePage"; } },
};
static const NeededTemplates templates{ [] {
    std::vector<NeededTemplate> needed;
    for (const ShopCategory category : { ShopCategory::Limited, ShopCategory::Package, ShopCategory::Asset, ShopCategory::Exchange })
        needed.push_back(NeededTemplate::With<ShopProductPage>(ShopPages::At(category)()));
    return needed;
} };

static bool IsBundle(const MetaProductInfo* product) { return PriceOfParts(*product) > 0; }
static bool IsSingle(const MetaProductInfo* product) { return !IsBundle(product) && (product->itemIds.size() <= 1 || product->priceType == PriceType::CASH); }

void ProductShelf::Show(const std::vector<const MetaProductInfo*>& products, Grid grid)
{
    std::vector<const MetaProductInfo*> wholes, several, single;
    for (const MetaProductInfo* product : products)
        (IsBundle(product) ? wholes : grid == Grid::Filled && IsSingle(product) ? single : several).push_back(product);
    const auto fill = [](ShopProductSlot& slot, const MetaProductInfo* product) { slot.SetInfo(product, [product] { ShopUtils::Buy(product); }); };
    bundles->Show<ShopProductSlot>(wholes, fill);
    rows->Show<ShopProductSlot>(several, fill);
    cards->Show<ShopProductSlot>(single, fill);
}

void ShopProductPage::OnCreated() { tabGroup->SetOnSetTab({ this, &ShopProductPage::OnClickTabCategory }); }
void ShopProductPage::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::BuyProduct, { this, &ShopProductPage::RefreshProductSlots });
    ContentsTimerUtils::FollowDays(*this, { this, &ShopProductPage::CreateProductSlots }).Forget();
}

static Name RedDotOf(Name kind)
{
    if (kind == ShopUtils::SubShopEvent)
        return RedDotUtils::SHOP_EVENT_ANI;
    if (kind == ShopUtils::SubShopTypeItem)
        return RedDotUtils::SHOP_ITEM_ANI;
    return kind == ShopUtils::SubShopTypeAd ? RedDotUtils::EXCHANGE_ANI : RedDotUtils::DEFAULT;
}

void ShopProductPage::Init(std::string subKey)
{
    const auto kinds = ShopUtils::GetSubShopTypeInfos1(shopType);
    tabGroup->Object().SetActive(kinds.size() > 1);
    tabSlotGenerator->Show<UITab>(kinds, [](UITab& tab, Name kind) {
        tab.SetKey(kind.Text());
        tab.SetTitle(kind.Text());
        tab.ChangeRedDotTag(RedDotOf(kind));
    });
    TutorialEffectGenerator::LeadToTabs(*tabGroup, "ShopPopup", shopType.Text());
    tabGroup->InitAt(subKey);
}

void ShopProductPage::OnClickTabCategory(const std::string& key)
{
    subTabKey = key;
    goodsView->SetNormalizedPosition({ 0, 1 });
    CreateProductSlots();
}

void ShopProductPage::CreateProductSlots()
{
    soldBefore.clear();
    if (ShopUtils::IsSoldOutLast(shopType, subTabKey))
        for (const MetaProductInfo* product : ShopUtils::GetCanCreateProductInfos(shopType, subTabKey))
            if (!ShopUtils::IsRemainBuyCount(product))
                soldBefore.push_back(product);
    RefreshProductSlots();
}

void ShopProductPage::RefreshProductSlots()
{
    auto products = ShopUtils::GetCanCreateProductInfos(shopType, subTabKey);
    constexpr int aRow = 3;
    const bool isFilled = products.size() > aRow && std::ranges::count_if(products, &IsSingle) >= aRow;
    const auto grid = isFilled ? ProductShelf::Grid::Filled : ProductShelf::Grid::TooEmpty;
    const auto firstSold =
        std::ranges::stable_partition(products, [this](const MetaProductInfo* product) { return !std::ranges::count(soldBefore, product); }).begin();
    offered->Show({ products.begin(), firstSold }, grid);
    soldOut->Show({ firstSold, products.end() }, grid);
    nothingObject->SetActive(products.empty());

    std::vector<Name> items = ownItems;
    for (const MetaProductInfo* product : products)
        if (ownItems.empty() && product->priceItemId && std::ranges::find(items, product->priceItemId) == items.end())
            items.push_back(product->priceItemId);
    purses->Show<ItemDisplay>(items, [](ItemDisplay& purse, Name item) { purse.SetInfo(item); });
    const bool isDaily =
        !products.empty() && std::ranges::all_of(products, [](const MetaProductInfo* product) { return product->productInitType == ProductInitType::DAILY; });
    remainTimer->Object().SetActive(isDaily);
    remainTimer->SetInfo(GameUtils::GetKstNextDayTicks());
}
