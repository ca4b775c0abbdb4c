#include "server/Conquest.h"
#include "data/ConquestRules.h"
#include "data/ConquestTables.h"
#include "data/ConstantTables.h"
#include "data/GuildTables.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/Rounding.h"
#include "server/Calendar.h"
#include "server/Jobs.h"
#include "server/Mail.h"
#include "server/PlayerRows.h"
#include "server/Ranks.h"
#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

using namespace GameServer;

static const SqlTables tables{ "conquest",
    {
        // Sums of the season, and what wasn't taken yet: that outlasts it.
        "CREATE TABLE medals (player INTEGER, node INTEGER, amount REAL, bonus REAL, untaken REAL, paid TEXT, PRIMARY KEY (player, node)) WITHOUT ROWID",
    } };

namespace {
constexpr const char *waitingBoards = "ConquestWait_{0}", *rankedBoards = "ConquestNode_{0}", *seasonBoard = "ConquestSeason";
using Node = MetaContentsConquestInfo;

MetaRows<Node> Nodes(Database& database, DateTime now)
{
    constexpr int conquestMap = 5;
    const Json calendar = Calendar(database, now);
    const auto map = std::ranges::find_if(calendar.Items(), [](const Json& entry) { return entry["event_type"].Integer() == conquestMap; });
    return MetaInfoManager::metaContentsConquestInfos.Under(map == calendar.Items().end() ? 1 : static_cast<int>((*map)["value_1"].Integer()));
}
const Node& FindNode(const Request& request, int id)
{
    for (const Node* node : Nodes(request.database, request.now))
        if (node->nodeId == id)
            return *node;
    throw Refusal(Format("there is no fort {0}", id));
}
const Node& FindNode(const Request& request) { return FindNode(request, request.Integer("nodeId")); }

// --- medals ----------------------------------------------------------------------------------------------------------

struct Medals {
    int node = 0;
    double amount = 0, bonus = 0;
};

double PackageBonus(Database& database, std::int64_t player, DateTime due)
{
    const auto package = database.First(
        "SELECT json_extract(r.data, '$.endTime') FROM player_rows r JOIN accounts a ON a.id = r.player AND a.game_server = r.game_server "
        "WHERE r.player = ? AND r.name = 'User_PremiumPackageInfo' AND json_extract(r.data, '$.premiumId') = 1",
        player);
    return package && (*package)[0].Time() > due ? MetaInfoManager::metaGameConstantInfo->conquestProductBonus : 0;
}

// Once a day, for everybody within the places of a fort; for the best three of his if he stands on more.
void PayMedals(Database& database, DateTime due)
{
    std::map<std::int64_t, std::vector<Medals>> earned;
    for (const Node* node : Nodes(database, due)) {
        const int seasonIndex = ConquestRules::GetSeasonIndex(due);
        const MetaContentsConquestSeasonInfo* season = MetaInfoManager::metaContentsConquestSeasonInfos.Find(seasonIndex, node->nodeId);
        int place = 0;
        const auto holders = database.All("SELECT player FROM scores WHERE board = ? AND score > 0 ORDER BY score DESC, time, player LIMIT ?",
            Format(rankedBoards, node->nodeId), node->maxDominancePlayer);
        for (const SqlRow& holder : holders) {
            const double amount = ConquestRules::GetMedals(*node, ++place);
            earned[holder[0].Integer()].push_back({ node->nodeId, amount, season && season->isBuffArea ? amount * ConquestRules::richLand : 0 });
        }
    }
    for (auto& [player, medals] : earned) {
        const double package = PackageBonus(database, player, due);
        for (Medals& each : medals)
            each.bonus = std::floor(each.bonus + (each.amount + each.bonus) * package);
        std::ranges::sort(medals, std::greater(), [](const Medals& each) { return each.amount + each.bonus; });
        medals.resize(std::min(medals.size(), ConquestRules::CHALLENGE_NODE_MAX));
        for (const Medals& each : medals)
            database.Run("INSERT INTO medals VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT DO UPDATE SET amount = amount + excluded.amount, "
                         "bonus = bonus + excluded.bonus, untaken = untaken + excluded.untaken, paid = excluded.paid WHERE paid < excluded.paid",
                player, each.node, each.amount, each.bonus, each.amount + each.bonus, due.Date());
    }
    database.Run("INSERT INTO scores SELECT ?1, player, SUM(amount + bonus), 0, ?2 FROM medals GROUP BY player HAVING SUM(amount) > 0 "
                 "ON CONFLICT DO UPDATE SET score = excluded.score, time = excluded.time WHERE score <> excluded.score",
        seasonBoard, due);
}

// --- guilds ----------------------------------------------------------------------------------------------------------

// Its members within the first places of a fort.
std::vector<SqlRow> MembersOn(Database& database, std::int64_t guild, int node, int places)
{
    return database.All(
        "SELECT r.player, r.score, r.sub_score, r.place "
        "FROM (SELECT player, score, sub_score, ROW_NUMBER() OVER (ORDER BY score DESC, time, player) AS place FROM scores WHERE board = ?) r "
        "JOIN guild_members m ON m.player = r.player WHERE m.guild = ? AND r.place <= ? AND r.score > 0 ORDER BY r.place",
        Format(rankedBoards, node), guild, places);
}

void RewardGuilds(Database& database, DateTime due)
{
    const auto nodes = Nodes(database, due);
    for (const SqlRow& guild : database.All("SELECT DISTINCT guild FROM guild_members JOIN accounts ON id = player WHERE user_id IS NOT NULL")) {
        ItemAmounts goods;
        for (const MetaContentsConquestGuildMissionInfo* mission : MetaInfoManager::metaContentsConquestGuildMissionInfos) {
            const Node* node = FirstOf(nodes, mission->nodeId, &Node::nodeId);
            if (!node)
                continue;
            const auto holders = MembersOn(database, guild[0].Integer(), mission->nodeId, node->maxDominancePlayer);
            if (holders.size() >= static_cast<std::size_t>(mission->maxAmount))
                AddAmount(goods, { mission->rewardItemId, mission->rewardItemAmount });
        }
        if (goods.empty())
            continue;
        for (const SqlRow& member : database.All("SELECT player FROM guild_members WHERE guild = ?", guild[0].Integer()))
            Send(database, due,
                { .player = member[0].Integer(),
                    .title = "mail_conquestGuild_title",
                    .body = "mail_conquestGuild_body",
                    .goods = goods,
                    .cause = Format("conquestGuild {0} {1}", due.Text(), member[0].Integer()) });
    }
}

// --- the week --------------------------------------------------------------------------------------------------------

// Monday's counting is the last one.
void Count(Database& database, DateTime due)
{
    Conquest::CountRanks(database, due);
    PayMedals(database, due);
    if (ConquestRules::GetIsStartSeason(due))
        return;
    Ranks::SendRewards(database, due, seasonBoard, MetaInfoManager::metaRankConquestSeasonRewardInfos.Rows(), "mail_conquestSeason");
    RewardGuilds(database, due);
}

void BeginSeason(Database& database, DateTime)
{
    database.Run("DELETE FROM scores WHERE board GLOB 'Conquest*'");
    database.Run("UPDATE medals SET amount = 0, bonus = 0");
}

const Jobs jobs{ { "conquestSeason", { .weekday = Weekday::Tuesday }, &BeginSeason }, { "conquest", { .minute = 5, .except = Weekday::Tuesday }, &Count } };
}

void Conquest::CountRanks(Database& database, DateTime now)
{
    for (const Node* node : Nodes(database, now)) {
        const std::string ranked = Format(rankedBoards, node->nodeId);
        database.Run("DELETE FROM scores WHERE board = ?", ranked);
        database.Run("INSERT INTO scores SELECT ?, player, score, sub_score, time FROM scores WHERE board = ?", ranked, Format(waitingBoards, node->nodeId));
    }
}

void Conquest::TakePart(Database& database, DateTime now, const std::vector<Others::Standing>& others)
{
    for (const Node* node : Nodes(database, now)) {
        if (!ConquestRules::IsNodeOpen(now, node->opentime))
            continue;
        const std::string board = Format(waitingBoards, node->nodeId);
        for (const auto& [player, place, reached, damage] : others) {
            const int luck = (place * 7 + node->nodeId * 3) % 5, stage = static_cast<int>(reached); // each has forts that suit him
            const double score =
                node->contentsType == ConquestContentsType::DamageBoss
                    ? std::floor(damage * (0.3 + 0.06 * luck))
                    : node->StartStage(stage) + node->startStage_offset + luck;
            Ranks::Set(database, board, player, stage ? score : 0, now);
        }
    }
}

// --- what clients ask ------------------------------------------------------------------------------------------------

namespace {
Json OwnOn(const Request& request, const char* boards)
{
    Json list = Json::EmptyArray();
    for (const Node* node : Nodes(request.database, request.now))
        if (const Json own = Ranks::Own(request.database, Format(boards, node->nodeId), request.player.id); own.Count())
            list.Add(Json::Object{ { "nodeId", node->nodeId }, { "rank", own[0]["rank"] }, { "score", own[0]["score"] } });
    return list;
}
// Their scores are 32 bits wide there.
Reply GetMyConquestRanks(const Request& request)
{
    Json list = Json::EmptyArray();
    for (Json own : OwnOn(request, rankedBoards).Items()) {
        own.Set("score", ToInteger(own["score"].Number()));
        list.Add(std::move(own));
    }
    return list;
}
Reply GetMyConquestWaitRanks(const Request& request) { return OwnOn(request, waitingBoards); }

Json BoardFor(const Request& request, const std::string& board)
{
    Json shown = Json::Object{ { "ranks", Ranks::Best(request.database, board) } };
    if (const Json own = Ranks::Own(request.database, board, request.player.id); own.Count())
        shown.Set("myRank", own[0]);
    return shown;
}
Reply GetConquestNodeRanks(const Request& request) { return BoardFor(request, Format(rankedBoards, FindNode(request).nodeId)); }
Reply GetConquestWeeklyRanks(const Request& request) { return BoardFor(request, seasonBoard); }

Reply GetConquestExpectedRank(const Request& request)
{
    const Node& node = FindNode(request);
    const double score = request.Number("score");
    const auto better = request.database.First(
        "SELECT COUNT(*) FROM scores WHERE board = ? AND score >= ? AND player <> ?", Format(waitingBoards, node.nodeId), score, request.player.id);
    return Json(Json::Object{ { "nodeId", node.nodeId }, { "score", score }, { "expectedRank", (*better)[0].Integer() + 1 } });
}

Reply RecordConquestRank(const Request& request)
{
    const Node& node = FindNode(request);
    const double score = request.Number("score");
    if (!ConquestRules::TakesScores(request.now, node.opentime))
        throw Refusal(ConquestRules::GetIsStartSeason(request.now) ? "conquest_node_not_open" : "is_not_season_start");
    const Json held = OwnOn(request, waitingBoards);
    const auto own = std::ranges::find_if(held.Items(), [&](const Json& each) { return each["nodeId"].Integer() == node.nodeId; });
    if (own == held.Items().end() && held.Count() >= ConquestRules::CHALLENGE_NODE_MAX)
        throw Refusal("conquest_max_challenge_node");
    if (node.contentsType != ConquestContentsType::DamageBoss && score != ToInteger(score))
        throw Refusal("there is no such level");
    if (score <= 0 || (own != held.Items().end() && score < (*own)["score"].Number())) // the same one is sent again when its answer was lost
        throw Refusal("Higher_Score_Exists");
    Ranks::Set(request.database, Format(waitingBoards, node.nodeId), request.player.id, score, request.now);
    return {};
}

// His rank goes at once: else he could be paid for three forts and fight for three more.
Reply CancelConquestOccupying(const Request& request)
{
    const Node& node = FindNode(request);
    if (!ConquestRules::GetIsStartSeason(request.now))
        throw Refusal("the season is over");
    if (!request.database.Run("DELETE FROM scores WHERE board = ? AND player = ?", Format(waitingBoards, node.nodeId), request.player.id))
        throw Refusal("the player doesn't hold the fort");
    request.database.Run("DELETE FROM scores WHERE board = ? AND player = ?", Format(rankedBoards, node.nodeId), request.player.id);
    return {};
}

Reply GetConquestAvailableReward(const Request& request)
{
    Json rewards = Json::EmptyArray();
    for (const SqlRow& row : request.database.All("SELECT node, amount, bonus, untaken FROM medals WHERE player = ?", request.player.id))
        rewards.Add(Json::Object{ { "nodeId", row[0].Integer() }, { "rewardItemAmount", row[1].Number() }, { "rewardItemBonusAmount", row[2].Number() },
            { "availableReward", row[3].Number() } });
    return Json(Json::Object{ { "rewards", rewards } });
}

Reply TakeConquestReward(const Request& request)
{
    if (request.now.DayOfWeek() == Weekday::Tuesday)
        throw Refusal("medals are handed out from tomorrow on");
    for (const Json& each : request.fields["nodeAmountList"].Items()) {
        if (const double amount = each["amount"].Number();
            !(amount > 0)
            || !request.database.Run("UPDATE medals SET untaken = untaken - ?1 WHERE player = ?2 AND node = ?3 AND untaken >= ?1", amount, request.player.id,
                each["nodeId"].Integer()))
            throw Refusal("there are fewer medals");
        for (const Node* node : Nodes(request.database, request.now)) // those of a fort that the map has lost lapse, as the client has it
            if (node->nodeId == each["nodeId"].Integer())
                PlayerRows(request.database, request.player).AddItems({ { node->rewardItemType, each["amount"].Number() } });
    }
    return {};
}

Reply GetConquestGuildNodeRanks(const Request& request)
{
    Json nodes = Json::EmptyArray();
    for (const Json& asked : request.fields["nodeMaxRankList"].Items()) {
        Json members = Json::EmptyArray();
        const auto nodeId = static_cast<int>(asked["nodeId"].Integer()), places = static_cast<int>(asked["maxRank"].Integer());
        for (const SqlRow& row : MembersOn(request.database, request.fields["guildUid"].Integer(), nodeId, places))
            members.Add(Ranks::Row(request.database, row, row[3].Integer()));
        nodes.Add(Json::Object{ { "nodeId", asked["nodeId"] }, { "members", members } });
    }
    return Json(Json::Object{ { "nodeRanks", nodes } });
}

const Paths paths{
    { "GameDB/Conquest/GetMyConquestRanks.php", &GetMyConquestRanks, MayRepeat },
    { "GameDB/Conquest/GetMyConquestWaitRanks.php", &GetMyConquestWaitRanks, MayRepeat },
    { "GameDB/Conquest/GetConquestNodeRanks.php", &GetConquestNodeRanks, MayRepeat },
    { "GameDB/Conquest/GetConquestGuildNodeRanks.php", &GetConquestGuildNodeRanks, MayRepeat | MayTakeLong },
    { "GameDB/Conquest/GetConquestWeeklyRanks.php", &GetConquestWeeklyRanks, MayRepeat },
    { "GameDB/Conquest/GetConquestExpectedRank.php", &GetConquestExpectedRank, MayRepeat },
    { "GameDB/Conquest/RecordConquestRank.php", &RecordConquestRank },
    { "GameDB/Conquest/CancelConquestOccupying.php", &CancelConquestOccupying },
    { "GameDB/Conquest/GetConquestAvailableReward.php", &GetConquestAvailableReward, MayRepeat },
    { "GameDB/Conquest/TakeConquestReward.php", &TakeConquestReward },
};
}
