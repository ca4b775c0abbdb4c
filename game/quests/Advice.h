#pragma once
#include "quests/Ways.h"

// What comes next, of all that could be done. On a page that he has opened, he is led to all that helps there. Where a quest only asks for a
// stronger hero, who gets on is left alone, but for what makes him much stronger at once. Who has come back, was beaten, has fallen behind or has
// left something unused for long is led on a round, always to what has lain ready for longest, and then back to the quest or the boss.
namespace Advice {
std::optional<GuideStep> FindNextStep(); // for the present quest; none: the road goes on by itself
std::optional<GuideStep> FindBest();     // where that leads, else what makes him stronger

// What moves the round on.
void RememberDefeat(const MetaContentsInfo* dungeon = nullptr); // null: on the road
void CountTime(double seconds);                                // of the fight, seen or behind a page
}
