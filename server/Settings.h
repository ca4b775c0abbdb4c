#pragma once
#include "engine/Json.h"
#include "server/Database.h"

namespace GameServer {

// What designers and operators decide: content/server/settings.json, read at every question, so that a change counts at
// once. The operator's command `setting` puts a value of his own over one of the file.
Json ServerSetting(Database& database, std::string_view name);                          // missing when there is none
void ChangeServerSetting(Database& database, std::string_view name, const Json& value); // missing: the file's counts again

// The server's clock: the machine's, as it is in Korea, and what operators have moved it forward.
DateTime ServerTime(Database& database, std::int64_t utcMilliseconds);

}
