#include "server/Ranks.h"
#include "data/MissionTables.h"
#include "engine/Format.h"
#include "network/PlayerTables.h"
#include "server/Accounts.h"
#include "server/Jobs.h"
#include "server/Mail.h"
#include "server/PlayerRows.h"
#include "server/Saves.h"
#include <algorithm>

using namespace GameServer;

static const SqlTables tables{ "ranks",
    {
        "CREATE TABLE rank_waits (board TEXT, player INTEGER, score REAL, sub_score REAL, time TEXT, PRIMARY KEY (board, player)) WITHOUT ROWID",
        "ALTER TABLE rank_waits RENAME TO scores",
        "CREATE INDEX scores_by_place ON scores (board, score DESC, sub_score DESC, time, player)",
        "CREATE TABLE leaders (board TEXT, time TEXT, player INTEGER, PRIMARY KEY (board, time)) WITHOUT ROWID",
    } };

// --- any board -------------------------------------------------------------------------------------------------------

void Ranks::Set(Database& database, std::string_view board, std::int64_t player, double score, DateTime time)
{
    database.Run("INSERT INTO scores VALUES (?, ?, ?, 0, ?) "
                 "ON CONFLICT DO UPDATE SET score = excluded.score, time = excluded.time WHERE excluded.score <> score",
        board, player, score, time);
}

Json Ranks::Row(Database& database, const SqlRow& score, std::int64_t place)
{
    Json row = Accounts::Face(database, score[0].Integer());
    row.Set("playerId", score[0].Text());
    row.Set("rank", place);
    row.Set("score", score[1].Number());
    row.Set("sub_score_1", score[2].Number());
    return row;
}

Json Ranks::Best(Database& database, std::string_view board)
{
    constexpr int most = 100;
    Json list = Json::EmptyArray();
    for (const SqlRow& score :
        database.All("SELECT player, score, sub_score FROM scores WHERE board = ? ORDER BY score DESC, sub_score DESC, time, player LIMIT ?", board, most))
        list.Add(Row(database, score, static_cast<std::int64_t>(list.Count()) + 1));
    return list;
}

std::int64_t Ranks::Place(Database& database, std::string_view board, std::int64_t player)
{
    const auto own = database.First("SELECT score, sub_score, time FROM scores WHERE board = ? AND player = ?", board, player);
    if (!own)
        return 0;
    const auto better =
        database.First("SELECT COUNT(*) FROM scores WHERE board = ?1 AND score >= ?2 AND (score > ?2 OR (-sub_score, time, player) < (-?3, ?4, ?5))", board,
            (*own)[0].Number(), (*own)[1].Number(), (*own)[2].Text(), player);
    return (*better)[0].Integer() + 1;
}

Json Ranks::Own(Database& database, std::string_view board, std::int64_t player)
{
    const auto score = database.First("SELECT player, score, sub_score FROM scores WHERE board = ? AND player = ?", board, player);
    return score ? Json(Json::Array{ Row(database, *score, Place(database, board, player)) }) : Json::EmptyArray();
}

void Ranks::SendRewards(Database& database, DateTime due, std::string_view board, const MetaRows<MetaRankRewardInfo>& rewards, const std::string& letter)
{
    int last = 0, place = 0;
    for (const MetaRankRewardInfo* row : rewards)
        last = std::max(last, row->endRank);
    for (const SqlRow& winner :
        database.All("SELECT player FROM scores WHERE board = ? ORDER BY score DESC, sub_score DESC, time, player LIMIT ?", board, last)) {
        const std::int64_t player = winner[0].Integer();
        place++;
        const auto reward = std::ranges::find_if(rewards, [place](const MetaRankRewardInfo* row) { return row->startRank <= place && place <= row->endRank; });
        if (reward != rewards.end())
            Send(database, due,
                { .player = player,
                    .title = letter + "_title",
                    .body = letter + "_body",
                    .goods = JoinAmounts((*reward)->rewardItemIds, (*reward)->rewardItemAmounts),
                    .cause = Format("{0} {1} {2}", board, due.Text(), player) });
    }
}

// --- boards that are counted by night --------------------------------------------------------------------------------

namespace {
struct Board {
    std::string_view shown, waiting;
    JobTime time;
    int days; // between two countings
    const char* letter;
    const MetaList<MetaRankRewardInfo>& rewards;
    ProfileCondition leading; // what it counts for
};
constexpr JobTime nightly{ .hour = 3, .minute = 2 }, weekly{ .weekday = Weekday::Monday, .hour = 3, .minute = 32 };
const Board boards[] = {
    { "RankDailyDealInfo", "RankDailyDealWaitInfo", nightly, 1, "mail_rankDragon", MetaInfoManager::metaRankDailyDealInfos, ProfileCondition::BossRank },
    { "RankWeeklyStageInfo", "RankWeeklyStageWaitInfo", weekly, 7, "mail_rankStage", MetaInfoManager::metaRankWeeklyStageInfos, ProfileCondition::StageRank },
    { "RankWeeklyNormalTowerInfo", "RankWeeklyNormalTowerWaitInfo", weekly, 7, "mail_rankTower", MetaInfoManager::metaRankWeeklyNormalTowerInfos,
        ProfileCondition::TowerRank },
};

// The results since the last time. Those that wait stay, so that counting again changes nothing.
void Count(Database& database, DateTime due, const Board& board)
{
    database.Run("DELETE FROM scores WHERE board = ?", board.shown);
    database.Run("INSERT INTO scores SELECT ?, player, score, sub_score, time FROM scores WHERE board = ? AND time > ? AND time <= ?", board.shown,
        board.waiting, due.AddDays(-board.days), due);
}
// Who leads earns parts of his profile by how often he did.
void CountLeader(Database& database, DateTime due, const Board& board)
{
    database.Run("INSERT OR IGNORE INTO leaders SELECT board, ?, player FROM scores WHERE board = ? "
                 "ORDER BY score DESC, sub_score DESC, time, player LIMIT 1",
        due, board.shown);
    const auto leader = database.First(
        "SELECT l.player, COUNT(*) FROM leaders l JOIN accounts a ON a.id = l.player "
        "WHERE l.board = ?1 AND l.player = (SELECT player FROM leaders WHERE board = ?1 AND time = ?2) "
        "AND a.user_id IS NOT NULL GROUP BY l.player",
        board.shown, due);
    if (leader)
        PlayerRows(database, Accounts::Find(database, (*leader)[0].Text()))
            .Merge("User_ProfileConditionInfo", Json::Object{ { "condition_id", EnumName(board.leading) }, { "progress", (*leader)[1].Integer() } });
}
template<int days>
void CountAndReward(Database& database, DateTime due)
{
    for (const Board& board : boards)
        if (board.days == days) {
            Count(database, due, board);
            CountLeader(database, due, board);
            Ranks::SendRewards(database, due, board.shown, board.rewards.Rows(), board.letter);
        }
}
const Jobs jobs{ { "dailyBoards", nightly, &CountAndReward<1> }, { "weeklyBoards", weekly, &CountAndReward<7> } };
}

void Ranks::Wait(Database& database, DateTime time, std::string_view waitingBoard, std::int64_t player, double score, double subScore)
{
    const auto board = std::ranges::find(boards, waitingBoard, &Board::waiting);
    if (board == std::end(boards))
        throw Refusal("there is no board " + std::string(waitingBoard));
    const DateTime lastCounting = board->time.After(time).AddDays(-board->days);
    database.Run(
        "INSERT INTO scores VALUES (?1, ?2, ?3, ?4, ?5) ON CONFLICT DO UPDATE SET score = excluded.score, sub_score = excluded.sub_score, time = excluded.time "
        "WHERE time <= ?6 OR (excluded.score, excluded.sub_score) > (score, sub_score)",
        waitingBoard, player, score, subScore, time, lastCounting);
}
void Ranks::CountAll(Database& database, DateTime now)
{
    for (const Board& board : boards)
        Count(database, now, board);
}

// --- what clients ask ------------------------------------------------------------------------------------------------

namespace {
// A list is for all that are shown, also those that a feature keeps itself.
std::string ShownBoard(const Request& request)
{
    const std::string name = request.Text("rankName");
    if (std::ranges::find(boards, name, &Board::shown) == std::end(boards))
        throw Refusal("there is no board " + name);
    return name;
}
Reply GetRankInfo(const Request& request) { return Ranks::Best(request.database, ShownBoard(request)); }
Reply GetMyRank(const Request& request) { return Ranks::Own(request.database, ShownBoard(request), request.player.id); }
Reply UpdateRankInfo(const Request& request)
{
    Ranks::Wait(request.database, request.now, request.Text("rankWaitName"), request.player.id, request.Number("score"), request.Number("sub_score_1"));
    return {};
}

// Who owns how many pieces of a collection counts at once.
std::string CollectionBoard(const std::string& id) { return "Collection_" + id; }
void CountPieces(const Request& request, const Json::Array&)
{
    const Player& player = request.player;
    for (const SqlRow& collection : request.database.All(
             "SELECT json_extract(data, '$.collection_id') AS id, COUNT(*) FROM player_rows "
             "WHERE player = ? AND game_server = ? AND name = 'User_CollectionPieceInfo' GROUP BY id",
             player.id, player.gameServer))
        Ranks::Set(request.database, CollectionBoard(collection[0].Text()), player.id, collection[1].Number(), request.now);
}
const SavedRowWatcher collections{ "User_CollectionPieceInfo", &CountPieces };

Reply GetCollectionRank(const Request& request)
{
    const std::string board = CollectionBoard(std::to_string(request.Integer("collection_id")));
    Json list = Ranks::Best(request.database, board);
    const Json own = Ranks::Own(request.database, board, request.player.id);
    if (own.Count() && own[0]["rank"].Integer() > static_cast<std::int64_t>(list.Count()))
        list.Add(own[0]);
    return list;
}

const Paths paths{
    { "GameDB/RankInfo/GetRankInfo.php", &GetRankInfo, MayRepeat | ForAnybody },
    { "GameDB/RankInfo/GetMyRank.php", &GetMyRank, MayRepeat | ForAnybody },
    { "GameDB/RankInfo/UpdateRankInfo.php", &UpdateRankInfo, ShowsTrouble },
    { "GameDB/Event/GetCollectionRank.php", &GetCollectionRank, MayRepeat },
};
}
