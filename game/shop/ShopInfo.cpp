#include "shop/ShopInfo.h"
#include "player/ContentsTimerUtils.h"

SERVER_TABLE(ProductKeyManager)
SERVER_TABLE(ProductDisappearKeyInfoManager)
SERVER_TABLE(ProductAppearKeyInfoManager)
SERVER_TABLE(PremiumPackageInfoManager)
SERVER_TABLE(SpecialShopInfoManager)

template<ProductInitType period>
static void BeginAnew()
{
    for (const auto& [key, record] : ProductKeyManager::Instance()->CurrServerInfos())
        if (record->productType == period)
            record->buyCount = 0;
}
static const DailyResets::Fill daily{ DailyReset::Products, &BeginAnew<ProductInitType::DAILY> };
static const WeeklyResets::Fill weekly{ WeeklyReset::Products, &BeginAnew<ProductInitType::WEEKLY> };
static const MonthlyResets::Fill monthly{ MonthlyReset::Products, &BeginAnew<ProductInitType::MONTHLY> };
