#include "framework/SelfDisable.h"
#include "engine/Task.h"
#include "framework/EventUtils.h"
#include <algorithm>

COMPONENT(SelfDisable)
COMPONENT(SelfDisable2)
COMPONENT(SelfDisableWhenStageChange)

void SelfDisable::OnEnabled()
{
    left = 0;
    if (isPlayAuto)
        SetDisable(duration);
}

void SelfDisable::SetDisable(float seconds)
{
    if (seconds > 0)
        left = left > 0 ? std::min(left, seconds) : seconds;
    else
        Object().SetActive(false);
}

void SelfDisable::OnFrame()
{
    if (left > 0 && (left -= static_cast<float>(isUnscaled ? GameTime::RealDelta() : GameTime::Delta())) <= 0)
        Object().SetActive(false);
}

void SelfDisableWhenStageChange::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::StageTransition, { this, &SelfDisableWhenStageChange::OnStageTransition });
}
