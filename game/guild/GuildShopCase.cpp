#include "displays/BuyItemSlot.h"
#include "displays/ItemDisplay.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/CountSelector.h"
#include "framework/LocalUtils.h"
#include "framework/PopupManager.h"
#include "framework/SlotGenerator.h"
#include "framework/SwitchComponent.h"
#include "framework/UIButton.h"
#include "guild/GuildPopup.h"
#include "guild/GuildShopUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/ShopProductSlot.h"
#include <algorithm>

// How many of one thing.
class GuildShopConfirmPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildShopConfirmPopup" };
    static Task<> OpenSample()
    {
        co_await PopupManager::ShowPopup<GuildShopConfirmPopup>(MetaInfoManager::metaGuildShopInfos[0], Handler<>([] {}));
    }

    void SetInfo(const MetaGuildShopInfo* next, Handler<> onBought)
    {
        row = next;
        onClickBuy = std::move(onBought);
        countSelector->Object().GetInChildren<TutorialEffectGenerator>()->AddGuideQuestType(makesStronger); // as many as he can pay for
        Refresh();
    }
    void ClickBuyButton()
    {
        if (!GuildShopUtils::BuyProduct(*row, static_cast<int>(countSelector->Value())))
            return;
        onClickBuy();
        if (GuildShopUtils::GetRemainBuyCount(*row) < 1)
            PopupManager::Instance()->HidePopup(this);
        else
            Refresh();
    }
    void OnEnabled() override { ContentsTimerUtils::FollowDays(*this, { this, &GuildShopConfirmPopup::ShowLimit }).Forget(); } // on Mondays there is more
    FIELDS(CommonPopup, itemSlot, itemNameText, remainText, ownDisplay, countSelector, buyCountText, priceDisplay)
    OPERATIONS(GuildShopConfirmPopup, CommonPopup, ClickBuyButton)

private:
    double GetBuyableCount() const
    {
        return std::min<double>(ItemUtils::GetItemAmount(row->priceId) / row->priceAmount, GuildShopUtils::GetRemainBuyCount(*row));
    }
    void ShowPrice(double count)
    {
        buyCountText->SetText(Format("{0} {1}", Text("ui_buy"), static_cast<int>(count)));
        priceDisplay->SetInfo(row->priceId, row->priceAmount * count);
    }
    void ShowLimit()
    {
        remainText->SetText(Format("{0}/{1}", GuildShopUtils::GetRemainBuyCount(*row), row->maxBuyAmount));
        countSelector->SetMost(GetBuyableCount());
    }
    void Refresh()
    {
        itemSlot->SetInfo(row->itemId, row->itemAmount);
        itemNameText->SetText(ItemUtils::GetItemName(row->itemId));
        ownDisplay->SetInfo(row->priceId);
        countSelector->SetInfo(1, 1, GetBuyableCount(), { this, &GuildShopConfirmPopup::ShowPrice });
        ShowPrice(1);
        ShowLimit();
    }

    const MetaGuildShopInfo* row = nullptr;
    Handler<> onClickBuy;
    Needed<BuyItemSlot> itemSlot;
    Needed<Label> itemNameText, remainText, buyCountText;
    Needed<ItemDisplay> ownDisplay;
    Needed<CountSelector> countSelector;
    Needed<PriceDisplay> priceDisplay;
};
POPUP(GuildShopConfirmPopup)

// A card of the building block ProductCard.
class GuildShopProductSlot : public Component {
public:
    void SetInfo(const MetaGuildShopInfo* row, Handler<> onBuy)
    {
        onClickBuy = std::move(onBuy);
        const int left = GuildShopUtils::GetRemainBuyCount(*row);
        well->color = GroundOfGoods(row->id);
        itemSlot->SetInfo(row->itemId, row->itemAmount);
        nameText->SetText(Text(row->localId));
        remainBuyCountText->SetText(Format(Text("ui.shop.buyLimit_weekly"), left, row->maxBuyAmount));
        switchPriceType->SetCase("ITEM");
        priceDisplay->SetInfo(row->priceId, row->priceAmount);
        priceDisplay->SetColor("#FFFFFF"); // pale red where it is too high
        purchaseBtn->SetRefusing(left < 1 || !ItemUtils::HasItem(row->priceId, row->priceAmount));
        purchaseBtn->Object().GetOrAdd<TutorialEffectGenerator>().LeadOnlyTo(row == GuildShopUtils::FindNext() ? std::optional(makesStronger) : std::nullopt);
        purchaseableSwitch->SetCase(left < 1 ? "Purchased" : "Purchaseable");
    }
    void OnClickPurchaseBtn() { onClickBuy(); }
    FIELDS(Component, well, itemSlot, nameText, remainBuyCountText, switchPriceType, priceDisplay, purchaseBtn, purchaseableSwitch)
    OPERATIONS(GuildShopProductSlot, Component, OnClickPurchaseBtn)

private:
    Handler<> onClickBuy;
    Needed<Image> well;
    Needed<BuyItemSlot> itemSlot;
    Needed<Label> nameText, remainBuyCountText;
    Needed<SwitchComponent> switchPriceType, purchaseableSwitch;
    Needed<UIButton> purchaseBtn;
    Needed<PriceDisplay> priceDisplay;
};
COMPONENT(GuildShopProductSlot)

class GuildShopCase : public CaseInitializer {
public:
    void Init(std::string) override
    {
        coins->SetInfo(ItemUtils::ITEM_ID_GUILD_COIN);
        RefreshShopSlots();
    }
    FIELDS(CaseInitializer, products, coins)

private:
    void RefreshShopSlots()
    {
        products->Show<GuildShopProductSlot>(MetaInfoManager::metaGuildShopInfos.Rows(),
            [this](GuildShopProductSlot& slot, const MetaGuildShopInfo* row) { slot.SetInfo(row, [this, row] { OnClickBuy(row); }); });
    }
    void OnClickBuy(const MetaGuildShopInfo* row)
    {
        if (GuildShopUtils::CanBuyProduct(*row, 1))
            PopupManager::ShowPopup<GuildShopConfirmPopup>(row, Handler<>(this, &GuildShopCase::RefreshShopSlots)).Forget();
    }

    Needed<SlotGenerator> products;
    Needed<ItemDisplay> coins;
};
COMPONENT(GuildShopCase)
TAB_PAGE(GuildPages, GuildTab::GuildShop, GuildShopCase, "templates/guild/GuildShopPage")
