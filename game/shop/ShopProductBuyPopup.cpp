#include "shop/ShopProductBuyPopup.h"
#include "engine/Layout.h"
#include "framework/SlotGenerator.h"
#include "player/ContentsTimerUtils.h"
#include "shop/ShopProductSlot.h"
#include "shop/ShopUtils.h"

POPUP(ShopProductBuyPopup)

Task<> ShopProductBuyPopup::OpenSample()
{
    co_await CreatePopup(ShopUtils::FindMetaProductInfo(ShopUtils::ProductKeyDailyTicket30d), [] {});
}

void ShopProductBuyPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    ContentsTimerUtils::FollowDays(*this, { Get<ShopProductSlot>(), &ShopProductSlot::RefreshUI }).Forget(); // more can be had
}

void ShopProductBuyPopup::SetInfo(const MetaProductInfo* product, std::function<void()> onClickBuy)
{
    Get<ShopProductSlot>()->SetInfo(product, [onClickBuy = std::move(onClickBuy)] {
        const auto buy = onClickBuy; // the popup may be filled anew meanwhile
        PopupManager::Instance()->HidePopup<ShopProductBuyPopup>();
        buy();
    });
    const bool areFew = goods->GetSlotCount() <= 5; // there is room to look at them
    goods->Get<GridLayout>()->SetSpacing(areFew ? Vec2{ 80, 40 } : Vec2{ 28, 40 });
    for (const auto& slot : goods->GetSlots())
        slot->SetLocalScale(areFew ? Vec3{ 1.3f, 1.3f, 1 } : Vec3{ 1, 1, 1 });
}
