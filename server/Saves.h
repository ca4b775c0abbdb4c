#pragma once
#include "server/Request.h"

namespace GameServer {

// Who does something about a row that a player saves. It happens together with the save, or not at all.
struct SavedRowWatcher {
    using Watch = void (*)(const Request& request, const Json& row);
    SavedRowWatcher(const char* table, Watch watch);
};

}
