#pragma once
#include <string>

// The leaderboards.
namespace RankUtils {
void UpdateRankScore(const std::string& rankWaitName, double score); // counts from the next aggregation on
}
