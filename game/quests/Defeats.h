#pragma once
#include <string>

struct MetaContentsInfo;

// The last lost fight in each dungeon; null: on the road. They are forgotten when the game ends.
namespace Defeats {
bool Remember(const MetaContentsInfo* dungeon);                  // false: somebody has told of this one before
void Forget(const MetaContentsInfo& dungeon);                    // he has won there
std::string TellBoss(const MetaContentsInfo* dungeon);           // how much of him was left, and why it ended; empty: there was none
void RememberLast();                                             // he comes back to the boss who had beaten him before he left
inline constexpr double clearly = 1.05;                          // so many times stronger he may try again
bool HasOutgrown(const MetaContentsInfo& dungeon, double times); // where he has lost
bool IsStrongerSince(const MetaContentsInfo* dungeon, double times = clearly);
bool IsLying();     // until he has heard how it ended
bool IsBossNext();  // he can be tried again
bool IsBossWeak();  // he would win now, as far as that defeat tells
bool IsAtBoss();    // he fights one on the road
bool IsBossAhead(); // who has beaten him last there
void FollowRoad();
bool IsRoadQuick();          // he beats one boss after the other
int CountDeathsBeforeBoss(); // of the present stage; who was only too slow hasn't died
}
