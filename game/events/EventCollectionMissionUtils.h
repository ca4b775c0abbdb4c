#pragma once
#include "data/EventTables.h"

// The festival's missions: a page for each of its four weeks, which opens with the week and stays open. What the player does counts for all
// weeks that have begun. Weeks are full days of 24 hours from the festival's beginning on.
namespace EventCollectionMissionUtils {
using Row = MetaEventCollectionMissionInfo;
inline constexpr int WEEK_COUNT = 4;

int ComputeCurrentWeek(); // 0: no festival runs
inline bool IsWeekUnlocked(int week) { return ComputeCurrentWeek() >= week; }
std::vector<const Row*> GetCurrCollectionMetaInfos(int week);    // in their order
double GetMissionProgress(const Row& row);                       // in all
double GetCurrStepProgress(const Row& row);                      // since the last claim
int GetRemainMissionCount(const Row& row);                       // how often it can still be claimed
int GetReceivableMissionCount(const Row& row);                   // how often now
int CountRewards();                                              // of all weeks, that can be claimed now
std::string GetMissionAmountText(const Row& row, double amount); // stages have names, and damage has many digits
std::string GetMissionText(const Row& row);

void BeginRun(); // all that was counted and claimed belongs to the last one
void AddEventCollectionMissionProgress(EventCollectionMissionType missionType, double amount);
void ReceiveReward(const Row& row); // once
void ReceiveAllReward();            // of all weeks
void RefreshRedDots();
std::string_view GetWeekRedDotKey(int week);
int FindWeekToShow(); // the first that has something to claim, else the present one
}
