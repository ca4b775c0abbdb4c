#pragma once
#include "engine/Maps.h"
#include "engine/Task.h"
#include "equipment/ArtifactInfo.h"
#include <functional>
#include <memory>

struct MetaArtifactInfo;
struct MetaArtifactLevelInfo;

// Artifacts are made by the server one after the other, while the player does something else. He collects them, wears one in each of
// seven parts, and takes the others apart. Not they have levels, but the parts: whichever artifact lies in one counts at its level.
namespace ArtifactUtils {
inline constexpr int EQUIP_ARTIFACT_SLOT_COUNT = 7;
inline constexpr int MAX_ARTIFACT_INVENTORY_COUNT = 2007; // with those that wait at the maker, and those ordered
inline constexpr float maxMakeTime = 2;                   // seconds that one takes

// --- what the player has
using Artifacts = OrderedMap<std::int64_t, std::unique_ptr<ServerArtifactInfo>>;
using ArtifactList = std::vector<ServerArtifactInfo*>;
const Artifacts& ServerArtifactInfos();           // by uid, collected or not
ServerArtifactInfo& AddArtifact(const Json& row); // as the server tells it
ArtifactList GetUnwornArtifacts();                // that he has collected
bool IsAnyToComeApart();                          // now, or once it is collected or made
ServerArtifactInfo* GetEquipped(int part);        // null: nothing is worn there
bool isEquiped(const ServerArtifactInfo& artifact);
ServerArtifactInfo* GetHeightestRarityNotTakeServerArtifactInfo(); // the best that waits to be collected

const MetaArtifactInfo* FindMetaArtifactInfo(int id);
const MetaArtifactInfo* FindMetaArtifactInfoWith(int part);
Name GetArtifactImgPath(const MetaArtifactInfo* row, int tier);
Name GetArtifactImgPath(const ServerArtifactInfo& artifact);
std::string GetRarityText(ArtifactRarity rarity); // with its grade: "Myth Middle"

// --- what they bring
struct StatValue {
    StatId stat;
    double value = 0;
};
// First the main one; a stat may come twice. `raised`: once its part is so many levels higher.
std::vector<StatValue> ComputeStatInfos(const ServerArtifactInfo& artifact, int raised = 0);
void ApplyEquipValuesToPlayerStat();
void RefreshCombatPoints();                                         // of all, when new ones have come or he has become another
int CompareEquippedCombatPoint(const ServerArtifactInfo& artifact); // 1: better than what is worn, also when nothing is; -1: worse
ArtifactList GetBoostArtifacts();                                   // the best for each part, where they beat the worn ones together
bool HasBoostArtifact();
double GetGainOfBest(); // how many times stronger he would be with the best in each part

// --- making them
int GetReservedMakeCount();  // artifacts that will still be made; their tickets are as good as spent
int GetCompletedMakeCount(); // those that wait to be collected
float GetElapsedMakeTime();  // seconds, of the one in the making
enum class MakeCheck { Allowed, BagFull, Lacking };
MakeCheck CanMake(int makeCount);
int GetMakeableCount();
bool ReserveMakeArtifact(int makeCount); // fewer if he can't pay all; says why there can't be any
Task<> UpdateMake();                     // for the whole run

// Each artifact made is a point of experience. The level decides what comes, and how far the parts can be raised.
int GetCurrentMakeLevelExp();
int ComputeMakeLevel(int makeLevelExp);
int ComputeCurrentMakeLevel();
const MetaArtifactLevelInfo* FindMetaArtifactLevelInfo(int makeLevel);
struct MakeProgress {
    int level = 0;
    int gained = 0, needed = 0; // within this level
    bool isMax = false;
};
MakeProgress GetMakeProgress();

// --- the parts
int ComputeEquipLevel(int part); // -1: there is no such part
int ComputeEquipLevelSum();
int ComputeMaxEquipLevel();
double GetLevelUpPrice(int part, int raised = 0); // once it is raised by so many levels
bool CanLevelUpArtifactPart(int part, int raised = 0);
bool AddLevelUpArtifactPart(int part, bool isRefreshStat); // or says why not; a held run tells the stats only at its first step and its end
void TriggerRefreshStatAfterLevelUp();
void ChangeArtifactPartLevel(int part_1, int part_2); // for a charm

// --- what becomes of them. Refused or without an answer, nothing has changed.
using OnTaken = std::function<void(bool isSuccess, const ArtifactList& taken)>;
using OnDone = std::function<void(bool isSuccess)>;
Task<> RequestTakeArtifacts(OnTaken callback);
Task<> RequestEquipArtifact(int part, std::int64_t uid, OnDone callback);
Task<> RequestEquipArtifacts(ArtifactList artifacts);
Task<> RequestDisassembleArtifact(std::int64_t uid, OnDone callback);
void RequestDisassembleArtifacts(const ArtifactList& artifacts);        // asks first when a better one is among them
double GetDisassembleAddItemAmount(const ServerArtifactInfo& artifact); // shards

void RefreshRedDots();
void RefreshRedDots_Makeable(); // after an order or a make, which don't change what is better than what
}
