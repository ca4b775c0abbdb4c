#pragma once
#include "engine/GameObject.h"

struct MetaPassiveSkillInfo;

// Base of a passive skill that now and then joins the hero's normal attacks. While it is worn, its object puts itself into the
// hero's slot of its name (PlayerController::AppliedPassiveSkillSupokbu).
class NormalAttackPassive : public Component {
public:
    const MetaPassiveSkillInfo* MetaInfo = nullptr;
    double Chance = 0;         // 0 to 1
    double DmgRate_NorAtt = 0; // more damage of its hit: 0.1 is 10 %
    double SteleDmgMultiplier = 1;
    virtual void RollSteleDmgMultiplier() {} // draws that factor for the coming hits

    // Leaves a burn behind when it lasts.
    float NorAttDotDuration = 0; // seconds
    double NorAttDotDmgRate = 0;

    FIELDS(Component)
};
