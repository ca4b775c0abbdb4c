#include "framework/GlobalTimer.h"

COMPONENT(GlobalTimer)

void GlobalTimer::AddTimer(const std::string& key, std::int64_t endTime, Handler<> callbackAction)
{
    auto& timer = timerDictionary[key];
    if (!timer)
        timer = std::make_shared<Timer>();
    timer->SetInfo(endTime, std::move(callbackAction));
}

const Timer* GlobalTimer::GetTimer(const std::string& key) const
{
    const auto* found = timerDictionary.Find(key);
    return found ? found->get() : nullptr;
}

void GlobalTimer::OnStep()
{
    timerSnapshot.clear();
    for (const auto& [key, timer] : timerDictionary)
        timerSnapshot.push_back(timer);
    for (const auto& timer : timerSnapshot)
        timer->RefreshRemainTime();
}
