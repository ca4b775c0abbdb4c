#pragma once
#include "engine/BigInteger.h"
#include "engine/Fields.h"
#include "network/NetworkHelper.h"

// A row of a leaderboard, also of the collections' ones.
struct LeaderboardEntry {
    explicit LeaderboardEntry(const Json& data);
    static std::vector<LeaderboardEntry> ReadAll(const NetworkReturnObject& reply); // none from a refusal

    std::string playerId;
    int rank = 0; // 1 is the best
    double score = 0;
    std::string nickname;
    double sub_score_1 = 0;
    int equipTitleId = 0, equipIconId = 0, equipFrameId = 0;
    int level = 0;
    std::string guild_name;
    FIELDS_ROOT(playerId, rank, score, nickname, sub_score_1, equipTitleId, equipIconId, equipFrameId, level, guild_name)
};

// Conquest, world bosses and leaderboards. What all requests have in common stands in NetworkAPI.h.
namespace NetworkAPI {
// Conquest
struct NodeAmount {
    int nodeId;
    double amount;
};
struct NodeMaxRank {
    int nodeId;
    int maxRank;
};
Task<bool> GetMyConquestRanks(const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> GetMyConquestWaitRanks(const OnReply& onFinished = {}, RequestOptions options = {}); // scores that count from the next aggregation on
Task<bool> GetConquestNodeRanks(int nodeId, int limit, const OnReply& onFinished = {});
Task<bool> GetConquestGuildNodeRanks(const BigInteger& guildUid, const std::vector<NodeMaxRank>& nodeMaxRankList, const OnReply& onFinished = {});
Task<bool> GetConquestWeeklyRanks(const OnReply& onFinished = {});
inline const RequestOptions guess{ .onConnectFail = [] {}, .connectTrySecond = 1 }; // the score can be sent without it
Task<bool> GetConquestExpectedRank(int nodeId, double score, const OnReply& onFinished = {}, RequestOptions options = guess);
Task<bool> RecordConquestRank(int nodeId, double score, const std::string& nickname, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> CancelConquestOccupying(int nodeId, const OnReply& onFinished = {});
Task<bool> GetConquestAvailableReward(const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> TakeConquestReward(const std::vector<NodeAmount>& nodeAmountList, const OnReply& onFinished = {});

// World bosses
Task<bool> GetWorldBossTotalInfos(const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> GetWorldBossRecordInfos(const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> GetWorldBossSeasonRanks(int worldBossType, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> RecordWorldBoss(int worldBossType, int recordLevel, double recordDamage, const OnReply& onFinished = {}, RequestOptions options = {});

// Leaderboards, by name. New scores wait on a board of their own until the next aggregation.
Task<bool> GetLeaderboard(const std::string& rankName, const OnReply& onFinished = {});
Task<bool> GetMyRank(const std::string& rankName, const OnReply& onFinished = {});
Task<bool> GetMyRankWaitInfo(const std::string& rankWaitName, const OnReply& onFinished = {});
Task<bool> UpdateLeaderboard(const std::string& rankWaitName, const std::string& nickname, double score, double sub_score_1, const OnReply& onFinished = {},
    RequestOptions options = {});
}
