#include "network/RankRequests.h"
#include "network/ReadFields.h"
#include "network/RequestFields.h"

LeaderboardEntry::LeaderboardEntry(const Json& data) { ReadFields(data, *this); }
std::vector<LeaderboardEntry> LeaderboardEntry::ReadAll(const NetworkReturnObject& reply)
{
    if (!reply.isSuccess)
        return {};
    const Json::Array& rows = reply.returnValue.Items();
    return { rows.begin(), rows.end() };
}

// --- conquest --------------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::GetMyConquestRanks(const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Conquest/GetMyConquestRanks.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::GetMyConquestWaitRanks(const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Conquest/GetMyConquestWaitRanks.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::GetConquestNodeRanks(int nodeId, int limit, const OnReply& onFinished)
{
    return Ask("GameDB/Conquest/GetConquestNodeRanks.php", { PlayerId, { "nodeId", nodeId }, { "limit", limit }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::GetConquestGuildNodeRanks(const BigInteger& guildUid, const std::vector<NodeMaxRank>& nodeMaxRankList, const OnReply& onFinished)
{
    Json nodes = Json::EmptyArray();
    for (const auto& [nodeId, maxRank] : nodeMaxRankList)
        nodes.Add(Json::Object{ { "nodeId", nodeId }, { "maxRank", maxRank } });
    // Here alone a guild's id travels as a number.
    return Post("GameDB/Conquest/GetConquestGuildNodeRanks.php",
        { PlayerId, { "guildUid", Json::Digits(guildUid.Text()) }, { "nodeMaxRankList", nodes }, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::GetConquestWeeklyRanks(const OnReply& onFinished)
{
    return Ask("GameDB/Conquest/GetConquestWeeklyRanks.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::GetConquestExpectedRank(int nodeId, double score, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Conquest/GetConquestExpectedRank.php", { PlayerId, { "nodeId", nodeId }, { "score", score }, Token, Os, Version, DeviceId }, onFinished,
        std::move(options));
}
Task<bool> NetworkAPI::RecordConquestRank(int nodeId, double score, const std::string& nickname, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Conquest/RecordConquestRank.php",
        { PlayerId, { "nodeId", nodeId }, { "score", score }, { "nickname", nickname }, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::CancelConquestOccupying(int nodeId, const OnReply& onFinished)
{
    return Ask("GameDB/Conquest/CancelConquestOccupying.php", { PlayerId, { "nodeId", nodeId }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::GetConquestAvailableReward(const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Conquest/GetConquestAvailableReward.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::TakeConquestReward(const std::vector<NodeAmount>& nodeAmountList, const OnReply& onFinished)
{
    Json nodes = Json::EmptyArray();
    for (const auto& [nodeId, amount] : nodeAmountList)
        nodes.Add(Json::Object{ { "nodeId", nodeId }, { "amount", amount } });
    return Book("GameDB/Conquest/TakeConquestReward.php", { PlayerId, { "nodeAmountList", nodes }, Token, Os, Version, DeviceId }, onFinished);
}

// --- world bosses ----------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::GetWorldBossTotalInfos(const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/WorldBoss/GetWorldBossTotalInfos.php", { PlayerId, Token, Os, Version, DeviceId, ShardSession }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::GetWorldBossRecordInfos(const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/WorldBoss/GetWorldBossRecordInfos.php", { PlayerId, Token, Os, Version, DeviceId, ShardSession }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::GetWorldBossSeasonRanks(int worldBossType, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/WorldBoss/GetWorldBossSeasonRanks.php", { PlayerId, Token, { "worldBossType", worldBossType }, Os, Version, DeviceId, ShardSession },
        onFinished, std::move(options));
}
Task<bool> NetworkAPI::RecordWorldBoss(int worldBossType, int recordLevel, double recordDamage, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/WorldBoss/RecordWorldBoss.php",
        { PlayerId, { "worldBossType", worldBossType }, { "recordLevel", recordLevel }, { "recordDamage", recordDamage }, Token, Os, Version, DeviceId,
            ShardSession },
        onFinished, std::move(options));
}

// --- leaderboards ----------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::GetLeaderboard(const std::string& rankName, const OnReply& onFinished)
{
    return Ask("GameDB/RankInfo/GetRankInfo.php", { { "rankName", rankName }, DeviceId, Version, Os }, onFinished, NetworkHelper::inPassing);
}
Task<bool> NetworkAPI::GetMyRank(const std::string& rankName, const OnReply& onFinished)
{
    return Post("GameDB/RankInfo/GetMyRank.php", { PlayerId, { "rankName", rankName }, DeviceId, Version, Os }, onFinished, NetworkHelper::inPassing);
}
Task<bool> NetworkAPI::GetMyRankWaitInfo(const std::string& rankWaitName, const OnReply& onFinished)
{
    return Post("GameDB/RankInfo/GetMyRankWaitInfo.php", { PlayerId, { "rankWaitName", rankWaitName } }, onFinished);
}
Task<bool> NetworkAPI::UpdateLeaderboard(
    const std::string& rankWaitName, const std::string& nickname, double score, double sub_score_1, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/RankInfo/UpdateRankInfo.php",
        { PlayerId, { "rankWaitName", rankWaitName }, { "nickname", nickname }, { "score", score }, { "sub_score_1", sub_score_1 }, Token, DeviceId, Version,
            Os },
        onFinished, std::move(options));
}
