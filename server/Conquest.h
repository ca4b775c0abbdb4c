#pragma once
#include "server/Request.h"

// The forts of the conquest map. A player's score on one waits until the ranks are counted at night. Whoever then stands within the
// fort's places gets medals for it.
namespace GameServer::Conquest {
void CountRanks(Database& database, DateTime now);
// What an invented player reaches on every fort that is open, by his stage on the road and the damage that he does in a minute. 0: nothing.
void TakePart(Database& database, DateTime now, std::int64_t player, int place, int stage, double damage);
}
