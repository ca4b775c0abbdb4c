#include "battle/ElementTowerBossController.h"
#include "battle/FighterLook.h"
#include "battle/HpBar.h"
#include "data/StageTables.h"
#include "engine/AnimationController.h"
#include "engine/Collider.h"
#include <algorithm>

COMPONENT(ElementTowerBossController)

void ElementTowerBossController::TakeDamage(double damage, CriticalType criticalType, AttackMethod atkMethod, ElementTypes elementTypes, Name dataId)
{
    const bool isWeak = metaEnemyInfo && !metaEnemyInfo->weaknessTypes.empty();
    if (isWeak && !elementTypes.empty() && std::ranges::find(elementTypes, metaEnemyInfo->weaknessTypes[0]) == elementTypes.end())
        return;
    EnemyControllerBase::TakeDamage(damage, criticalType, atkMethod, elementTypes, dataId);
}
