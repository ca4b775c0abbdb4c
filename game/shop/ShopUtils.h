#pragma once
#include "data/MetaImageInfo.h"
#include "engine/Name.h"
#include <functional>
#include <string>
#include <vector>

struct MetaProductInfo;

enum class BuyState { CanBuy, LackMoney, NeedBuyRequiredProdcut, LackCash, NeedMoreBuyCount };

// Everything that is sold: what is offered now, how often it can still be had, and the purchase. A screen only calls Buy, which asks,
// tests and refuses; whoever grants something by himself calls BuyProduct.
namespace ShopUtils {
using Row = MetaProductInfo;
inline const Name ProductKeySkipAd = "Limited_Normal_skip_ad", ProductKeyDailyTicket30d = "Limited_Normal_daily_ticket_30d",
                  ProductKeyConquest30d = "Limited_Normal_conquest_30d", ShopTypeLimited = "Limited", ShopTypePackage = "Package", ShopTypeAsset = "Asset",
                  ShopTypeExchange = "Exchange", SubShopTypeNormal = "Normal", SubShopTypeDaily = "Daily", SubShopTypeWeeklyMonthly = "WeeklyMonthly",
                  SubShopTypeCostume = "Costume", SubShopTypeCash = "Cash", SubShopTypeItem = "Item", SubShopTypeAd = "Advertisement", SubShopEvent = "Event";

const Row* FindMetaProductInfo(Name productKey);
std::vector<const Row*> GetCanCreateProductInfos(Name shopType, Name subShopType); // in the order in which they are shown
bool IsSoldOutLast(Name shopType, Name subShopType);                               // there, once the player comes again; elsewhere each keeps its place
std::vector<Name> GetSubShopTypeInfos1(Name shopType);                             // its tabs
bool IsTimeOutProduct(const Row* row);                                             // not on sale yet, or no more
bool IsClearStageProduct(const Row* row);
bool IsBoughtRequiredProdctKey(const Row* row);

bool IsBuyProductKey(Name productKey);
int GetBuyCount(Name productKey); // in its period
int GetRemainBuyCount(const Row* row);
bool IsRemainBuyCount(const Row* row);
int GetCanBuyCount(const Row* row); // at once, with what the player has
std::string GetBuyCountString(const Row* row);
std::string GetCashPriceText(const Row* row);
const char* GetEndText(const Row* row);             // the id of what stands in place of the price once it can't be bought
ItemAmount GetPrice(const Row* row, int count = 1); // in goods; empty: none
bool IsAdRemove();                                  // the player has bought himself free of adverts
bool IsCashBuy();                                   // anything for real money, ever
double GetAmountBoughtForMoney(Name itemId);        // what came of it in all

// The one answer to a "buy" button: it refuses and says why, lets the player look at what he gets, tests again, and takes the price. An
// exchange needs no second look.
// `isOffered` is asked before each step, for what is there for a time only.
void Buy(const Row* row, std::function<bool()> isOffered = {});
BuyState ComputeBuyState(const Row* row);

bool IsToWatch(const Row* row);                  // two of each a day show him what adverts bring: more are up to him
bool IsToExchange(const Row* row, int many = 1); // so often, for points that have no other use, as those of summons and of the conquest

ItemAmounts GetGoods(const Row* row, int count = 1);
struct Purchase {
    int count = 1;
    bool isRealMoney = false;            // paid elsewhere: the server sends the goods by mail, once it has the save
    std::function<void()> onStored = {}; // it has
};
void BuyProduct(const Row* row, Purchase purchase); // compares nothing with what is there
void AddBuyCount(const Row* row, int count);
void RefreshRedDots();
}
