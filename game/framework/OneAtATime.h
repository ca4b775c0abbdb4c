#pragma once
#include "engine/Context.h"
#include <utility>

// The turn of something that waits, as for the server: until it has ended it doesn't begin anew. A second touch would pay twice.
//     const OneAtATime<struct Summoning> turn;
//     if (!turn)
//         co_return;
template<class What>
class OneAtATime {
public:
    OneAtATime() : isMine(!std::exchange(State<Turn>().isTaken, true)) {}
    ~OneAtATime()
    {
        if (isMine)
            State<Turn>().isTaken = false;
    }
    OneAtATime(const OneAtATime&) = delete;
    OneAtATime& operator=(const OneAtATime&) = delete;

    explicit operator bool() const { return isMine; }
    static bool IsUnderWay() { return State<Turn>().isTaken; }

private:
    struct Turn {
        bool isTaken = false;
    };
    const bool isMine;
};
