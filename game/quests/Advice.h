#pragma once
#include "quests/Ways.h"

// What comes next. Before the fight a reward that waits: nothing glows but its own line. While a touch serves the quest, the pointer keeps to it. While the quest
// asks for a stronger hero or for time, he watches the fight, and is led
// - back to the boss who had beaten him, as soon as he is ready for him again,
// - to what makes him much stronger at once,
// - on a round, always to what has lain ready for longest. One begins when he comes back, when a boss has beaten him, and after almost seven minutes of the fight.
// On a page that isn't the quest's he is first led to all that helps there.
//
// An evening whose quest asks for a stage that he has yet to reach:
//     8:00  He comes back. The first round leads him through boxes, gear and summons, for a minute.
//     8:01  He watches the fight. Only what makes him a tenth stronger at once is pointed at.
//     8:04  A boss beats him. A round leads him at once to what makes him stronger, and then back to the boss.
//     8:05  He wins and gets on.
//     8:12  A pet that can be raised has waited for some minutes. A round leads there, though nothing has stopped him.
namespace Advice {
std::optional<GuideStep> FindNextStep(); // where the pointer leads; none: the road goes on by itself
std::optional<GuideStep> FindBest();     // where that leads, else what makes him stronger

// What moves the round on.
void RememberDefeat(const MetaContentsInfo* dungeon = nullptr); // null: on the road
void CountTime(double seconds);                                 // of the fight, seen or behind a page
}
