#pragma once
#include "data/GuildTables.h"
#include "engine/Task.h"
#include "player/ServerManager.h"

class GuildMissionProgressInfo : public ServerInfo {
public:
    int missionId = 0;
    Saved<double> progress; // this week
    FIELDS(ServerInfo, missionId, progress)
};
class GuildMissionProgressInfoManager : public ServerManager<GuildMissionProgressInfoManager, GuildMissionProgressInfo, &GuildMissionProgressInfo::missionId> {
};
class GuildMissionReceiveInfo : public ServerInfo {
public:
    int missionId = 0;
    Saved<double> receiveCount; // this week
    FIELDS(ServerInfo, missionId, receiveCount)
};
class GuildMissionReceiveInfoManager : public ServerManager<GuildMissionReceiveInfoManager, GuildMissionReceiveInfo, &GuildMissionReceiveInfo::missionId> {};

// What each member does for his guild in a week, and the steps that all have reached together.
namespace GuildMissionUtils {
using Row = MetaGuildMissionInfo;

void AddMissionProgress(int missionId, double amount);
double GetMissionReceiveCount(int missionId);
double GetCurrentProgress(const Row& row); // towards the next completion
bool IsCompleteMission(const Row& row);    // as often as the week allows
bool CanReceiveMissionReward(const Row& row);
int GetCanReceiveCount(const Row& row);
int CountRewards(); // of all
int GetRemainCanClearCount(const Row& row);
std::vector<const Row*> GetOrderedMissions(); // as they are shown
Task<bool> ReceiveReward(const Row* row);

bool CanReceiveGuildMemberMissionReward(const MetaGuildMissionRewardInfo& row);
bool IsReceivedGuildMemberMissionReward(const MetaGuildMissionRewardInfo& row);
Task<bool> ReceiveGuildMemberMissionRewardInfo();

void InitGuildMissionInfos();
void RefreshGuildMissionRewardRedDots();
}
