#include "data/ConquestTables.h"
#include "data/GuildTables.h"
#include "engine/Format.h"
#include "server/Accounts.h"
#include "server/Calendar.h"
#include "server/Jobs.h"
#include "server/Mail.h"
#include "server/Others.h"
#include "server/Ranks.h"
#include <algorithm>
#include <cmath>

using namespace GameServer;

// Bosses that all players wear down together. The best level that each has reached in a week adds up; a fort falls when the sum reaches the
// calendar's target, and the castle pays by the sum itself.
static const SqlTables tables{ "worldboss",
    {
        "CREATE TABLE world_boss (type INTEGER, player INTEGER, damage REAL, level INTEGER, fights INTEGER, PRIMARY KEY (type, player)) WITHOUT ROWID",
    } };

namespace {
using Node = MetaContentsWorldBossNodeInfo;
constexpr const char* boards = "WorldBoss_{0}";

bool IsOpen(const Node& node, DateTime now) { return std::ranges::find(node.opentime, static_cast<int>(now.DayOfWeek())) != node.opentime.end(); }

const Node& FindNode(const Request& request)
{
    const Node* node = MetaInfoManager::metaContentsWorldBossNodeInfos.Find(request.Integer("worldBossType"));
    return node ? *node : throw Refusal("there is no such boss");
}

int LevelOf(const Node& node, double damage)
{
    int level = 0;
    for (const MetaContentsWorldBossInfo* row : MetaInfoManager::metaContentsWorldBossInfos)
        if (row->type == node.bossStatType && row->dealAmount <= damage)
            level = std::max(level, row->level);
    return level;
}

// The calendar's entry with the targets of all; missing when nothing is on.
Json Week(Database& database, DateTime now)
{
    const Json calendar = Calendar(database, now);
    const auto week =
        std::ranges::find_if(calendar.Items(), [now](const Json& entry) { return entry["event_key"].String() == "WORLD_BOSS_INFO" && IsRunning(entry, now); });
    return week == calendar.Items().end() ? Json() : *week;
}
int Target(const Json& week, const Node& node)
{
    constexpr int castle = 4;
    return static_cast<int>(week[Format("value_{0}", node.contentsType == WorldBossContentsType::Castle ? castle : node.nodeId)].Number());
}

// What all have reached together. The castle's target is the last of its steps: a week that was announced with another one counts in their measure.
std::int64_t Total(Database& database, const Json& week, const Node& node)
{
    const std::int64_t sum = (*database.First("SELECT COALESCE(SUM(level), 0) FROM world_boss WHERE type = ?", node.nodeId))[0].Integer();
    const int target = Target(week, node);
    if (node.contentsType != WorldBossContentsType::Castle || target <= 0)
        return sum;
    const auto& steps = MetaInfoManager::metaContentsWorldBossRewardInfos;
    return sum * std::ranges::max(steps, {}, &MetaContentsWorldBossRewardInfo::defeatCount)->defeatCount / target;
}

void Record(Database& database, DateTime now, const Node& node, std::int64_t player, double damage)
{
    database.Run("INSERT INTO world_boss VALUES (?, ?, ?, ?, 1) "
                 "ON CONFLICT DO UPDATE SET damage = MAX(damage, excluded.damage), level = MAX(level, excluded.level), fights = fights + 1",
        node.nodeId, player, damage, LevelOf(node, damage));
    const auto best = database.First("SELECT level FROM world_boss WHERE type = ? AND player = ?", node.nodeId, player);
    Ranks::Set(database, Format(boards, node.nodeId), player, (*best)[0].Number(), now);
}

// --- the week --------------------------------------------------------------------------------------------------------

// Who has fought until that hour: a few by day, most in the evening, and more on the last one than before.
double ShareAt(int day, int days, int hour)
{
    constexpr double nightfall = 17, byDay = 0.15;
    const double today = byDay * std::min(hour / nightfall, 1.0) + (1 - byDay) * std::max(hour - nightfall, 0.0) / (23 - nightfall);
    return std::pow((day + today) / days, 1.3);
}

// Damage as strong players deal it: the invented ones, one after the other.
void OthersFight(Database& database, DateTime due)
{
    for (const Node* node : MetaInfoManager::metaContentsWorldBossNodeInfos) {
        if (!IsOpen(*node, due))
            continue;
        const double share = ShareAt(static_cast<int>(due.DayOfWeek()) - node->opentime.front(), static_cast<int>(node->opentime.size()), due.Hour());
        for (const SqlRow& other : database.All(
                 "SELECT o.player, o.place, json_extract(r.data, '$.currentHighLevel') FROM others o "
                 "JOIN player_rows r ON r.player = o.player AND r.name = 'User_PlayerInfo' "
                 "WHERE o.place > 1 AND o.place * 37 % 100 < ? "
                 "AND NOT EXISTS (SELECT 1 FROM world_boss w WHERE w.player = o.player AND w.type = ?)",
                 100 * share, node->nodeId)) {
            const double form = 0.6 + 0.2 * static_cast<double>((other[1].Integer() + node->nodeId) % 5);
            Record(database, due, *node, other[0].Integer(), std::floor(Others::DamageAt(static_cast<int>(other[2].Integer())) * form));
        }
    }
}

// Whoever fought has his share of a fort that fell.
void Reward(Database& database, DateTime due, const Node& node, const ItemAmounts& goods, const std::string& letter)
{
    for (const SqlRow& fighter : database.All("SELECT player FROM world_boss WHERE type = ?", node.nodeId))
        Send(database, due,
            { .player = fighter[0].Integer(),
                .title = letter + "_title",
                .body = letter + "_body",
                .goods = goods,
                .cause = Format("worldBoss{0} {1} {2}", node.nodeId, due.Text(), fighter[0].Integer()) });
}

template<WorldBossContentsType kind>
void EndWeek(Database& database, DateTime due)
{
    const Json week = Week(database, due.AddDays(-1));
    for (const Node* node : MetaInfoManager::metaContentsWorldBossNodeInfos) {
        if (node->contentsType != kind)
            continue;
        const std::int64_t total = Total(database, week, *node);
        if (kind == WorldBossContentsType::Castle) {
            const MetaContentsWorldBossRewardInfo* reached = nullptr;
            for (const MetaContentsWorldBossRewardInfo* row : MetaInfoManager::metaContentsWorldBossRewardInfos)
                if (row->defeatCount <= total && (!reached || row->defeatCount >= reached->defeatCount))
                    reached = row;
            if (reached)
                Reward(database, due, *node, JoinAmounts(reached->rewardIds, reached->rewardAmounts), "mail_worldBossWins");
            Ranks::SendRewards(database, due, Format(boards, node->nodeId), MetaInfoManager::metaRankWorldbossSeasonRewardInfos.Rows(), "mail_worldBossRank");
        } else if (const int target = Target(week, *node); target > 0 && total >= target)
            Reward(database, due, *node, JoinAmounts(node->seasonRewardItemIds, node->seasonRewardItemAmount), "mail_worldBossFall");
        database.Run("DELETE FROM world_boss WHERE type = ?", node->nodeId);
        database.Run("DELETE FROM scores WHERE board = ?", Format(boards, node->nodeId));
    }
}

// The castle is open until midnight: who began before it may bring his fight to an end.
const Jobs jobs{ { "worldBossForts", { .weekday = Weekday::Monday }, &EndWeek<WorldBossContentsType::Fort> },
    { "worldBossCastle", { .weekday = Weekday::Monday, .minute = 2 }, &EndWeek<WorldBossContentsType::Castle> },
    { "worldBossOthers", { .minute = 5, .isHourly = true }, &OthersFight, true } };

// --- what clients ask ------------------------------------------------------------------------------------------------

// On Monday only that day's boss has been fought: the castle's last week ends two minutes late.
bool IsOfLastWeek(const Request& request, const Node& node) { return request.now.DayOfWeek() == Weekday::Monday && !IsOpen(node, request.now); }
std::int64_t TotalThisWeek(const Request& request, const Json& week, const Node& node)
{
    return IsOfLastWeek(request, node) ? 0 : Total(request.database, week, node);
}

Json RecordOf(const SqlRow& row)
{
    return Json::Object{ { "worldBossType", row[0].Integer() }, { "recordDamage", row[1].Number() }, { "recordLevel", row[2].Integer() },
        { "challengeCount", row[3].Integer() } };
}

Reply RecordWorldBoss(const Request& request)
{
    const Node& node = FindNode(request);
    constexpr TimeSpan longestFight{ 2 * TimeSpan::minute };
    const double damage = request.Number("recordDamage");
    if (!IsOpen(node, request.now) && !IsOpen(node, request.now - longestFight))
        throw Refusal("worldboss_node_not_open");
    if (damage < 0)
        throw Refusal("this is no damage");
    Record(request.database, request.now, node, request.player.id, damage);
    return RecordOf(
        *request.database.First("SELECT type, damage, level, fights FROM world_boss WHERE type = ? AND player = ?", node.nodeId, request.player.id));
}

Reply GetWorldBossRecordInfos(const Request& request)
{
    Json records = Json::EmptyArray(), contents = Json::EmptyArray();
    const Json week = Week(request.database, request.now);
    for (const Node* node : MetaInfoManager::metaContentsWorldBossNodeInfos) {
        const auto own =
            request.database.First("SELECT type, damage, level, fights FROM world_boss WHERE type = ? AND player = ?", node->nodeId, request.player.id);
        if (own && !IsOfLastWeek(request, *node))
            records.Add(RecordOf(*own));
        contents.Add(Json::Object{ { "worldBossType", node->nodeId }, { "challengeLevel", 1 }, { "userAmountLevel", TotalThisWeek(request, week, *node) } });
    }
    return Json(Json::Object{ { "recordInfos", records }, { "contentsInfos", contents } });
}

Reply GetWorldBossTotalInfos(const Request& request)
{
    const Json week = Week(request.database, request.now);
    Json totals = Json::EmptyArray();
    for (const Node* node : MetaInfoManager::metaContentsWorldBossNodeInfos)
        totals.Add(Json::Object{
            { "worldBossType", node->nodeId }, { "totalLevel", TotalThisWeek(request, week, *node) }, { "challengeLevel", Target(week, *node) } });
    return Json(Json::Object{ { "seasonId", request.now.DayNumber() / 7 }, { "totalInfos", totals } });
}

// The best of the others in each garment: they are seen in the fight.
Json Allies(const Request& request, const std::string& board)
{
    constexpr int most = 4;
    Json allies = Json::EmptyArray();
    const auto best = request.database.All(
        "SELECT a.nickname, COALESCE(json_extract(c.data, '$.weapon'), -1), COALESCE(json_extract(c.data, '$.armor'), -1) AS armor, MAX(s.score) AS score "
        "FROM scores s JOIN accounts a ON a.id = s.player "
        "JOIN player_rows p ON p.player = a.id AND p.game_server = a.game_server AND p.name = 'User_PlayerInfo' "
        "LEFT JOIN player_rows c ON c.player = a.id AND c.game_server = a.game_server AND c.name = 'User_CostumeEquipInfo' "
        "AND json_extract(c.data, '$.preset') = json_extract(p.data, '$.currentTacticsPreset') "
        "WHERE s.board = ? AND s.player <> ? GROUP BY armor ORDER BY 4 DESC LIMIT ?",
        board, request.player.id, most);
    for (const SqlRow& row : best)
        allies.Add(Json::Object{ { "nickname", row[0].Text() }, { "weapon", row[1].Integer() }, { "armor", row[2].Integer() } });
    return allies;
}

Reply GetWorldBossSeasonRanks(const Request& request)
{
    const Node& node = FindNode(request);
    const std::string board = Format(boards, node.nodeId);
    const auto entry = [&](Json row) {
        const auto record = request.database.First("SELECT fights FROM world_boss WHERE type = ? AND player = ?", node.nodeId, row["playerId"].String());
        row.Set("totalLevel", static_cast<std::int64_t>(row["score"].Number()));
        row.Set("challengeCount", record ? (*record)[0].Integer() : 0);
        return row;
    };
    Json ranks = Json::EmptyArray();
    if (IsOfLastWeek(request, node))
        return Json(Json::Object{ { "ranks", ranks }, { "allies", ranks } });
    for (const Json& row : Ranks::Best(request.database, board).Items())
        ranks.Add(entry(row));
    Json shown = Json::Object{ { "ranks", ranks } };
    if (const Json own = Ranks::Own(request.database, board, request.player.id); own.Count())
        shown.Set("myRank", entry(own[0]));
    shown.Set("allies", Allies(request, board));
    return shown;
}

const Paths paths{
    { "GameDB/WorldBoss/RecordWorldBoss.php", &RecordWorldBoss },
    { "GameDB/WorldBoss/GetWorldBossRecordInfos.php", &GetWorldBossRecordInfos, MayRepeat },
    { "GameDB/WorldBoss/GetWorldBossTotalInfos.php", &GetWorldBossTotalInfos, MayRepeat },
    { "GameDB/WorldBoss/GetWorldBossSeasonRanks.php", &GetWorldBossSeasonRanks, MayRepeat },
};
}
