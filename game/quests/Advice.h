#pragma once
#include "quests/Ways.h"

// What comes next. Before the fight a reward that waits: nothing glows but its own line. Then a boss who has become weak, what costs nothing and
// makes him half as strong again, as a new rank, the page of which the bell keeper has just spoken, and the quest, as long as a touch serves it.
// While that asks for a stronger hero or for time, he watches the fight, until all that lies ready is worth the interruption: what doubles his
// strength after five minutes, what adds half after ten, what costs nothing soon. A lost fight calls him at once. Then it leads him from one thing to
// the next, the best first, until nothing is left that compares with the first or he has spent long enough, and to the boss who had beaten him. Who
// has just come is led for longer: much has gathered meanwhile. He uses what lies ready, tries the boss, takes the goods, uses them, and goes through
// the dungeons. A page that is open he finishes: first what costs nothing there, then the rest, tab by tab. Only the first quests' rewards call him
// from it at once.
//
// An evening whose quest asks for a stage that he has yet to reach:
//     8:00  He comes back. It leads him through blessings, gear, boxes and summons. Who doesn't follow is left alone.
//     8:02  He watches the fight.
//     8:07  His gold and his new points would make him twice as strong: it leads to them.
//     8:09  A boss beats him. It leads to a weapon and a pet that he has yet to wear, and then back to the boss.
//     8:10  He wins and gets on.
namespace Advice {
std::optional<GuideStep> FindNextStep(); // where the pointer leads; none: the road goes on by itself
std::optional<GuideStep> Ask();          // what helps most now; from then on the pointer leads there
}
