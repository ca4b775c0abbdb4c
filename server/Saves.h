#pragma once
#include "server/Request.h"

namespace GameServer {

// Who does something about the rows of a table that a player saves. It happens together with the save, or not at all.
struct SavedRowWatcher {
    using Watch = void (*)(const Request& request, const Json::Array& rows);
    SavedRowWatcher(const char* table, Watch watch);
};

// What a player's data hold beside his tables. A feature gives its list:
//     static const LoadedList artifacts{ "artifactInfos", &Artifacts };
struct LoadedList {
    using Read = Json (*)(Database& database, const Player& player);
    LoadedList(const char* name, Read read);
};

}
