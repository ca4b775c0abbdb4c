#pragma once
#include "engine/DateTime.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include <string>

// What a game server says while it is looked after.
struct ServerCheckInfo {
    explicit ServerCheckInfo(const Json& row);

    bool isMaintenance = false;
    int os = 0;
    std::string version;
    int version_state = 0;
    std::string maintenance_message; // in the player's language, as far as there is one
    DateTime server_check_end_time, create_time, update_time;
    int serverId = 0, server_state = 0;
    FIELDS_ROOT(isMaintenance, os, version, version_state, server_check_end_time, create_time, update_time, serverId, server_state)
};
