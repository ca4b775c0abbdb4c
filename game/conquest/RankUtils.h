#pragma once
#include "data/GuildTables.h"
#include "engine/Task.h"
#include "network/RankRequests.h"
#include <string>

// The leaderboards: the dragon's every day, stage and tower every week. New results wait until the next counting.
namespace RankUtils {
inline constexpr const char *RankDailyDealName = "RankDailyDealInfo", *RankWeeklyStageName = "RankWeeklyStageInfo",
                            *RankWeeklyNormalTowerName = "RankWeeklyNormalTowerInfo";

void UpdateRankScore(const std::string& rankWaitName, double score); // the fight goes on
// Ask the server, at most every five minutes.
Task<> RefreshRankInfos(std::string rankName);
Task<> RefreshMyRank(std::string rankName);
const std::vector<LeaderboardEntry>* GetRankList(const std::string& rankName); // who has a score; null: the server hasn't told
MetaRows<MetaRankRewardInfo> GetRankRewardInfos(const std::string& rankName);
std::string GetRankRewardDescText(const std::string& rankName);
DateTime GetNextCounting(const std::string& rankName);
const LeaderboardEntry* GetMyRank(const std::string& rankName); // null: he isn't on it
bool IsMyRankKnown(const std::string& rankName);                // the server has told
}
