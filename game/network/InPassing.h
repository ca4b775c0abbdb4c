#pragma once
#include "engine/Context.h"

// Around requests that the clock asks for, not the player: while it lives, they show no busy sign, which would swallow a touch. What the server
// pays out or takes keeps its sign.
//     const InPassing unseen;
//     co_await RefreshMyConquestRanks();
class InPassing {
public:
    InPassing() { State<Under>().way++; }
    ~InPassing() { State<Under>().way--; }
    InPassing(const InPassing&) = delete;
    InPassing& operator=(const InPassing&) = delete;
    static bool IsUnderWay() { return State<Under>().way > 0; }

private:
    struct Under { int way = 0; };
};
