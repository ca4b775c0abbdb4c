#include "engine/Context.h"
#include "framework/RedDotUtils.h"
#include "guild/GuildUtils.h"
#include "network/GuildRequests.h"
#include "player/ServerSaveUtils.h"

static GuildState& Guild() { return State<GuildState>(); }

// One ranking tells its figure as "point", the other as "score".
static std::vector<ServerGuildRankInfo> ReadRanks(const NetworkReturnObject& reply)
{
    std::vector<ServerGuildRankInfo> ranks = ReadRecords<ServerGuildRankInfo>(reply.returnValue);
    for (std::size_t i = 0; i < ranks.size(); i++)
        if (const Json& row = reply.returnValue[i]; row["point"].IsMissing())
            ranks[i].point = JsonUtils::GetDouble(row, "score");
    return ranks;
}

GuildState::Ranking& GuildUtils::RankingOf(GuildRanking ranking) { return ranking == GuildRanking::Points ? Guild().pointRanking : Guild().raidRanking; }

Task<> GuildUtils::RefreshRanking(GuildRanking ranking)
{
    const bool isPoints = ranking == GuildRanking::Points;
    co_await RankingOf(ranking).listRead.Refresh(
        [isPoints](const OnReply& onReply) { return isPoints ? NetworkAPI::GetGuildRankInfos(onReply) : NetworkAPI::GetGuildRaidRankInfos(onReply); },
        [ranking](const NetworkReturnObject& reply) {
            if (reply.isSuccess)
                RankingOf(ranking).list = ReadRanks(reply);
        });
    if (!IsMyGuildExist()) {
        RankingOf(ranking).own.reset();
        co_return;
    }
    co_await RankingOf(ranking).ownRead.Refresh(
        [isPoints, uid = MyGuildInfo()->guild_uid](const OnReply& onReply) {
            return isPoints ? NetworkAPI::GetMyGuildRankInfo(uid, onReply) : NetworkAPI::GetMyGuildRaidRankInfo(uid, onReply);
        },
        [ranking](const NetworkReturnObject& reply) {
            if (const auto own = ReadRanks(reply); reply.isSuccess)
                RankingOf(ranking).own = own.empty() ? std::nullopt : std::optional(own.front());
        });
}

Task<> GuildUtils::RefreshGuildRankRewardRedDots(bool isShowIndicator)
{
    if (!IsMyGuildExist())
        co_return;
    co_await NetworkAPI::CanReceiveGuildRankReward(
        [](const NetworkReturnObject& reply) {
            if (!ServerSaveUtils::IsMaintenance(reply) && !ServerSaveUtils::IsBlockUser(reply) && !ServerSaveUtils::IsTokenAuthFailed(reply))
                RedDotUtils::ChangeValue(RedDotUtils::GUILD_RANK_REWARD_RED_DOT, reply.isSuccess);
            if (reply.errorCode == CODE_NO_GUILD && IsMyGuildExist())
                ReadAgain().Forget();
        },
        isShowIndicator ? NetworkHelper::casual : NetworkHelper::unseen);
}

Task<> GuildUtils::ReceiveWeeklyRankReward()
{
    const bool isDone = co_await NetworkAPI::ReceiveGuildWeeklyPointRankReward([](const NetworkReturnObject& reply) {
        ProcessErrorGuildAPI(reply);
        if (reply.isSuccess && reply.returnValue.Count())
            Receive(reply.returnValue[0], "rewardItemId", "rewardItemAmount", "GuildRankReward");
    });
    co_await RefreshGuildRankRewardRedDots(isDone);
}
