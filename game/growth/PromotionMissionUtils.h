#pragma once
#include "growth/PromotionUtils.h"

struct MetaCharacterStatInfo;

// What was measured last, for the server to see.
class PromotionMissionProgressInfo : public ServerInfo {
public:
    PromotionMissionType missionType{};
    Saved<double> missionCount;
    FIELDS(ServerInfo, missionType, missionCount)
};
class PromotionMissionProgressInfoManager
    : public ServerManager<PromotionMissionProgressInfoManager, PromotionMissionProgressInfo, &PromotionMissionProgressInfo::missionType> {};
class PromotionMissionReceiveInfo : public ServerInfo {
public:
    int missionId = 0;
    PromotionMissionType missionType{};
    Saved<double> receiveCount;
    FIELDS(ServerInfo, missionId, missionType, receiveCount)
};
class PromotionMissionReceiveInfoManager
    : public ServerManager<PromotionMissionReceiveInfoManager, PromotionMissionReceiveInfo, &PromotionMissionReceiveInfo::missionId> {};

// How much there is of what a mission asks for. Whoever knows says it:
//     static const PromotionMeasures::Fill levels{ PromotionMissionType::pet_level_sum, +[]() -> double { return PetUtils.GetLevelSum(); } };
// Nobody's kind counts 0.
using PromotionMeasures = FeatureCalls<PromotionMissionType, double()>;

// The missions that lead to the next rank, and those of earlier ranks that pay again and again.
namespace PromotionMissionUtils {
using Row = MetaPromotionMissionInfo;
enum Type { Required = 0, Repeating = 1 };

std::vector<const Row*> GetDisplayMissions();
double GetPromotionMissionProgress(PromotionMissionType type); // measured now
double GetPromotionReceiveMissionCount(int missionId);
bool IsMissionCompleted(const Row* row);
bool CanReceive(const Row* row);
void ReceiveMissionReward(const Row& row);                   // and the promotion, if it was the last one
double GetLevelAsked(const MetaCharacterStatInfo& stat);     // by the next rank; 0: no more
const MetaCharacterStatInfo* FindToTrain(double nearly = 1); // null: the next rank asks for more than he can train now. `nearly`: done enough of the rest
bool IsRankWaiting();                                        // all that the present rank asks for is done
bool UpdatePromotionCheck();                                 // and claimed
void Promote();                                              // at once, or when the player has seen his reward
void RefreshRedDots();
}
