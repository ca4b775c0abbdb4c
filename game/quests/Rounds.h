#pragma once
#include "quests/Ways.h"

struct MetaContentsInfo;

// Either the pointer leads him from one thing to the next, or he watches the fight until that is worth the interruption.
namespace Rounds {
std::optional<GuideStep> FindNext(bool isBossNext);     // also before a boss who can be tried again, if it brings enough
std::optional<GuideStep> FindAsked(bool isExpected);    // at the fight, where a reward waits
std::optional<GuideStep> FindPressing(bool isBossNext); // what comes before a quest's touch
void Begin(const GuideStep& asked = {});                // what helps most, if he has asked for that

void RememberDefeat(const MetaContentsInfo* dungeon = nullptr); // null: on the road
void HelpHimUp();                                               // he has fallen to those whom he had beaten before
void CountTime(double seconds);                                 // of the fight, seen or behind a page
}
