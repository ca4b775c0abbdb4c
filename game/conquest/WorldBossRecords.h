#pragma once
#include "conquest/WorldBossUtils.h"
#include "network/RankRequests.h"

struct WorldBossRecordInfo {
    int worldBossType = 0;
    double recordDamage = 0;
    int recordLevel = 0, challengeCount = 0;
    FIELDS_ROOT(worldBossType, recordDamage, recordLevel, challengeCount)
};

// How far the player and all others have come with the world bosses this week. The server knows; what it said last is kept here.
// EventName::RefreshWorldBoss tells of news.
namespace WorldBossRecords {
Task<> RefreshRecordInfos();
Task<> RefreshTotalInfos(bool isForce); // at most every ten minutes, unless forced
Task<bool> RecordWorldBoss(int nodeId, int level, double damage);
const WorldBossRecordInfo& Find(int nodeId); // of the player; zeros while there is none

Task<> RefreshSeasonRanks(int nodeId, RequestOptions options = NetworkHelper::unseen); // at most every ten minutes
const std::vector<LeaderboardEntry>* GetSeasonRankList(int nodeId);                    // by level, which is the score; null: the server hasn't told
const LeaderboardEntry* GetSeasonMyRank(int nodeId);
struct Ally {
    std::string nickname;
    int weapon = -1, armor = -1; // costumes
};
const std::vector<Ally>& GetAllies(int nodeId); // the best of the others, in what they wear

// A fort falls when the levels that all players have reached add up to its target. The castle has none: it pays the more, the further
// they come, band after band.
bool AreRecordsKnown(); // the player's own, else they seem to be none
bool AreTotalsKnown();  // until then nobody can tell which have fallen
int GetSeasonTotalLevel(int nodeId);
bool IsSubjugated(int nodeId);
struct Remain {
    int amount = 0, total = 0, percent = 100;
};
Remain GetSubjugationRemain(int nodeId);                  // to the target, or to the castle's next band
int GetDefeatRewardLevel();                               // of the castle, from 1; 0: the table is empty
ItemAmounts GetRewards(const WorldBossUtils::Node& node); // when it falls, or for the band

void ApplyWorldBossStats();  // what fallen forts give against the castle
std::string GetCastleBuff(); // the same in words: "30%"
}
