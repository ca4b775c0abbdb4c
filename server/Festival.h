#pragma once
#include "engine/Json.h"
#include "server/Others.h"
#include <functional>

// The festival that the calendar names, and its ranking.
namespace GameServer::Festival {
void ForEach(Database& database, DateTime now, const std::function<void(int number, const Json& entry)>& visit); // as the calendar tells them: running or not
void TakePart(Database& database, DateTime now, const std::vector<Others::Standing>& others);                    // they do, since it began
}
