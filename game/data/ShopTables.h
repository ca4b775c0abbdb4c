#pragma once
#include "data/MetaImageInfo.h"

// Summons, products and offers, and the buffs that adverts give.

NAMED_ENUM(ProductInitType, DAILY, WEEKLY, MONTHLY, NONE, Special)

// What all kinds of summons have.
struct MetaSummonInfo : MetaImageInfo {
    int pickupItemId = 0;
    int requireLevelUpExp = 0;   // summons that end this level
    std::vector<int> rewardList; // ids that can be drawn, with their chances
    std::vector<float> ratioList;
    Name priceId;
    double priceAmount = 0;
    int smallCount = 0, largeCount = 0, hugeCount = 0; // of the three buttons
    Name ticketId;                                     // used first
    double mileageAmount = 0;                          // for each summon without a ticket
    FIELDS(
        MetaImageInfo, pickupItemId, requireLevelUpExp, rewardList, ratioList, priceId, priceAmount, smallCount, largeCount, hugeCount, ticketId, mileageAmount)
};

// One level of summoning a kind of equipment.
struct MetaSummonEquipmentInfo : MetaSummonInfo {
    int equip_type = 0; // a number of EquipType
    int level = 0;
    Name levelRewardItemId;
    double levelRewardItemAmount = 0;
    FIELDS(MetaSummonInfo, equip_type, level, levelRewardItemId, levelRewardItemAmount)
};
struct MetaSummonTacticsInfo : MetaSummonInfo {
    int tactics_type = 0; // a number of TacticsType
    FIELDS(MetaSummonInfo, tactics_type)
};
struct MetaSummonTacticsPickupInfo {
    int id = 0; // those above 9 belong to steles
    int level = 0;
    int requireExp = 0;
    int rewardItemAmount = 0;
    FIELDS_ROOT(id, level, requireExp, rewardItemAmount)
};

struct MetaProductInfo {
    Name productKey;
    Name shopType, subShopType; // tabs
    Name subShopImgPath;
    Name googleProductId, iosProductId;
    int showOrder = 0;
    PriceType priceType{};
    Name priceItemId;
    double priceItemAmount = 0;
    Name priorPriceItemId; // paid instead by who has enough of it
    double priorPriceItemAmount = 0;
    int mileage = 0;
    std::string store_price; // shown for real money
    std::vector<Name> itemIds;
    std::vector<double> itemCounts;
    int buyCount = 0; // in each period; below 1: any number
    ProductInitType productInitType{};
    int stageLevel = 0;
    DateTime startDate, endDate;
    std::vector<Name> requiredProducts;          // to be bought before
    std::vector<Name> appearKeys, disappearKeys; // listed once all the first are bought; gone once one of the others is
    Name disappearItemId;                        // gone for who has one
    bool isDisappear = false;                    // for those keys, and when sold out
    std::string appearVersion;                   // the lowest client that lists it
    EquipType summonType{};                      // whose summon level it needs
    int summonLevel = 0;
    bool isHighlight = false;
    int efficiencyRatio = 0; // a badge when above 100
    Name imgPath;
    Name localId, descId;
    Name soldoutKeys; // sold out together with this product
    FIELDS_ROOT(productKey, shopType, subShopType, subShopImgPath, googleProductId, iosProductId, showOrder, priceType, priceItemId, priceItemAmount,
        priorPriceItemId, priorPriceItemAmount, mileage, store_price, itemIds, itemCounts, buyCount, productInitType, stageLevel, startDate, endDate,
        requiredProducts, appearKeys, disappearKeys, disappearItemId, isDisappear, appearVersion, summonType, summonLevel, isHighlight, efficiencyRatio,
        imgPath, localId, descId, soldoutKeys)
};

struct MetaSpecialShopInfo : MetaImageInfo {
    Name backImgPath;
    std::string cashProductKeys, productKeys; // keys as one text
    Name conditionKey;                        // what opens the offer
    int conditionValue = 0;
    std::string value;
    int popupAgainIfNotBuy = 0, popupAgainDay = 0; // shown again after so many days
    Name tab;
    int specialShopType = 0;
    FIELDS(
        MetaImageInfo, backImgPath, cashProductKeys, productKeys, conditionKey, conditionValue, value, popupAgainIfNotBuy, popupAgainDay, tab, specialShopType)
};

struct MetaShopProductAlarmInfo {
    int id = 0;
    bool dontShowIfBuy = false;
    Name productKey;
    Name contentsLockDataId; // must be open
    Name title, desc1, desc2;
    Name imgPath;
    FIELDS_ROOT(id, dontShowIfBuy, productKey, contentsLockDataId, title, desc1, desc2, imgPath)
};

struct MetaAdBuffInfo : MetaImageInfo {
    StatId statId;
    int order = 0;
    ReinforceData buffValueReinforceData, expReinforceData;
    Name priceId;
    int maxLevel = 0;
    FIELDS(MetaImageInfo, statId, order, buffValueReinforceData, expReinforceData, priceId, maxLevel)
};

namespace MetaInfoManager {
inline const MetaTable<MetaSummonEquipmentInfo> META_SUMMON_EQUIPMENT_INFO{ "SummonEquipmentInfo" };
inline const MetaList metaSummonEquipmentInfos{ META_SUMMON_EQUIPMENT_INFO };

inline const MetaTable<MetaSummonTacticsInfo> META_SUMMON_TACTICS_INFO{ "SummonTacticsInfo" };
inline const MetaList metaSummonTacticsInfos{ META_SUMMON_TACTICS_INFO };

inline const MetaTable<MetaSummonTacticsPickupInfo> META_SUMMON_TACTICS_PICKUP_INFO{ "SummonTacticsPickupInfo" };
inline const MetaList metaSummonTacticsPickupInfos{ META_SUMMON_TACTICS_PICKUP_INFO };

inline const MetaTable<MetaProductInfo> META_PRODUCT_INFO{ "ShopProductInfo" };
inline const MetaList metaProductInfos{ META_PRODUCT_INFO };

inline const MetaTable<MetaSpecialShopInfo> META_SPECIAL_SHOP_INFO{ "SpecialShopInfo" };
inline const MetaList metaSpecialShopInfos{ META_SPECIAL_SHOP_INFO };

inline const MetaTable<MetaShopProductAlarmInfo> META_SHOP_PRODUCT_ALARM_INFO{ "ShopProductAlarmInfo" };
inline const MetaList metaShopProductAlarmInfos{ META_SHOP_PRODUCT_ALARM_INFO };

inline const MetaTable<MetaAdBuffInfo> META_AD_BUFF_INFO{ "AdBuffInfo" };
inline const MetaList metaAdBuffInfos{ META_AD_BUFF_INFO };
inline const MetaMap metaAdBuffInfoDic{ META_AD_BUFF_INFO, &MetaAdBuffInfo::statId, Repeats::KeepFirst };
}
