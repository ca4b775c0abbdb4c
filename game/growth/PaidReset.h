#pragma once
#include <functional>

// Levels given back for diamonds.
struct PaidReset {
    const char* question; // a text id: {0} is the diamonds' name, {1} the price
    double price;
    std::function<bool()> hasLevels;
    std::function<void()> reset;
    bool paysItself = false; // `reset` takes the price, once a server has agreed
};
// The player learns why it can't be, and is asked before it happens. Whether he was asked.
bool AskForReset(PaidReset levels);
