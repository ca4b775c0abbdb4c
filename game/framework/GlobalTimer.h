#pragma once
#include "engine/Maps.h"
#include "framework/RemainTimer.h"
#include "framework/SingletonBehaviour.h"
#include <memory>

// What happens at a moment of the game's clock, whatever screen is open: a buff ends, a building is finished, a new day begins.
//     GlobalTimer::Instance()->AddTimer("DailyTimer", GameUtils::GetKstNextDayTicks(), &StartNewDay);
class GlobalTimer : public SingletonBehaviour<GlobalTimer> {
public:
    // The same key again: the new time and action count, and the old ones are forgotten. A time that has passed does nothing.
    void AddTimer(const std::string& key, std::int64_t endTime, Handler<> callbackAction);
    const Timer* GetTimer(const std::string& key) const; // also one that has run already; null when there is none
    void RemoveTimer(const std::string& key) { timerDictionary.Remove(key); }

    void OnStep() override;

private:
    OrderedMap<std::string, std::shared_ptr<Timer>> timerDictionary;
    std::vector<std::shared_ptr<Timer>> timerSnapshot; // of the pass that runs: actions may set and remove timers
};
