#pragma once
#include "battle/Hit.h"
#include "engine/Name.h"
#include "engine/Ref.h"
#include <array>

class BattleEffect;
class EnemyControllerBase;
struct MetaDebuffInfo;

// What weakens an enemy for a while, called like the rows of the debuff table. There are three kinds: burns hurt with every
// tick, others let the enemy take more damage, and the rest slow him down.
NAMED_ENUM(DebuffId, burn, burn2, burn3, burnGeugyangjinhwa, dmgRateBonggyeokjin, dmgRateGujeonyeonroe, guardianCheongryong, dmgRateCheonpungYeolgongbu,
    dmgRateStelePungsingyeolgye, guardianGirin, reduceMoveAtkSpeedSimhaejungap, reduceMoveAtkSpeedManribingha, reduceAtkSpeedSteleDaejimyeoljin)

// Shares: 0.2 is 20 %. A new application replaces those of the last one.
struct DebuffParameters {
    float duration = 0; // seconds; 0 takes the table's
    double dmgRate = 0; // more damage, of each tick or of each hit on him
    float reduceMoveSpeedRate = 0, reduceAtkSpeedRate = 0;
    AttackMethod attackMethod = AttackMethod::ActiveSkill; // of a burn, whose ticks are credited to `skillDataId`
    Name skillDataId;
};

// The debuffs of one enemy. They go with his life.
class DebuffController {
public:
    void ApplyDebuff(EnemyControllerBase& target, DebuffId id, int count, const DebuffParameters& parameters);
    bool HasDebuff(DebuffId id) const { return GetDebuffStack(id) > 0; }
    int GetDebuffStack(DebuffId id) const { return debuffs[static_cast<int>(id)].stack; }
    void Tick(EnemyControllerBase& target, float seconds);
    void Reset();

    double DamageFactor() const { return damageFactor; } // on every hit that he takes
    float MoveFactor() const { return moveFactor; }      // on his speed
    float AttackFactor() const { return attackFactor; }  // on his attacks and all his movements

private:
    struct Debuff {
        int stack = 0;  // it works while this is above 0
        float left = 0; // seconds; without end when the table gives no duration
        bool isEndless = false;
        float nextTick = 0;
        DebuffParameters parameters;
        Ref<BattleEffect> effect;
    };
    void End(Debuff& debuff);
    void FindFactors();

    std::array<Debuff, enumCount<DebuffId>> debuffs;
    int activeCount = 0;
    double damageFactor = 1;
    float moveFactor = 1, attackFactor = 1;
};

namespace DebuffUtils {
const MetaDebuffInfo* FindMetaDebuffInfo(DebuffId id);
}
