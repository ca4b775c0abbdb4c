#include "shop/ShopProductBuyPopup.h"
#include "shop/ShopProductSlot.h"
#include "shop/ShopUtils.h"

POPUP(ShopProductBuyPopup)

Task<> ShopProductBuyPopup::OpenSample() { co_await CreatePopup(ShopUtils::FindMetaProductInfo(ShopUtils::ProductKeyDailyTicket30d), [] {}); }

void ShopProductBuyPopup::SetInfo(const MetaProductInfo* product, std::function<void()> onClickBuy)
{
    Get<ShopProductSlot>()->SetInfo(product, [onClickBuy = std::move(onClickBuy)] {
        const auto buy = onClickBuy; // the popup may be filled anew meanwhile
        PopupManager::Instance()->HidePopup<ShopProductBuyPopup>();
        buy();
    });
}
