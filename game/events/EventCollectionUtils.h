#pragma once
#include "data/EventTables.h"
#include "engine/Task.h"
#include "network/RankRequests.h"
#include "player/ServerManager.h"

struct EventContentInfo;
struct MetaContentsInfo;

// How far the player is with a festival, in the run that began then. Rewards that he has passed but not taken are those above his
// reward level.
class EventCollectionInfo : public ServerInfo {
public:
    int collection_id = 0;
    Saved<DateTime> start_time;
    Saved<int> event_level;
    Saved<double> event_exp;
    Saved<int> event_reward_level;
    FIELDS(ServerInfo, collection_id, start_time, event_level, event_exp, event_reward_level)
};
class EventCollectionInfoManager : public ServerManager<EventCollectionInfoManager, EventCollectionInfo, &EventCollectionInfo::collection_id> {};

// The festival: points open a chest, whose levels bring the pieces of a picture. All of it is about the one that runs now; without one,
// every answer is empty.
namespace EventCollectionUtils {
using Row = MetaEventCollectionInfo;
const EventContentInfo* GetCurrEventContentInfo();
int GetCurrCollectionId(); // 0: none runs
inline bool isOnGoingEvent() { return GetCurrCollectionId() > 0; }
std::vector<const Row*> GetLevels(); // from the lowest on
const Row* GetMetaInfo(int level);
const Row* GetCurrMetaInfo(); // of the level that he is on
std::string GetEventName();

// What a level pays. A piece of the picture isn't among it when the player has them all by then.
ItemAmounts GetRewards(const Row& row);

// Festivals come back: whenever the calendar was read, runs that are over pay what they still owe, and a new one begins at nothing.
void FollowCalendar();
int GetCurrLevel();
double GetExp();
void AddExp(double amount);      // raises the level, pays nothing
void GrantPendingLevelRewards(); // for all levels since the last time; saves in any case
double CountBoxes();             // that his points open now
ItemAmounts GetRewardsInReach(); // of the levels that they would bring, and of those that the dungeon has brought

enum class Opening { Opened, LevelPassed, LacksPoints };
Opening OpenBox(double times = 1); // for the price of each

const MetaContentsInfo* GetCurrEventCollectionDungeonMetaInfo(); // its own dungeon

// Its ranking. The server is asked again after ten minutes.
Task<> RefreshRankInfos();
const std::vector<LeaderboardEntry>* GetRankList(); // null: the server hasn't told
const LeaderboardEntry* GetMyRank();                // null: he isn't on it, or the server hasn't told
bool IsMyRankKnown();
}
