#include "data/MetaInfoManager.h"
#include "data/ResetRules.h"
#include "data/ShopTables.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/Rounding.h"
#include "server/Mail.h"
#include "server/Saves.h"
#include <algorithm>

using namespace GameServer;

// What was bought for money comes by mail. No request tells of a purchase: a save does, in which a product was bought more often than in the one before.
static const SqlTables tables{ "paid_goods",
    {
        "CREATE TABLE paid_goods (player INTEGER, game_server INTEGER, product TEXT, count INTEGER, time TEXT, PRIMARY KEY (player, game_server, product)) WITHOUT ROWID",
    } };

// Products that may be bought again start from 0 with the next day, week or month.
static bool HasBegunAnew(ProductInitType kind, DateTime before, DateTime now)
{
    switch (kind) {
    case ProductInitType::DAILY: return ResetRules::IsNewDay(before, now);
    case ProductInitType::WEEKLY: return ResetRules::IsNewWeek(before, now);
    case ProductInitType::MONTHLY: return ResetRules::IsNewMonth(before, now);
    default: return false;
    }
}

static void SendGoods(const Request& request, const Json& row)
{
    const MetaProductInfo* product =
        FirstOf(MetaInfoManager::metaProductInfos, row["productId"].String(), [](const MetaProductInfo* each) { return each->productKey.Text(); });
    if (!product || product->priceType != PriceType::CASH)
        return;
    const Player& player = request.player;
    const int count = std::max(ToInteger(row["buyCount"].Number()), 0);
    const auto known = request.database.First(
        "SELECT count, time FROM paid_goods WHERE player = ? AND game_server = ? AND product = ?", player.id, player.gameServer, product->productKey.Text());
    const bool counts = known && !HasBegunAnew(product->productInitType, (*known)[1].Time(), request.now);
    const int before = counts ? static_cast<int>((*known)[0].Integer()) : 0;
    if (count <= before) // also when the game tells of fewer than before: they were delivered
        return;
    ItemAmounts goods = JoinAmounts(product->itemIds, product->itemCounts);
    for (ItemAmount& item : goods)
        item.amount *= count - before;
    constexpr int aYear = 365; // what was paid for outlasts a long absence
    Send(request.database, request.now, { .player = player.id, .title = "mail_purchase_title", .body = "mail_purchase_body", .goods = goods, .days = aYear });
    request.database.Run("REPLACE INTO paid_goods VALUES (?, ?, ?, ?, ?)", player.id, player.gameServer, product->productKey.Text(), count, request.now);
}
static const SavedRowWatcher watcher{ "User_ProductKeyInfo",
    +[](const Request& request, const Json::Array& rows) {
        for (const Json& row : rows)
            SendGoods(request, row);
    } };
