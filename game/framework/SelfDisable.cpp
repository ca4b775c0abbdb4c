#include "framework/SelfDisable.h"
#include "framework/EventUtils.h"

COMPONENT(SelfDisable)
COMPONENT(SelfDisable2)
COMPONENT(SelfDisableWhenStageChange)

void SelfDisable::OnEnabled()
{
    if (isPlayAuto)
        SetDisable(duration);
}

LifeTask SelfDisable::SetDisable(float seconds)
{
    if (seconds > 0)
        co_await GameTime::Delay(seconds);
    Object().SetActive(false);
}

void SelfDisableWhenStageChange::OnEnabled() { EventUtils::AddEventListener(EventName::StageTransition, { this, &SelfDisableWhenStageChange::OnStageTransition }); }
void SelfDisableWhenStageChange::OnDisabled() { EventUtils::RemoveEventListener(EventName::StageTransition, { this, &SelfDisableWhenStageChange::OnStageTransition }); }
