#include "conquest/RankUtils.h"
#include "battle/StageUtils.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "network/KeptRead.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"
#include <map>
#include <optional>

namespace {
struct Ranks {
    struct Board {
        std::optional<std::vector<LeaderboardEntry>> list;
        std::optional<LeaderboardEntry> own;
        KeptRead listRead{ .seconds = 300 }, ownRead{ .seconds = 300 };
        DateTime nextCounting; // by then
    };
    std::map<std::string, Board, std::less<>> boards;
};
constexpr int stageLimit = 61, towerLimit = 11; // where a board begins
}

void RankUtils::UpdateRankScore(const std::string& rankWaitName, double score)
{
    static constexpr std::pair<std::string_view, double> least[] = { { "RankWeeklyStageWaitInfo", stageLimit },
        { "RankWeeklyNormalTowerWaitInfo", towerLimit } };
    for (const auto& [board, limit] : least)
        if (board == rankWaitName && score < limit)
            return;
    NetworkAPI::UpdateLeaderboard(
        rankWaitName, UserUtils::GetUserNickname(), score, 0,
        [](const NetworkReturnObject& reply) {
            ServerSaveUtils::IsMaintenance(reply) || ServerSaveUtils::IsBlockUser(reply) || ServerSaveUtils::IsTokenAuthFailed(reply);
        },
        NetworkHelper::unseen)
        .Forget();
}

static DateTime CountingAfter(const std::string& rankName, DateTime time)
{
    const bool isDaily = rankName == RankUtils::RankDailyDealName;
    DateTime next = time.Date() + TimeSpan{ 3 * TimeSpan::hour + (isDaily ? 2 : 32) * TimeSpan::minute };
    while (next < time || (!isDaily && next.DayOfWeek() != Weekday::Monday))
        next = next.AddDays(1);
    return next;
}

// What was told before the last counting doesn't hold any more.
static Ranks::Board& CountedBoard(const std::string& rankName)
{
    constexpr double counting = 4; // seconds that it takes
    Ranks::Board& board = State<Ranks>().boards[rankName];
    const DateTime next = CountingAfter(rankName, GameUtils::GetKstTime() - TimeSpan::Seconds(counting));
    if (std::exchange(board.nextCounting, next) != next) {
        board.listRead.Forget();
        board.ownRead.Forget();
    }
    return board;
}

Task<> RankUtils::RefreshRankInfos(std::string rankName)
{
    Ranks::Board& board = CountedBoard(rankName);
    if (!board.listRead.IsFresh())
        board.ownRead.Forget(); // both are of the same counting
    const auto askForAll = [&rankName](const OnReply& onReply) { return NetworkAPI::GetLeaderboard(rankName, onReply); };
    co_await board.listRead.Refresh(askForAll, [&board](const NetworkReturnObject& reply) {
        if (!reply.isSuccess)
            return;
        board.list = LeaderboardEntry::ReadAll(reply);
        std::erase_if(*board.list, [](const LeaderboardEntry& entry) { return entry.score == 0; });
    });
    co_await RefreshMyRank(rankName);
}

Task<> RankUtils::RefreshMyRank(std::string rankName)
{
    Ranks::Board& board = CountedBoard(rankName);
    const auto askForOwn = [&rankName](const OnReply& onReply) { return NetworkAPI::GetMyRank(rankName, onReply); };
    co_await board.ownRead.Refresh(askForOwn, [&board](const NetworkReturnObject& reply) {
        if (!reply.isSuccess)
            return;
        board.own.reset();
        if (reply.returnValue.Count())
            board.own.emplace(reply.returnValue[0]);
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshRank);
    });
}

const std::vector<LeaderboardEntry>* RankUtils::GetRankList(const std::string& rankName)
{
    const auto& list = State<Ranks>().boards[rankName].list;
    return list ? &*list : nullptr;
}
const LeaderboardEntry* RankUtils::GetMyRank(const std::string& rankName)
{
    const auto& own = State<Ranks>().boards[rankName].own;
    return own ? &*own : nullptr;
}

bool RankUtils::IsMyRankKnown(const std::string& rankName)
{
    const Ranks::Board& board = State<Ranks>().boards[rankName];
    return board.own || !board.ownRead.asked.IsEmpty();
}

MetaRows<MetaRankRewardInfo> RankUtils::GetRankRewardInfos(const std::string& rankName)
{
    using namespace MetaInfoManager;
    if (rankName == RankDailyDealName)
        return metaRankDailyDealInfos.Rows();
    return rankName == RankWeeklyStageName ? metaRankWeeklyStageInfos.Rows() : metaRankWeeklyNormalTowerInfos.Rows();
}

std::string RankUtils::GetRankRewardDescText(const std::string& rankName)
{
    if (rankName == RankDailyDealName)
        return Text("rank_daily_deal_desc");
    if (rankName == RankWeeklyStageName)
        return Format(Text("rank_weekly_stage_desc"), StageUtils::GetStageSimpleString(stageLimit));
    return Format(Text("rank_weekly_normal_tower_desc"), towerLimit);
}

// Every night at 3:02, or on Mondays at 3:32.
DateTime RankUtils::GetNextCounting(const std::string& rankName) { return CountingAfter(rankName, GameUtils::GetKstTime()); }
