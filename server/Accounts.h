#pragma once
#include "server/Request.h"

namespace GameServer::Accounts {
// Who sent these fields. A token or session that isn't his present one refuses the request.
Player FindPlayer(Database& database, DateTime now, const Json& fields);
// The account as the client keeps it.
Json Row(Database& database, DateTime now, std::int64_t player);
std::string Nickname(Database& database, std::int64_t player);
// What everybody sees of him: nickname, equipTitleId, equipIconId, equipFrameId, level, guild_name.
Json Face(Database& database, std::int64_t player);
void Remove(Database& database, std::int64_t player); // with all that is his
// Of an operator's word: an id, a nickname, or "last" for who signed in last. Throws when there is nobody.
Player Find(Database& database, const std::string& word);
}
