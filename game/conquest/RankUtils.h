#pragma once
#include "engine/Task.h"
#include <string>

struct LeaderboardEntry;

// The leaderboards: the dragon's every day, stage and tower every week. New results wait until the next counting.
namespace RankUtils {
inline constexpr const char *RankDailyDealName = "RankDailyDealInfo", *RankWeeklyStageName = "RankWeeklyStageInfo", *RankWeeklyNormalTowerName = "RankWeeklyNormalTowerInfo";

void UpdateRankScore(const std::string& rankWaitName, double score);
Task<> RefreshMyRank(std::string rankName); // asks the server, at most every five minutes
const LeaderboardEntry* GetMyRank(const std::string& rankName); // null: he isn't on it
}
