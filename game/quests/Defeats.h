#pragma once
#include "data/MissionTables.h"
#include <optional>

// The last lost fight of each kind, by the quest that asks for it; none: on the road. They are forgotten when the game ends.
namespace Defeats {
bool Remember(std::optional<GuideQuestType> quest); // false: somebody has told of this one before
bool IsStrongerSince(std::optional<GuideQuestType> quest, double clearly = 1.1); // so many times
bool IsReadyAgain(std::optional<GuideQuestType> quest); // clearly stronger, or rested
int CountDeathsBeforeBoss();                            // of the present stage; who was only too slow hasn't died
}
