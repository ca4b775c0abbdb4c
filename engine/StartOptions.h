#pragma once
#include "engine/Geometry.h"
#include <optional>
#include <string>

// What the program was started with. Reached as State<StartOptions>().
struct StartOptions {
    std::string dataFolder; // preferences and caches; empty: a new one that goes with this run
    std::string server;     // address of the game server; empty: the local one
    std::string language;   // code; empty: the player's choice, or the system's
    std::string deviceId;   // empty: made at the first start
    std::optional<unsigned> seed;
    Vec2 size;              // of the window in pixels; zero: what suits it
    bool isOffline = false; // the first stage at once, without account and server; nothing is saved

    // For scripts.
    bool isDriven = false; // without window and sound, in virtual time
    std::string script;
    int port = 0;
    bool checksTemplates = false;
};
