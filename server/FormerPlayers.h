#pragma once
#include "server/Request.h"

namespace GameServer {

// The first game server kept its players in a file of another form. Once, they move in from there with their ids, sign-ins and
// progress; the file stays as it is. Gives their number, 0 when there is no such file or they are here already.
int AddFormerPlayers(Database& database, DateTime utc, const std::string& formerFile);

}
