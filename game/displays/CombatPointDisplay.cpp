#include "displays/CombatPointDisplay.h"
#include "battle/PlayerStatUtils.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/NumberUtils.h"

COMPONENT(CombatPointDisplay)

void CombatPointDisplay::RefreshCombatPoint()
{
    if (combatPointText)
        combatPointText->SetText(NumberUtils::ComputeNumberString(PlayerStatUtils::CombatPoint.ComputeValue(), 2));
}
void CombatPointDisplay::OnCreated()
{
    RefreshCombatPoint();
    EventUtils::Listen(Alive(), EventName::RefreshStat, { this, &CombatPointDisplay::RefreshCombatPoint });
}
