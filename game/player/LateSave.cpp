#include "player/LateSave.h"
#include "framework/EventUtils.h"
#include "player/ServerSaveUtils.h"
#include <utility>

void LateSave::Begin()
{
    isWaiting = true;
    pause.Renew();
    Pause(this, pause.Token()).Forget();
}

void LateSave::Finish()
{
    pause.Renew();
    if (!std::exchange(isWaiting, false))
        return;
    ServerSaveUtils::UpdateServerInfos(reason);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
}

// Cancelled as soon as the save is gone.
Task<> LateSave::Pause(LateSave* save, CancelToken cancelled)
{
    constexpr float seconds = 0.3f;
    if (co_await GameTime::Delay(seconds, cancelled) == Wait::Done)
        save->Finish();
}
