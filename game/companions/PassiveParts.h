#pragma once
#include "companions/PassiveSkills.h"

class BattleEffect;
class EnemyControllerBase;

// What passives are made of, besides PassiveSkillBase.

// --- what works by being worn

// Raises one of the hero's values, which its number tells. In each stage: always; at first; from some time on; more with each second, or less.
// Put on in the middle of a stage, all but the second kind begin there.
NAMED_ENUM(PassiveCourse, Always, First, Later, Rising, Fading)
class PassiveRaise : public PassivePart {
public:
    void OnRefresh(PassiveSkillBase& passive) override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;
    FIELDS(PassivePart, course, valueFrom)

private:
    void BeginStage();
    double Share() const; // of its full value
    void Write(double share);
    void Show(double share);

    PassiveCourse course{};
    int valueFrom = 1; // the first one grows with awakening and by a stele

    double full = 0, speed = 0; // of damage, of the hero's attacks
    double length = 0;          // seconds, or steps of one
    double start = 0;           // steps that it begins with, seconds until it fades
    double time = 0, shown = 0;
    bool isInStage = false; // one that has begun with it
    Ref<BattleEffect> effect;
};

// Takes the edge off each blow against the hero, more with each piece of earth that he wears.
class PassiveGuard : public PassivePart {
public:
    void OnEnabled() override;
    void OnRefresh(PassiveSkillBase& passive) override;
    void OnDisabled() override;
    FIELDS(PassivePart)
};

// Joins the hero's normal attacks, which ask for its chance and its damage; with a time it leaves a burn behind.
class PassiveJoin : public PassivePart {
public:
    void OnRefresh(PassiveSkillBase& passive) override;
    void OnDisabled() override;
    FIELDS(PassivePart, burnFrom, burnTimeFrom)

private:
    void Join(NormalAttackPassive* passive);
    int burnFrom = 0, burnTimeFrom = 0;
};

// --- what answers something

NAMED_ENUM(PassiveMoment, Attack, AfterDash, AnyAttack, Death) // of the hero, the one that follows a dash apart; of an enemy
NAMED_ENUM(PassivePlace, Hero, Target)

class PassiveAnswer : public PassivePart {
public:
    void OnEnabled() override;
    FIELDS(PassivePart, to, chanceFrom, everyFrom, damageFrom, addsAwakening, at, ahead, sound, shake)

protected:
    struct Happening {
        Vec3 place;                            // on the ground
        Vec3 middle;                           // from there up, of whoever stands or fell there
        EnemyControllerBase* target = nullptr; // null when he has died of the attack
        double rate = 1;
        bool isLeft = false; // the hero looks there
    };
    virtual void Act(const Happening& happening) = 0;

private:
    void OnAttack(Vec3 place);
    void OnDeath(EnemyControllerBase& enemy);
    void Answer(Vec3 place, const EnemyControllerBase* whose, EnemyControllerBase* target);

    PassiveMoment to{};
    int chanceFrom = 0, everyFrom = 0; // always without a chance; with the other one at every so manieth
    int damageFrom = 1;
    bool addsAwakening = false; // or it multiplies
    PassivePlace at{};
    float ahead = 0; // units from the hero, where he looks; for a target that has died, too
    int sound = 1;   // of the three in its row
    Vec2 shake;      // of the camera: seconds and strength
    int counted = 0;
};

// Strikes an area at once.
class PassiveBlow : public PassiveAnswer {
public:
    FIELDS(PassiveAnswer, box, middle, radius, effect, hasHitEffect)

private:
    void Act(const Happening& happening) override;
    Vec2 box, middle; // seen from its place when the hero looks to the right
    float radius = 0;
    int effect = 2; // of its row's paths
    bool hasHitEffect = true;
};

// Sends shots: one; to all sides; down around its place; each on another enemy; from the hero at those who are farthest.
NAMED_ENUM(ShotSpread, One, Fan, Ring, Random, Farthest)
class PassiveShots : public PassiveAnswer {
public:
    FIELDS(PassiveAnswer, spread, count, countFrom, step, path, weakensFrom)

private:
    void Act(const Happening& happening) override;
    std::vector<EnemyControllerBase*> FindTargets(Vec2 hero) const;
    ShotSpread spread{};
    int count = 1, countFrom = 0; // the second one takes the place of the first
    float step = 0;               // seconds from one to the next
    int path = 2;
    int weakensFrom = 0; // by how much; the next parameter says how long
};

// Heals the hero with the attack that follows a dash.
class PassiveHeal : public PassivePart {
public:
    void OnEnabled() override;
    FIELDS(PassivePart)

private:
    void Heal(Vec3);
};

// Leaves shots on the hero's way while he dashes.
class PassiveTrail : public PassivePart {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
    FIELDS(PassivePart)

private:
    void Begin(double speed);
    void End() { pace = 0; }
    float pace = 0, wait = 0; // seconds from one to the next; 0: he doesn't dash
};
