#pragma once
#include "data/ShopTables.h"
#include "player/ServerManager.h"

// What was bought, by product key: how often since its count began anew. A record stays for good.
class ProductKeyInfo : public ServerInfo {
public:
    ProductInitType productType{};
    Name productId;
    Saved<int> buyCount;
    FIELDS(ServerInfo, productType, productId, buyCount)
};
class ProductKeyManager : public ServerManager<ProductKeyManager, ProductKeyInfo, &ProductKeyInfo::productId> {};

// Keys that purchases have set; products that name one are no longer offered.
class ProductDisappearKeyInfo : public ServerInfo {
public:
    Name disappearKey;
    int buyCount = 0;
    FIELDS(ServerInfo, disappearKey, buyCount)
};
class ProductDisappearKeyInfoManager : public ServerManager<ProductDisappearKeyInfoManager, ProductDisappearKeyInfo, &ProductDisappearKeyInfo::disappearKey> {};

class ProductAppearKeyInfo : public ServerInfo {
public:
    Name appearKey;
    FIELDS(ServerInfo, appearKey)
};
class ProductAppearKeyInfoManager : public ServerManager<ProductAppearKeyInfoManager, ProductAppearKeyInfo, &ProductAppearKeyInfo::appearKey> {};

// A purchase that goes on giving: so many daily receipts, or a benefit up to a moment.
class PremiumPackageInfo : public ServerInfo {
public:
    int premiumId = 0;
    Saved<int> remainCount;
    Saved<DateTime> receiveTime;
    Saved<bool> isOn = true; // today's receipt waits
    Saved<DateTime> endTime;
    FIELDS(ServerInfo, premiumId, remainCount, receiveTime, isOn, endTime)
};
class PremiumPackageInfoManager : public ServerManager<PremiumPackageInfoManager, PremiumPackageInfo, &PremiumPackageInfo::premiumId> {};

// A special offer that has come up: when its present time began.
class SpecialShopInfo : public ServerInfo {
public:
    int condition_key = 0, condition_value = 0; // a number of SpecialShopCondition, and which offer of it
    Saved<DateTime> open_special_shop_time;
    int is_again_popup = 0, shop_type = 0;
    FIELDS(ServerInfo, condition_key, condition_value, open_special_shop_time, is_again_popup, shop_type)
};
class SpecialShopInfoManager
    : public ServerManager<SpecialShopInfoManager, SpecialShopInfo, &SpecialShopInfo::condition_key, &SpecialShopInfo::condition_value> {
protected:
    void Refreshed() override { MarkAll(); }
};
