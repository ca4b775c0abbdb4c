#pragma once
#include "server/Others.h"

// The forts of the conquest map. A player's score on one waits until the ranks are counted at night. Whoever then stands within the
// fort's places gets medals for it.
namespace GameServer::Conquest {
void CountRanks(Database& database, DateTime now);
void TakePart(Database& database, DateTime now, const std::vector<Others::Standing>& others); // on every fort that is open
}
