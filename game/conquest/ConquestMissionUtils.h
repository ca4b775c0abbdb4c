#pragma once
#include "data/ConquestTables.h"
#include "player/ServerManager.h"

// Missions of a conquest season. With the next one all begin anew, because their records belong to its number.
class ConquestMissionProgressInfo : public ServerInfo {
public:
    int season = 0, missionId = 0;
    Saved<double> progress;
    FIELDS(ServerInfo, season, missionId, progress)
};
class ConquestMissionProgressInfoManager
    : public ServerManager<ConquestMissionProgressInfoManager, ConquestMissionProgressInfo, &ConquestMissionProgressInfo::season,
          &ConquestMissionProgressInfo::missionId> {};

class ConquestMissionReceiveInfo : public ServerInfo {
public:
    int season = 0, missionId = 0;
    Saved<bool> isReceived;
    FIELDS(ServerInfo, season, missionId, isReceived)
};
class ConquestMissionReceiveInfoManager
    : public ServerManager<ConquestMissionReceiveInfoManager, ConquestMissionReceiveInfo, &ConquestMissionReceiveInfo::season,
          &ConquestMissionReceiveInfo::missionId> {};

namespace ConquestMissionUtils {
using Row = MetaContentsConquestMissionInfo;
using Rows = std::vector<const Row*>;

Rows FindConquestMissionInfosForCurSeason(); // as they are shown
double GetMissionProgress(int missionId);
bool GetIsMissionReceived(int missionId);
bool CanReceiveReward(const Row& row);

void SetDominateTimeMissionProgress(int nodeId, double totalReward); // what the fort has brought this season
double GetRewardInSight(int nodeId, double more);                    // for holding it, once it has brought so much more
void ReceiveAll(const Rows& rows);                                   // what can't be claimed yet stays
void InitDailyMission();
void RefreshRedDots();
}
