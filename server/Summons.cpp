#include "data/MissionTables.h"
#include "data/SummonRules.h"
#include "engine/Rounding.h"
#include "network/ServerUtils.h"
#include "server/Calendar.h"
#include "server/Chance.h"
#include "server/PlayerRows.h"
#include <algorithm>
#include <map>

using namespace GameServer;
using enum GuideQuestType;

// The server draws what a summon brings, by the chances that players are shown, and books its price, its pieces and what it counts for the
// guide quest at once: they hold even if the player's game ends before it can save them.
namespace {
constexpr std::string_view equipmentTable = "User_SummonEquipmentInfo", tacticsTable = "User_SummonTacticsInfo", choicesTable = "User_SteleSelectInfo";

// Pieces with their chances. Those are rounded, so what counts is their share of the sum.
class Pot {
public:
    Pot(const MetaSummonInfo& row, auto&& isIn)
    {
        std::vector<double> shares;
        for (std::size_t i = 0; i < std::min(row.rewardList.size(), row.ratioList.size()); i++)
            if (isIn(row.rewardList[i])) {
                pieces.push_back(row.rewardList[i]);
                shares.push_back(row.ratioList[i]);
            }
        if (pieces.empty())
            throw Refusal("nothing can be drawn there");
        share = { shares.begin(), shares.end() };
    }
    int Draw() { return pieces[share(Chance())]; }

private:
    std::vector<int> pieces;
    std::discrete_distribution<std::size_t> share;
};
constexpr auto all = [](int) { return true; };

int CountOf(const Request& request, const MetaSummonInfo& row)
{
    const double amount = request.Number("amount");
    for (const int count : { row.smallCount, row.largeCount, row.hugeCount })
        if (amount == count)
            return count;
    throw Refusal("there is no summon of so many");
}

// The player's row with this key, or a new one.
Json ProgressOf(const Request& request, std::string_view table, Json key)
{
    if (Json row = PlayerRows(request.database, request.player).Find(table, key))
        return row;
    key.Set("summon_exp", 0);
    key.Set("receive_count", 0);
    return key;
}

// Far from the end of its range, whatever an operator has written there.
int ExpOf(const Json& progress) { return std::clamp(ToInteger(progress["summon_exp"].Number()), 0, 1'000'000'000); }

void Store(const Request& request, std::string_view table, const Json& row) { PlayerRows(request.database, request.player).Merge(table, row); }

// Says what he has paid with: tickets may have come since he pressed the button.
std::string Pay(const Request& request, const MetaSummonInfo& row, int count)
{
    PlayerRows rows(request.database, request.player);
    const SummonRules::Price price = SummonRules::ComputePrice(row, count, rows.AmountOf(row.ticketId));
    rows.Pay({ { price.itemId, price.amount } });
    if (price.mileage > 0)
        rows.AddItems({ { "item_free_mileage", price.mileage } });
    return price.itemId.Text();
}
void Keep(const Request& request, std::string_view table, Json key, const char* column, const std::vector<int>& drawn)
{
    std::map<int, int> counts;
    for (const int piece : drawn)
        counts[piece]++;
    for (const auto& [piece, count] : counts) {
        key.Set(column, piece);
        PlayerRows(request.database, request.player).AddPieces(table, key, count);
    }
}

// For the guide quest that is the present one: the tickets for it come only once.
void Count(const Request& request, GuideQuestType what, int count)
{
    PlayerRows rows(request.database, request.player);
    const auto next = rows.Of("User_GuideQuestReceiveInfo").Items().size();
    if (const auto& quests = MetaInfoManager::metaGuideQuestInfos; next < quests.Count() && quests[next]->questType == what)
        rows.Add("User_GuideQuestProgressInfo", Json::Object{ { "questId", quests[next]->id } }, "progress", count);
}

// --- equipment -------------------------------------------------------------------------------------------------------

Reply SummonEquipment(const Request& request)
{
    const int type = request.Integer("equip_type");
    Json progress = ProgressOf(request, equipmentTable, Json::Object{ { "equip_type", type } });
    const int exp = ExpOf(progress);
    const int level = SummonRules::ComputeLevel(static_cast<EquipType>(type), exp);
    if (level == 0)
        throw Refusal("this isn't summoned");
    const MetaSummonEquipmentInfo& row = *SummonRules::GetLevels(static_cast<EquipType>(type))[static_cast<std::size_t>(level) - 1];

    const int count = CountOf(request, row);
    Pot pot(row, all);
    std::vector<int> drawn(static_cast<std::size_t>(count));
    std::ranges::generate(drawn, [&pot] { return pot.Draw(); });
    progress.Set("summon_exp", exp + count);
    Store(request, equipmentTable, progress);
    const std::string paidItemId = Pay(request, row, count);
    Keep(request, "User_EquipmentItemInfo", Json::Object{ { "equipType", type } }, "itemId", drawn);
    constexpr GuideQuestType asked[] = { summon_weapon, summon_armor, summon_ring, summon_wallet, summon_bell, summon_sword }; // by EquipType
    Count(request, asked[type], count);
    return Json(Json::Object{
        { "equip_type", type }, { "reward_list", ServerUtils::ComputeStringServerIntList(drawn) }, { "summonInfo", progress }, { "paidItemId", paidItemId } });
}

// --- skills, passives, pets, steles ----------------------------------------------------------------------------------

Json ChoiceOf(const Request& request, const std::string& eventKey)
{
    const Json choice = ProgressOf(request, choicesTable, Json::Object{ { "event_key", eventKey } });
    return DateTime::Parse(choice["reset_time"].String()) > request.now ? choice : Json();
}

Json FindEvent(const Request& request, auto&& isMeant)
{
    for (const Json& entry : Calendar(request.database, request.now).Items())
        if (IsRunning(entry, request.now) && isMeant(entry))
            return entry;
    return {};
}

enum { FixedPickup = 2, SteleOfChoice = 12 }; // event types

// The event that favours this piece now and counts its summons under this key. The key of a chosen stele ends with its week.
Json FindFavour(const Request& request, TacticsType type, int piece, const std::string& key)
{
    return FindEvent(request, [&](const Json& entry) {
        const std::string& eventKey = entry["event_key"].String();
        if (entry["event_type"].Integer() == FixedPickup)
            return eventKey == key && entry["value_1"].Number() == static_cast<int>(type) && entry["value_2"].Number() == piece;
        if (entry["event_type"].Integer() != SteleOfChoice || type != TacticsType::Stele)
            return false;
        const Json choice = ChoiceOf(request, eventKey);
        return choice && choice["selectedPickupItemId"].Integer() == piece
            && SummonRules::GetStelePickupKey(eventKey, DateTime::Parse(choice["reset_time"].String())) == key;
    });
}

struct Gauge {
    int exp, filled; // how many summons, and how often they have filled it
};

// The summon that fills the gauge draws among the best alone. An event's rewards are counted in the same column, by the client.
std::vector<int> DrawPieces(const MetaSummonTacticsInfo& row, TacticsType type, int count, bool fillsGauge, Gauge& gauge)
{
    const auto rarityOf = [type](int piece) {
        const MetaImageInfo* found = SummonRules::FindPiece(type, piece);
        return found ? found->rarityType : 0;
    };
    const int best = rarityOf(std::ranges::max(row.rewardList, {}, rarityOf));
    Pot pot(row, all), bestOnes(row, [&](int piece) { return rarityOf(piece) == best; });
    std::vector<int> drawn;
    for (int left = count; left > 0; left--) {
        gauge.exp++;
        const bool isFull = fillsGauge && gauge.exp / row.requireLevelUpExp > gauge.filled;
        gauge.filled += isFull;
        drawn.push_back(isFull ? bestOnes.Draw() : pot.Draw());
    }
    return drawn;
}

// Counts them for the stele that the player has chosen.
Json CountForChoice(const Request& request, const std::string& eventKey, int count)
{
    Json choice = ChoiceOf(request, eventKey);
    for (const char* column : { "summonCount", "summonExp" })
        choice.Set(column, choice[column].Integer() + count);
    Store(request, choicesTable, choice);
    return choice;
}

Reply SummonTactics(const Request& request)
{
    const auto type = static_cast<TacticsType>(request.Integer("tactics_type"));
    const std::string key = request.Text("event_key", "");
    const int favoured = request.Integer("pickupItemId");
    const MetaSummonTacticsInfo* row = SummonRules::FindMetaInfo(type, favoured);
    const bool isUsual = favoured < 0 && key.empty();
    const Json event = isUsual ? Json() : FindFavour(request, type, favoured, key);
    if (!row || (!isUsual && !event))
        throw Refusal("this summon isn't offered now");

    Json progress = ProgressOf(request, tacticsTable, Json::Object{ { "tactics_type", static_cast<int>(type) }, { "event_key", key } });
    const int exp = ExpOf(progress), count = CountOf(request, *row);
    Gauge gauge{ exp, std::max(ToInteger(progress["receive_count"].Number()), isUsual ? exp / row->requireLevelUpExp : 0) };
    const std::vector<int> drawn = DrawPieces(*row, type, count, isUsual, gauge);
    progress.Set("summon_exp", gauge.exp);
    progress.Set("receive_count", gauge.filled);
    progress.Set("selectedPickupItemId", favoured);
    Store(request, tacticsTable, progress);
    const std::string paidItemId = Pay(request, *row, count);
    const WornKind& kind = *std::ranges::find(wornKinds, type, &WornKind::type);
    Keep(request, kind.table, Json::EmptyObject(), kind.key, drawn);
    constexpr GuideQuestType asked[] = { summon_activeSkill, summon_passiveSkill, summon_pet }; // by TacticsType
    if (static_cast<std::size_t>(type) < std::size(asked))
        Count(request, asked[static_cast<std::size_t>(type)], count);
    Json answer = Json::Object{ { "tactics_type", static_cast<int>(type) }, { "reward_list", ServerUtils::ComputeStringServerIntList(drawn) },
        { "summonInfo", progress }, { "paidItemId", paidItemId } };
    if (event["event_type"].Integer() == SteleOfChoice)
        answer.Set("steleSelectInfo", CountForChoice(request, event["event_key"].String(), count));
    return answer;
}

Reply SelectStelePickup(const Request& request)
{
    const std::string key = request.Text("event_key");
    const int piece = request.Integer("pickupItemId");
    const auto isMeant = [&](const Json& entry) { return entry["event_type"].Integer() == SteleOfChoice && entry["event_key"].String() == key; };
    if (piece < 0 || !SummonRules::FindMetaInfo(TacticsType::Stele, piece) || !FindEvent(request, isMeant))
        throw Refusal("this can't be chosen");
    if (ChoiceOf(request, key))
        throw Refusal("the player has chosen for this week");
    const DateTime end = SummonRules::GetStelePickupResetTime(request.now);
    const Json choice = Json::Object{ { "weekIndex", end.DayNumber() / 7 }, { "event_key", key }, { "selectedPickupItemId", piece }, { "summonCount", 0 },
        { "summonExp", 0 }, { "select_time", request.now.Text() }, { "week_start_time", end.AddDays(-7).Text() }, { "reset_time", end.Text() } };
    Store(request, choicesTable, choice);
    return choice;
}

const Paths paths{
    { "GameDB/Server/SummonEquipment.php", &SummonEquipment },
    { "GameDB/Server/SummonTactics.php", &SummonTactics },
    { "GameDB/Server/SelectStelePickup.php", &SelectStelePickup },
};
}
