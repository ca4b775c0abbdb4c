#pragma once
#include "data/EventTables.h"

// What a mission asks of a newcomer. Only his claims and the adverts are counted for it; the rest is known elsewhere.
NAMED_ENUM(EventNewbieMissionType, NewbieMissionFinal, NewbieMissionLogin, NewbieMissionStage, NewbieMissionPromotion, NewbieMissionUseDia,
    NewbieMissionWatchAD, NewbieMissionDragonDmg, NewbieMissionTower, NewbieMissionUseCash)

// Missions for fourteen days, counted by dates from that of the account on. One that has opened stays open. The last of them asks for so many
// others.
namespace EventNewbieMissionUtils {
using Row = MetaEventNewbieMissionInfo;
inline constexpr int EventNewbieMaxDay = 14, EventNewbieId_Final = 1;

const Row* FindMetaInfo(int id);
std::vector<const Row*> GetMissionsOfDay(int day); // without the last one, which stands above them all
int GetLoginDay();                                 // 1: the account was made today
inline bool IsDayCheck(int day) { return GetLoginDay() >= day; }
double GetNewbieMissionProgress(EventNewbieMissionType missionType);
double GetNewbieMissionProgress(const Row& row);
std::string GetNewbieMissionLocalText(const Row& row);

bool IsReceivedReward(const Row& row);
bool CanReceiveReward(const Row& row);
void ReceiveReward(const Row& row);
bool IsAllReceived();
void RefreshRedDots();
}
