#pragma once
#include "battle/Debuffs.h"
#include "battle/skills/CommonSkill.h"

struct PlayerStats;

// What active skills are made of, besides CommonSkill. How some of them move stands in SkillMotions.h.

// Many objects in one cast, each with a place and a moment of its own.
NAMED_ENUM(VolleyPlace, Together, Enemies, Around) // Enemies: each on another one within the row's range, the rest around the hero
class SkillVolley : public SkillPart {
public:
    int CountOf(const MetaSkillInfo& row) const;
    void OnBegin(CommonSkill& skill) override;
    FIELDS(SkillPart, count, countFrom, at, area, least, most, isFirstInTheMiddle, staysInField, delay, delayStep, delayStepFrom)

private:
    int count = 0, countFrom = 0; // both together, and what a stele adds
    VolleyPlace at{};
    Vec2 area;                 // Around: half the size of a box around where the skill stands,
    float least = 0, most = 0; // or the distances of a ring
    bool isFirstInTheMiddle = false, staysInField = true;
    float delay = 0, delayStep = 0; // seconds: of the first, and from one to the next
    int delayStepFrom = 0;
};

// The row's second template: at once, or where the skill stands when its time is up.
class SkillFollowUp : public SkillPart {
public:
    void OnBegin(CommonSkill& skill) override;
    void OnTimeUp(CommonSkill& skill) override;
    FIELDS(SkillPart, isAtEnd)

private:
    void Make(CommonSkill& skill) const;
    bool isAtEnd = false;
};

// Throws whom it hits, as far as the row says.
NAMED_ENUM(ThrowWay, Ahead, Away, Inwards)
class SkillThrow : public SkillPart {
public:
    void AfterHit(CommonSkill& skill, EnemyControllerBase& enemy) override;
    FIELDS(SkillPart, way, isFirstOnly)

private:
    ThrowWay way{};
    bool isFirstOnly = false; // the first blow
};

// Weakens whom it hits.
class SkillDebuff : public SkillPart {
public:
    void BeforeHit(CommonSkill& skill, EnemyControllerBase& enemy) override;
    void AfterHit(CommonSkill& skill, EnemyControllerBase& enemy) override;
    FIELDS(SkillPart, debuff, rateFrom, timeFrom, moreTime, isBefore, isOnce, growsByAwakening)

private:
    void Apply(const CommonSkill& skill, EnemyControllerBase& enemy) const;
    DebuffId debuff{};
    int rateFrom = 0, timeFrom = 0; // parameters; without a time the debuff's own
    float moreTime = 0;
    bool isBefore = false; // this very blow already hits harder
    bool isOnce = false;   // not on one who has it
    bool growsByAwakening = false;
};

// The same by the stele that serves the skill: the wind barrier's, or with the blows that it adds to the quaking palm.
class SkillSteleDebuff : public SkillPart {
public:
    void BeforeHit(CommonSkill& skill, EnemyControllerBase& enemy) override;
    FIELDS(SkillPart, debuff)

private:
    DebuffId debuff{};
};

// Makes the hero stronger for as long as it lasts. Several add up, and each takes back what it has given.
class SkillRaise : public SkillPart {
public:
    void OnBegin(CommonSkill& skill) override;
    void OnDisabled() override;
    FIELDS(SkillPart)

private:
    struct Given {
        double PlayerStats::* stat = nullptr;
        double value = 0;
    } given[2];
};

// Its effect has several versions: play, play_2, play_3.
NAMED_ENUM(VersionOrder, Next, Random) // another one with each blow, or one for its whole life
class SkillVersions : public SkillPart {
public:
    void OnStrike(CommonSkill& skill) override;
    FIELDS(SkillPart, count, order)

private:
    int count = 1;
    VersionOrder order{};
    std::vector<std::vector<Name>> clips; // of each figure
};

// A bolt from the sky to where the blow falls: the row's second picture, which points to the right.
class SkillBolt : public SkillPart {
public:
    void OnStrike(CommonSkill& skill) override;
    FIELDS(SkillPart, height, spread, length)

private:
    float height = 4.15f, spread = 0; // units: where it begins, and how far to either side
    float length = 4.5f;              // of the drawing
};

// The hero's next normal attacks strike twice.
class SkillDoubleStrikes : public SkillPart {
public:
    void OnBegin(CommonSkill& skill) override;
    FIELDS(SkillPart, rateFrom, countFrom)

private:
    int rateFrom = 0, countFrom = 0;
};
