#include "shop/SpecialShopPopup.h"
#include "data/ShopTables.h"
#include "displays/ItemDisplay.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GlobalTimer.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "player/ItemUtils.h"
#include "shop/ShopProductSlot.h"
#include "shop/ShopUtils.h"
#include <algorithm>

POPUP(SpecialShopPopup)

static constexpr const char* allCategories = "specialShopTab_all";

Task<> SpecialShopPopup::OpenSample()
{
    for (const SpecialShopCondition condition : { SpecialShopCondition::ReachCharLevel, SpecialShopCondition::GuideQusetOpen })
        SpecialShopUtils::CheckConditionInfo(condition);
    co_await CreatePopup(SpecialShopUtils::SHOP_TYPE_OFFER, First::Oldest);
}

void SpecialShopPopup::OnCreated()
{
    CommonPopup::OnCreated();
    numbers->SetOnSetTab({ this, &SpecialShopPopup::OnClickNumber });
    categories->SetOnSetTab({ this, &SpecialShopPopup::OnClickCategory });
}

void SpecialShopPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    for (const EventName change : { EventName::RefreshSpecialShop, EventName::BuyProduct })
        EventUtils::Listen(Shown(), change, { this, &SpecialShopPopup::Follow });
}

void SpecialShopPopup::SetInfo(int nextType, First first)
{
    shopType = nextType;
    const bool isStart = shopType == SpecialShopUtils::SHOP_TYPE_START;
    scene->SetPicture(isStart ? "pictures/scenes/market" : "pictures/scenes/garden");
    categories->Object().SetActive(!isStart);
    category = allCategories;
    categories->SetTab(category, { .isForceRefresh = true, .isNotify = false });
    const auto open = SpecialShopUtils::GetActivateSpecialShopInfos(shopType);
    index = first == First::Latest ? static_cast<int>(std::ranges::max_element(open, {}, &SpecialShopUtils::Offer::endTime) - open.begin()) : 0;
    Refresh();
}

// Others begin and end meanwhile, and the shown one stays; once it is bought, in either way, the first follows.
void SpecialShopPopup::Follow()
{
    const SpecialShopUtils::Offer shown = offers.empty() ? SpecialShopUtils::Offer() : offers[static_cast<std::size_t>(index)];
    if (GameUtils::GetTime() <= shown.endTime && !SpecialShopUtils::IsShowOpenInfo(shown))
        index = 0;
    Refresh();
    const auto same = std::ranges::find(offers, shown.row, &SpecialShopUtils::Offer::row);
    if (same != offers.end())
        numbers->SetTab(std::to_string(same - offers.begin()));
}

void SpecialShopPopup::OnClickCategory(const std::string& key)
{
    const auto open = SpecialShopUtils::GetActivateSpecialShopInfos(shopType);
    if (key != allCategories && std::ranges::none_of(open, [&](const auto& offer) { return offer.row->tab.Text() == key; })) {
        ToastPopup::CreatePopup("specialShopTab_empty").Forget();
        return categories->SetTab(category, { .isForceRefresh = true, .isNotify = false });
    }
    category = key;
    index = 0;
    Refresh();
}

void SpecialShopPopup::Refresh()
{
    offers = SpecialShopUtils::GetActivateSpecialShopInfos(shopType);
    const auto isElsewhere = [this](const auto& offer) { return offer.row->tab.Text() != category; };
    if (category != allCategories && std::ranges::all_of(offers, isElsewhere)) // the last one there is bought
        return categories->SetTab(std::string(allCategories));
    if (category != allCategories)
        std::erase_if(offers, isElsewhere);
    if (offers.empty())
        return PopupManager::Instance()->HidePopup(this);
    const auto next = std::ranges::min_element(offers, {}, &SpecialShopUtils::Offer::endTime);
    GlobalTimer::Instance()->AddTimer("OfferEnds", next->endTime.ticks, [] { EventUtils::TriggerEventListener(EventName::RefreshSpecialShop); });
    index = std::clamp(index, 0, static_cast<int>(offers.size()) - 1);
    int number = 0;
    numberSlots->Show<UITab>(offers, [&](UITab& tab, const auto&) {
        tab.SetKey(std::to_string(number++));
        tab.SetTitle(std::to_string(number));
    });
    numbers->Object().SetActive(offers.size() > 1);
    numbers->InitAt(std::to_string(index));
}

void SpecialShopPopup::OnClickNumber(const std::string& key)
{
    index = std::clamp(std::stoi(key), 0, static_cast<int>(offers.size()) - 1);
    ShowOffer();
}

void SpecialShopPopup::OnClickLeftArrow() { numbers->SetTab(std::to_string(index - 1)); }
void SpecialShopPopup::OnClickRightArrow() { numbers->SetTab(std::to_string(index + 1)); }

void SpecialShopPopup::ShowOffer()
{
    const SpecialShopUtils::Offer offer = offers[static_cast<std::size_t>(index)];
    SpecialShopUtils::NoteSeen(shopType);
    leftArrow->SetActive(index > 0);
    rightArrow->SetActive(index + 1 < static_cast<int>(offers.size()));
    titleText->SetText(Text(offer.product->localId));
    product->SetInfo(offer.product, [offer] { ShopUtils::Buy(offer.product, [offer] { return SpecialShopUtils::IsShowOpenInfo(offer); }); });
    remainTimer->SetInfo(offer.endTime.ticks);
    cashObject->SetActive(offer.cashProduct);
    if (offer.cashProduct) {
        cashPriceText_2->SetText(ShopUtils::GetCashPriceText(offer.cashProduct));
        cashMileage->SetInfo(ItemUtils::ITEM_ID_MILEAGE, offer.cashProduct->mileage);
    }
}

void SpecialShopPopup::OnClickCash()
{
    const SpecialShopUtils::Offer offer = offers[static_cast<std::size_t>(index)];
    ShopUtils::Buy(offer.cashProduct, [offer] { return SpecialShopUtils::IsShowOpenInfo(offer); });
}
