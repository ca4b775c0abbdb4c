#pragma once
#include "data/HideoutRules.h"
#include "network/NetworkHelper.h"
#include <optional>
#include <string>
#include <vector>

// A building of the hideout as the server has it. Only replies change it.
struct ServerAjitoBuildInfo {
    BuildType buildType{};
    int level = 0;
    DateTime last_reward_time; // from then on its store fills
    DateTime level_up_start_time;
    bool is_level_up_start = false; // it is being raised; once the time is over it waits for the player
    FIELDS_ROOT(buildType, level, last_reward_time, level_up_start_time, is_level_up_start)
};

// The buildings of the hideout. They work, store and rise by the server's clock, whether the game runs or not; what is asked here is
// worked out of that. Every reply brings all buildings anew, so a pointer to one holds until the next reply. None: it isn't built.
namespace AjitoBuildUtils {
using Building = ServerAjitoBuildInfo;
using Row = MetaAjitoBuildInfo;

const std::vector<Building>& ServerAjitoBuildInfos();
const Building* GetAjitoBuildServerInfo(BuildType buildType);
int GetBuildingLevel(BuildType buildType);                         // 0 also for none
const Row* FindMetaAjitoBuildInfo(BuildType buildType, int level); // null above the highest
const Row* CurrentRow(BuildType buildType);                        // of the level that it has; of none the first
int GetMaxLevel(BuildType buildType);
bool IsStageUnlock(const Row& row); // the player has come as far as this level asks
Name GetBuildingTypeImagePath(BuildType buildType);

// --- rising: "BuildingEmpty", "LevelUpStart" (it can begin), "Leveling", "LevelUp" (it waits to be completed) or "MaxLevel"
const char* ComputeBuildingState(const Building* building);
bool IsMaxLevel(const Building* building);
Name FindMissingPrice(const Row& row); // what he has too little of for the next level; none: he can pay
bool CanStartLevelUp(BuildType buildType);
bool IsBuildEnd(const Building* building);
DateTime IsConstructionCompleteTime(const Building& building);
// What finishing at once costs now, a tenth less after each tenth of the time, and when it falls again. None once the time is over.
using HideoutRules::FastPrice;
std::optional<FastPrice> ComputeFastPrice(const Building& building, DateTime now);
std::string GetLevelUpTimeText(int seconds); // "2h 30m"

// --- storing
int GetRewardMinutes(const Building& building); // that the store holds
int GetRewardSecond(const Building& building);
bool IsMaxReward(const Building& building);
DateTime IsMaxRewardTime(const Building& building);
bool CanReceiveReward(const Building* building); // a whole piece of something has been made
std::optional<DateTime> FindNextRewardTime();    // when the first of all can be collected from; none: they make nothing
ItemAmounts ComputeHourRewards(const Row& row);  // what an hour brings, with all bonuses
ItemAmounts ComputeStoredRewards(const Building& building);

// --- the server's part. The player learns why something can't be. The task says whether it has happened, with all that follows.
Task<> CreateUnlockedBuildings();             // those that his stages have opened since the last time
Task<bool> StartLevelUp(BuildType buildType); // takes the price
enum class Finish { Due, Paid };              // `Paid`: at once, for its present price
Task<bool> AddBuildingLevel(BuildType buildType, Finish finish);
Task<bool> GetBuildingReward(BuildType buildType);
Task<bool> GetAllBuildingReward();

void RefreshRedDot(); // of buildings and researches, and the timers that light them

// --- what helps next, beside emptying the stores
bool IsHallCheap();                       // the hall of research costs hardly more than the next research: he saves up for it
bool LeavesResearch(BuildType buildType); // its next level, what the best research costs; or it soon earns its price
bool IsWorthRaising(BuildType buildType); // now: he can pay it, and no research waits for the hall
std::optional<BuildType> FindToRaise();   // of those that he can pay the hall of research, else the cheapest
std::optional<BuildType> FindToVisit();   // for what is done, what soon earns its price, a research to begin, a level; none: there is nothing to do
}
