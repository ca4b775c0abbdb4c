#include "data/HideoutRules.h"
#include "server/Mail.h"
#include "server/PlayerRows.h"
#include "server/Saves.h"
#include <algorithm>
#include <cmath>

using namespace GameServer;

// The hideout's buildings, wherever their player plays. What one has made in fractions of a piece waits in `rests`, by item.
static const SqlTables tables{ "buildings",
    {
        "CREATE TABLE buildings (player INTEGER, type INTEGER, level INTEGER, paid TEXT, is_rising INTEGER, started TEXT, rests TEXT, PRIMARY KEY (player, type)) WITHOUT ROWID",
    } };

namespace {
using Row = MetaAjitoBuildInfo;

struct Building {
    BuildType type{};
    int level = 0;
    DateTime paid; // its stores were emptied then
    bool isRising = false;
    DateTime started; // of the level-up
    Json rests = Json::EmptyObject();

    const Row& Level() const { return *MetaInfoManager::metaAjitoBuildInfos.Find(type)[static_cast<std::size_t>(level)]; }
    bool IsHighest() const { return level + 1 >= static_cast<int>(MetaInfoManager::metaAjitoBuildInfos.Find(type).Count()); }
};

std::vector<Building> Read(Database& database, std::int64_t player)
{
    std::vector<Building> buildings;
    for (const SqlRow& row : database.All("SELECT type, level, paid, is_rising, started, rests FROM buildings WHERE player = ? ORDER BY type", player)) {
        Building building{ static_cast<BuildType>(row[0].Integer()), static_cast<int>(row[1].Integer()), row[2].Time(), row[3].Integer() != 0, row[4].Time(),
            Json::Parse(row[5].Text()) };
        const auto levels = static_cast<int>(MetaInfoManager::metaAjitoBuildInfos.Find(building.type).Count());
        building.level = std::min(building.level, levels - 1);
        if (levels) // else the tables have dropped it
            buildings.push_back(std::move(building));
    }
    return buildings;
}
void Store(const Request& request, const Building& building)
{
    request.database.Run("REPLACE INTO buildings VALUES (?, ?, ?, ?, ?, ?, ?)", request.player.id, static_cast<int>(building.type), building.level,
        building.paid, building.isRising, building.started, building.rests.Text());
}

Json List(Database& database, const Player& player)
{
    Json list = Json::EmptyArray();
    for (const Building& building : Read(database, player.id))
        list.Add(Json::Object{ { "playerId", std::to_string(player.id) }, { "buildType", static_cast<int>(building.type) }, { "level", building.level },
            { "last_reward_time", building.paid.Text() }, { "level_up_start_time", building.started.Text() }, { "is_level_up_start", building.isRising } });
    return list;
}
const LoadedList loaded{ "buildInfos", &List };

// The player has what a building gives and pays for it with the same step, even if his game ends before it can save that. What his own
// bonus adds comes with his save.
void Book(const Request& request, const ItemAmounts& goods, const ItemAmounts& prices = {})
{
    PlayerRows rows(request.database, request.player);
    rows.Pay(prices);
    rows.AddItems(goods);
}

// Whole pieces of what has been made; begun ones and begun minutes count the next time, unless the store was full.
ItemAmounts TakeOut(Building& building, DateTime now)
{
    const Row& row = building.Level();
    const std::int64_t made = std::max<std::int64_t>(0, (now - building.paid).WholeSeconds() / 60);
    const std::int64_t minutes = std::min<std::int64_t>(made, row.maxRewardMinutes);
    ItemAmounts pieces;
    for (const ItemAmount& item : JoinAmounts(row.minuteRewardIds, row.minuteRewardAmounts)) {
        constexpr double slip = 1e-6; // ten tenths are a whole one
        const double sum = building.rests[item.itemId.Text()].Number() + item.amount * static_cast<double>(minutes), whole = std::floor(sum + slip);
        building.rests.Set(item.itemId.Text(), sum - whole);
        pieces.push_back({ item.itemId, whole });
    }
    building.paid = made > minutes ? now : std::min(now, building.paid + TimeSpan{ minutes * TimeSpan::minute });
    return pieces;
}
Json AmountsById(const ItemAmounts& pieces)
{
    Json amounts = Json::EmptyObject();
    for (const ItemAmount& piece : pieces)
        amounts.Set(piece.itemId.Text(), piece.amount);
    return amounts;
}

BuildType AskedType(const Request& request)
{
    const auto type = static_cast<BuildType>(request.Integer("buildType"));
    if (MetaInfoManager::metaAjitoBuildInfos.Find(type).IsEmpty())
        throw Refusal("there is no such building");
    return type;
}
std::optional<Building> Find(const Request& request)
{
    const std::vector<Building> buildings = Read(request.database, request.player.id);
    const auto found = std::ranges::find(buildings, AskedType(request), &Building::type);
    return found == buildings.end() ? std::nullopt : std::optional(*found);
}
Building Asked(const Request& request)
{
    if (auto found = Find(request))
        return *found;
    throw Refusal("this building doesn't stand yet");
}
Json Answer(const Request& request, Json more = Json::EmptyObject())
{
    more.Set("buildInfos", List(request.database, request.player));
    return more;
}

Reply SetBuildingLevelUp(const Request& request)
{
    Building building = Asked(request);
    if (building.isRising || building.IsHighest())
        throw Refusal(building.isRising ? "its next level is being built" : "this is its highest level");
    building.isRising = true;
    building.started = request.now;
    Store(request, building);
    Book(request, {}, JoinAmounts(building.Level().levelUpPriceIds, building.Level().levelUpPriceAmounts));
    return Answer(request);
}

Reply AddBuildingLevel(const Request& request)
{
    std::optional<Building> building = Find(request);
    if (!building) {
        Store(request, { .type = AskedType(request), .paid = request.now, .started = request.now });
        return Answer(request);
    }
    const bool isPaid = request.Integer("isFastLevelUp") == 1;
    if (!building->isRising || (!isPaid && request.now < building->started + TimeSpan::Seconds(building->Level().levelUpSeconds)))
        throw Refusal("its next level isn't ready");
    const auto pieces = TakeOut(*building, request.now);
    const auto price = isPaid ? HideoutRules::ComputeFastPrice(building->Level(), building->started, request.now) : std::nullopt;
    Book(request, pieces, price ? ItemAmounts{ { building->Level().fastLevelUpPriceId, price->amount } } : ItemAmounts{});
    building->level++;
    building->isRising = false;
    Store(request, *building);
    return Answer(request, Json::Object{ { "rewardAmounts", AmountsById(pieces) }, { "fastLevelUpPrice", price ? price->amount : 0 } });
}

Reply GetBuildingReward(const Request& request)
{
    Building building = Asked(request);
    const auto pieces = TakeOut(building, request.now);
    Book(request, pieces);
    Store(request, building);
    return Answer(request, Json::Object{ { "rewardAmounts", AmountsById(pieces) } });
}

Reply GetAllBuildingReward(const Request& request)
{
    ItemAmounts all;
    for (Building& building : Read(request.database, request.player.id)) {
        std::ranges::copy(TakeOut(building, request.now), std::back_inserter(all));
        Store(request, building);
    }
    Book(request, all);
    const GoodsText text = Write(all);
    return Answer(request, Json::Object{ { "rewardIds", text.items }, { "rewardAmounts", text.amounts } });
}

const Paths paths{
    { "GameDB/AjitoBuildInfo/SetBuildingLevelUp.php", &SetBuildingLevelUp },
    { "GameDB/AjitoBuildInfo/AddBuildingLevel.php", &AddBuildingLevel },
    { "GameDB/AjitoBuildInfo/GetBuildingReward.php", &GetBuildingReward },
    { "GameDB/AjitoBuildInfo/GetAllBuildingReward.php", &GetAllBuildingReward },
};
}
