#pragma once
#include "engine/DateTime.h"
#include <optional>

struct MetaContentsConquestInfo;

// What client and server reckon alike. A season lasts from Tuesday to Monday, on which the ranks are counted for the last time and
// nobody fights for more.
namespace ConquestRules {
inline constexpr std::size_t CHALLENGE_NODE_MAX = 3; // forts that a player can hold at once

int GetCurrentSeason(DateTime now);                               // weeks from the first one, 1; 0 before it
int GetSeasonIndex(DateTime now);                                 // whose rows hold then: the seasons of the table take turns
int GetSeasonIndex(DateTime now, int count);                      // of so many
bool GetIsStartSeason(DateTime now);                              // it can be fought for
DateTime GetRemainSeasonTime(DateTime now);                       // when it ends
DateTime GetRemainStartSeasonTime(DateTime now);                  // when the next one starts
std::optional<DateTime> GetNextRankAggregationTime(DateTime now); // none: not before the next season

bool IsNodeOpen(DateTime now, int opentime);  // from that weekday on
bool TakesScores(DateTime now, int opentime); // on Monday until the last counting: who began on Sunday ends his fight
DateTime GetNodeOpenTime(DateTime now, int opentime);
double GetMedals(const MetaContentsConquestInfo& node, int rank); // a day
inline constexpr double richLand = 0.5;                           // so much more on the season's own ground
}
