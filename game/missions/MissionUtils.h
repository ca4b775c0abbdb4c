#pragma once
#include "data/MissionTables.h"
#include "player/ServerManager.h"

// How much was counted of one kind of deed: today, this week, and ever.
class MissionProgressInfo : public ServerInfo {
public:
    int conditionId = 0; // the kind
    Saved<double> dailyProgress, weeklyProgress, repeatProgress;
    FIELDS(ServerInfo, conditionId, dailyProgress, weeklyProgress, repeatProgress)
};
class MissionProgressInfoManager : public ServerManager<MissionProgressInfoManager, MissionProgressInfo, &MissionProgressInfo::conditionId> {};

// How often a mission's reward was taken: in its day or week, or ever for one that repeats.
class MissionReceiveInfo : public ServerInfo {
public:
    int missionId = 0;
    MissionCategory missionCategory{};
    Saved<double> receiveCount;
    FIELDS(ServerInfo, missionId, missionCategory, receiveCount)
};
class MissionReceiveInfoManager : public ServerManager<MissionReceiveInfoManager, MissionReceiveInfo, &MissionReceiveInfo::missionId> {};

// Tasks for the day, for the week, and those that begin again as soon as they are done. What counts for them is listed beside the rules;
// the device decides everything, and the player's next save carries it.
namespace MissionUtils {
using Row = MetaMissionInfo;
using Rows = std::vector<const Row*>;

void AddMissionProgress(int missionType, double amount);
double GetCurrentMissionProgress(const Row& row);      // of one that repeats, since its last reward
double GetRepeatMissionProgressValue(int missionType); // ever
double GetMissionReceiveCount(int missionId);
bool IsMissionCompleted(const Row& row);
bool CanReceiveReward(const Row& row);
int CalcMissionReceiveCount(const Row& row); // rewards that wait: more than one for those that repeat
const Row* FindClaimable();                  // the first of all; null: none

Rows FindMissionInfos(MissionCategory category); // as they are shown
void ReceiveMissionReward(const Row& row);
void ReceiveAll(const Rows& rows); // what can't be claimed yet stays

void InitDailyMission();
void InitWeeklyMission();
void RefreshRedDots();
}
