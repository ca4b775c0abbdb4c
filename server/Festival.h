#pragma once
#include "engine/Json.h"
#include "server/Database.h"
#include <functional>

// The festival that the calendar names, and its ranking.
namespace GameServer::Festival {
void ForEach(Database& database, DateTime now, const std::function<void(int number, const Json& entry)>& visit); // as the calendar tells them: running or not
void TakePart(Database& database, DateTime now, std::int64_t player, double pointsADay); // an invented player does, since it began
}
