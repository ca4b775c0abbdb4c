#include "framework/TargetFollower.h"

COMPONENT(TargetFollower)

void TargetFollower::OnFrame()
{
    if (target && target->IsActive())
        Object().SetPosition(target->Position() + margin);
    else
        Object().SetActive(false);
}
