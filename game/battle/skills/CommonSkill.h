#pragma once
#include "battle/HitUtils.h"
#include "engine/GameObject.h"
#include <optional>

class CommonSkill;
class Figure;
class PlayerController;

// What all objects of one cast share, and which of them this one is.
struct SkillCast {
    const MetaSkillInfo* row = nullptr;
    LifeRef<PlayerController> hero;
    LifeRef<EnemyControllerBase> target;
    std::optional<Vec3> place; // instead of the one that the template says
    int chance = 0;            // a number drawn for the cast
    int index = 0, count = 1;
};

// Adds something of its own to the skill on the same object: how it moves, what its blows leave behind, how many objects a cast makes.
class SkillPart : public Component {
public:
    virtual void OnBegin(CommonSkill&) {}  // it stands in its place
    virtual void OnStrike(CommonSkill&) {} // before the blow falls
    virtual void BeforeHit(CommonSkill&, EnemyControllerBase&) {}
    virtual void AfterHit(CommonSkill&, EnemyControllerBase&) {}
    virtual void OnTimeUp(CommonSkill&) {} // not when it is cut off
    FIELDS(Component)
};

NAMED_ENUM(SkillPlace, Hero, Target, Field)               // where it begins; Field is the middle of the world
NAMED_ENUM(SkillFollow, Never, AtStrikes, Always, Target) // the hero; or the target, and then it strikes him alone
NAMED_ENUM(SkillSound, None, Cast, Hit, Optional)         // of its row

// An active skill on the field. Its template says where it stands, how its blows follow on each other and what they cover; SkillParts beside
// it add the rest. So a new skill is a row, a template and an effect.
//
// What strikes ahead of the hero (its `middle` lies to the right) looks where he does. All else stands as it was drawn, wherever he turns.
//
// All times are seconds of the game since its beginning, and every blow falls at its own, whatever the frame rate. Numbers of parameters are
// those of the table: lifeFrom="2" takes Param02 and awakeParam02.
class CommonSkill : public Component {
public:
    void Begin(const SkillCast& cast);
    void End(); // its time is up

    const MetaSkillInfo& Row() const { return *cast.row; }
    const SkillCast& Cast() const { return cast; }
    double LevelValue(int parameter) const; // at the hero's level of it
    double AwakeValue(int parameter) const; // 0 where there is none
    double Value(int parameter) const { return LevelValue(parameter) + AwakeValue(parameter); }
    int Count(int parameter) const { return static_cast<int>(LevelValue(parameter)) + static_cast<int>(AwakeValue(parameter)); }

    void Strike();                                                      // a blow, now
    int StrikeCount() const { return struck; }                          // with the present one
    bool IsExtraStrike() const { return isExtra || struck > ordinary; } // that a stele has added
    Vec2 StrikePlace() const { return strikePlace; }
    bool IsTouching() const; // an enemy is inside its area
    void Play(SkillSound sound) const;
    float Elapsed() const { return elapsed; } // since its delay was over
    const std::vector<Figure*>& Figures() const { return figures; }

    float delay = 0; // until it shows itself

    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;
    FIELDS(Component, on, follows, life, lifeFrom, first, cycle, cycleFrom, strikes, strikesFrom, isFull, extraWait, extraCycle, isExtra, box, middle, radius,
        stays, aims, damageFrom, laterDamageFrom, bossDamageFrom, growsFrom, marks, hasHitEffect, strikeClip, shake, strikeShake, castSound, strikeSound,
        isHeardOnHits)

private:
    float TimeOf(int strike) const;
    bool IsResting() const; // nothing turns around a fallen hero, or strikes from there
    void StandAt(Vec3 place);
    void ShowFigures(bool isShown);
    void ShowBlow();
    bool IsLater() const { return laterDamageFrom && struck > 1 && !IsExtraStrike(); }
    void TakeBack();
    double DamageRate() const;
    BlowShape Shape() const { return { box, middle, radius }; }
    void Follow();
    void HitInside(double rate);
    void Hit(EnemyControllerBase& enemy, double rate);

    // Of its template.
    SkillPlace on{};
    SkillFollow follows{};
    float life = 1; // what it shows has then ended; with strikesFrom from the last blow on
    int lifeFrom = 0;
    float first = 0;     // the first blow
    float cycle = 0.21f; // from one to the next
    int cycleFrom = 0;
    int strikes = 1;
    int strikesFrom = 0;
    bool isFull = false;                 // as many blows as its life holds
    float extraWait = 0, extraCycle = 0; // those that a stele adds: after the last ordinary one, and from one to the next; 0: it adds none
    bool isExtra = false;                // all of it was added by a stele
    Vec2 box, middle;                    // what a blow covers: a box around that point, seen from its place when it looks to the right,
    float radius = 0;                    // or a circle; without either the whole field
    bool stays = false;                  // whoever walks in before the next blow, or the end, is hit as well
    float aims = 0;                      // each blow falls on somebody within so many units
    int damageFrom = 1;
    int laterDamageFrom = 0; // after the first blow; those neither shake nor sound
    int bossDamageFrom = 0;  // on top for bosses
    int growsFrom = 0;       // awakening makes it larger
    bool marks = false;      // a blow doesn't hurt but leaves the row's hit effect on each enemy, which is a skill of its own
    bool hasHitEffect = true;
    Name strikeClip;         // that its figures play when a blow falls
    Vec2 shake, strikeShake; // of the camera: seconds and strength; at its beginning and with each blow
    SkillSound castSound = SkillSound::Cast, strikeSound = SkillSound::Hit;
    bool isHeardOnHits = false; // a blow that meets nobody is silent

    std::vector<SkillPart*> parts;
    std::vector<Figure*> figures;
    Vec3 ownScale;
    SkillCast cast;
    bool isRunning = false, isShown = false, isMyth = false, staysLong = false;
    float elapsed = 0, lasts = 0, pace = 0, shownAt = 0;
    int ordinary = 0, planned = 0, struck = 0; // blows
    Vec2 strikePlace;
    std::vector<LifeRef<EnemyControllerBase>> met; // by a blow that stays
};
