#pragma once
#include "battle/EnemyControllerBase.h"

// A lord of a tower: blows with elements hurt him only when his weakness is among them, a plain blow always does.
class ElementTowerBossController : public EnemyControllerBase {
public:
    void TakeDamage(double damage, CriticalType criticalType, AttackMethod atkMethod, ElementTypes elementTypes, Name dataId) override;
    FIELDS(EnemyControllerBase)
};
