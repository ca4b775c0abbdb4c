#pragma once
#include "battle/PlayerStatUtils.h"
#include "data/MasteryTables.h"
#include "player/ServerManager.h"
#include <algorithm>

// What one slot of the research building is working at.
class AjitoResearchInfo : public ServerInfo {
public:
    BuildType buildType{};
    int slot_index = 0;
    Saved<int> research_index; // 0: nothing, whatever the times say
    Saved<DateTime> startTime = DateTime::Of(1970, 1, 1), endTime = DateTime::Of(1970, 1, 1);
    FIELDS(ServerInfo, buildType, slot_index, research_index, startTime, endTime)
};
class AjitoResearchInfoManager
    : public ServerManager<AjitoResearchInfoManager, AjitoResearchInfo, &AjitoResearchInfo::buildType, &AjitoResearchInfo::slot_index> {};

// How far one research has come.
class AjitoResearchStatInfo : public ServerInfo {
public:
    int researchId = 0;
    Saved<int> research_level;
    FIELDS(ServerInfo, researchId, research_level)
};
class AjitoResearchStatInfoManager : public ServerManager<AjitoResearchStatInfoManager, AjitoResearchStatInfo, &AjitoResearchStatInfo::researchId> {};

// Researches: each level takes a slot of the research building for its time, and then adds to a stat for good. The player ends it
// himself. A research opens with the building's level, which also lets it go further.
namespace AjitoResearchUtils {
using Row = MetaAjitoResearchInfo;
inline constexpr int RESEARCH_SLOT_COUNT = 2;
inline const Name ITEM_ID_RESEARCH_TIME_300 = "item_research_time_300", ITEM_ID_RESEARCH_TIME_3600 = "item_research_time_3600";

std::vector<const Row*> GetMetaResearchInfos(const std::string& tabKey); // "once" or "repeat", in the order of the list
const Row* FindMetaResearchInfo(int researchId);
int GetResearchLevel(const Row& row);
int GetMaxLevel(const Row& row);
bool IsMaxLevel(const Row& row);
bool IsUnlocked(const Row& row);
double GetPriceAmount(const Row& row); // of the next level
int GetRequiredSeconds(const Row& row);
bool IsResearchBuildingAvailable(); // it stands, and isn't being raised

// Without a record a slot is empty.
const AjitoResearchInfo* GetSlotInfo(int slotIndex);
bool IsSlotUnlocked(int slotIndex);
bool IsEmptySlot(const AjitoResearchInfo* slot);
bool IsResearching(const AjitoResearchInfo* slot);
bool CanComplete(const AjitoResearchInfo* slot);
int FindSlotIndexByResearch(int researchId); // -1: in none
bool HasResearchInProgress();                // also one that waits to be completed
bool HasCompletableResearch();
int GetReduceSeconds(Name itemId);

// In seconds, `all` as if it began now, without any hourglass: each one moves the gauge, and so does a faster hall.
struct Progress {
    int left, all;
    int Done() const { return std::max(0, all - left); }
};
Progress GetProgress(const AjitoResearchInfo& slot);

enum class StartCheck { Allowed, NoHall, Locked, Full, Running, NoDesk, TooDear }; // the first reason that holds
StartCheck CanStartResearch(const Row& row);
PlayerStatUtils::StatChanges ExpectChanges(const Row& row); // by its next level
const Row* FindToStart();                                   // what makes him strongest; until he can pay that, only what costs next to nothing; null: none
const Row* FindNext();                                      // the same of all that he has unlocked, whether or not he can pay it yet
struct Hourglass {
    int slot;
    Name itemId;
    bool operator==(const Hourglass&) const = default;
};
std::optional<Hourglass> FindHourglass(); // that counts in full, where he has enough of them to see the research end; none: he keeps them

// The player learns why something can't be.
bool StartResearch(const Row& row);
bool ReduceResearchTime(int slotIndex, Name itemId);
bool CompleteResearch(int slotIndex);
bool CheckCanStartBuildingLevelUp(); // the building rises only while nobody works in it

void ApplyValuesToPlayerStat();
}
