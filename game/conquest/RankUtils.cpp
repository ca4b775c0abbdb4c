#include "conquest/RankUtils.h"
#include "engine/Context.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "network/RankRequests.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"
#include <map>
#include <optional>

namespace {
struct Ranks {
    struct Board {
        std::optional<LeaderboardEntry> own;
        DateTime asked;
    };
    std::map<std::string, Board, std::less<>> boards;
};
}

// A board begins where it is worth the climb.
void RankUtils::UpdateRankScore(const std::string& rankWaitName, double score)
{
    static constexpr std::pair<std::string_view, double> least[] = { { "RankWeeklyStageWaitInfo", 61 }, { "RankWeeklyNormalTowerWaitInfo", 11 } };
    for (const auto& [board, limit] : least)
        if (board == rankWaitName && score < limit)
            return;
    NetworkAPI::UpdateLeaderboard(rankWaitName, UserUtils::GetUserNickname(), score, 0, [](const NetworkReturnObject& reply) {
        ServerSaveUtils::IsMaintenance(reply) || ServerSaveUtils::IsBlockUser(reply) || ServerSaveUtils::IsTokenAuthFailed(reply);
    }).Forget();
}

Task<> RankUtils::RefreshMyRank(std::string rankName)
{
    constexpr TimeSpan pause{ 5 * TimeSpan::minute };
    Ranks::Board& board = State<Ranks>().boards[rankName];
    if (GameUtils::GetTime() - board.asked < pause)
        co_return;
    co_await NetworkAPI::GetMyRank(rankName, [&board](const NetworkReturnObject& reply) {
        board.asked = GameUtils::GetTime();
        board.own.reset();
        if (reply.isSuccess && reply.returnValue.Count())
            board.own.emplace(reply.returnValue[0]);
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshRank);
    });
}

const LeaderboardEntry* RankUtils::GetMyRank(const std::string& rankName)
{
    const auto& boards = State<Ranks>().boards;
    const auto board = boards.find(rankName);
    return board == boards.end() || !board->second.own ? nullptr : &*board->second.own;
}
