#include "server/Request.h"
#include <algorithm>

using namespace GameServer;

static const SqlTables tables{ "ranks", {
    "CREATE TABLE rank_waits (board TEXT, player INTEGER, score REAL, sub_score REAL, time TEXT, PRIMARY KEY (board, player)) WITHOUT ROWID",
} };

// A board shows the scores of its last counting; until the next one a player's best result waits.
static Reply UpdateRankInfo(const Request& request)
{
    constexpr std::string_view boards[] = { "RankDailyDealWaitInfo", "RankWeeklyStageWaitInfo", "RankWeeklyNormalTowerWaitInfo" };
    const std::string board = request.Text("rankWaitName");
    if (std::ranges::find(boards, board) == std::end(boards))
        throw Refusal("there is no board " + board);
    request.database.Run("INSERT INTO rank_waits VALUES (?, ?, ?, ?, ?) ON CONFLICT DO UPDATE SET score = excluded.score, sub_score = excluded.sub_score, time = excluded.time "
                         "WHERE (excluded.score, excluded.sub_score) > (score, sub_score)",
                         board, request.player.id, request.Number("score"), request.Number("sub_score_1"), request.now);
    return {};
}

static const Paths paths{ { "GameDB/RankInfo/UpdateRankInfo.php", &UpdateRankInfo, ShowsTrouble } };
