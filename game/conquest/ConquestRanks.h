#pragma once
#include "data/ConquestRules.h"
#include "data/ConquestTables.h"
#include "engine/Task.h"
#include "network/RankRequests.h"
#include <optional>

using ConquestRankEntry = LeaderboardEntry;
struct ConquestBoard {
    std::vector<ConquestRankEntry> ranks;
    std::optional<ConquestRankEntry> myRank;
};
struct ConquestMyRankInfo { // at the last counting
    int nodeId = 0, rank = 0;
    double score = 0;
    FIELDS_ROOT(nodeId, rank, score)
};
struct ConquestWaitRankInfo { // that holds a fort, from the moment on when it was entered
    int nodeId = 0;
    double score = 0;
    FIELDS_ROOT(nodeId, score)
};

// The player's forts. A score holds one at once, which gives the fort's buff. Only the counting at night gives it a rank, and only a
// rank within the fort's places brings medals.
namespace ConquestUtils {
using ConquestRules::CHALLENGE_NODE_MAX;
inline constexpr std::string_view lockId = "Contents_Challenge_Dungeon_Conquest";
inline constexpr int MAX_DOMINANCE_UNLIMITED = 2'000'000'000;

// --- what the server told, at most ten minutes ago
Task<> RefreshMyConquestRanks(bool forceRefresh = false, RequestOptions options = NetworkHelper::casual);
Task<> RefreshConquestNodeRanks(int nodeId); // forgotten whenever the own ranks are asked for
Task<> RefreshConquestWeeklyRanks();
Task<bool> RefreshGuildNodeRanks();                                                              // no: the server doesn't answer
Task<int> GetExpectedRank(int nodeId, double score, RequestOptions options = NetworkAPI::guess); // 0: it doesn't say
const ConquestMyRankInfo* GetMyRankInfo(int nodeId);                                             // null: none
const ConquestWaitRankInfo* GetMyWaitRankInfo(int nodeId);
const std::vector<ConquestWaitRankInfo>& GetAllMyWaitRankInfos();
const ConquestBoard* GetNodeRanks(int nodeId); // null: it hasn't told
const ConquestBoard* GetWeeklyRanks();
const std::vector<ConquestRankEntry>& GetGuildNodeRankList(int nodeId); // members of his guild within the fort's places

// --- how the player stands
inline bool IsOccupying(int nodeId) { return GetMyWaitRankInfo(nodeId); }
bool IsOverMaxDominance(int nodeId); // ranked beyond the fort's places
bool TakesScores(int nodeId);        // now
bool IsNewRecord(int nodeId, double score);
bool IsShown();                                 // among the dungeons: the calendar says so
bool HasConquestAction();                       // a fort could be taken, or should be given up
const MetaContentsConquestInfo* FindFreeFort(); // that brings him most of those that he can take now; null: none, or he has all that he can hold
bool CanTakeReward();                           // not on the first day of a season
bool IsRewardWaiting();                         // that he can take today
bool IsCurrentBuffArea(int nodeId);
std::vector<const MetaContentsConquestInfo*> GetMyNodes(); // as many as he can hold; null: that place is free
std::string GetRankText(int nodeId);
std::string GetRankText(const MetaContentsConquestInfo& node, int rank); // orange beyond the places that pay
std::string GetPlacesText(const MetaContentsConquestInfo& node);
struct DailyMedals {
    double amount = 0, bonus = 0; // the bonus is that of the season's rich land
};
DailyMedals GetDailyMedals(const MetaContentsConquestInfo& node);
double GetExpectedPointPerDay();
std::string GetBuffText(int nodeId);                      // "Attack +10%"
std::pair<StatId, double> GetBuff(int nodeId);            // for whoever holds it; no stat: none
const MetaContentsConquestBlessInfo* FindBlessMetaInfo(); // whose element strikes twice as hard this season

// --- what he does
Task<> RecordConquestRank(int nodeId, double score);
const char* FindRetreatRefusal(int nodeId); // null: he may leave. Nobody does on Monday, nor in the evening a place for which he would be paid
Task<> CancelConquestOccupying(int nodeId);
double AvailableRewardAmount(); // medals that wait
Task<std::optional<std::vector<NetworkAPI::NodeAmount>>> GetAllConquestAvailableReward(RequestOptions options = {}, OnReply onRefused = {});
Task<bool> TakeAllConquestReward();

Task<> StartMyConquestRankTimer(RequestOptions options = {}); // asks for all of this, and every ten minutes from then on, unseen
void RefreshRedDots();
}
