#pragma once
#include "engine/Task.h"

// Many presses make one save: it goes out once the player has paused for 0.3 s, and only then the hero's stats are summed up anew.
class LateSave {
public:
    explicit LateSave(const char* reason) : reason(reason) {}
    ~LateSave() { pause.Cancel(); }

    void Begin();  // another press: the pause begins again
    void Finish(); // at once, if something waits

private:
    static Task<> Pause(LateSave* save, CancelToken cancelled);

    const char* reason;
    CancelSource pause;
    bool isWaiting = false;
};
