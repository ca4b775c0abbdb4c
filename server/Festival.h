#pragma once
#include "server/Database.h"

// The festival that the calendar names, and its ranking.
namespace GameServer::Festival {
void TakePart(Database& database, DateTime now, std::int64_t player, double pointsADay); // an invented player does, since it began
}
