#pragma once
#include "battle/Debuffs.h"
#include "battle/HitUtils.h"
#include "companions/GuardianUtils.h"
#include "framework/SingletonBehaviour.h"

class Figure;

// A guardian who has come to the hero's side for one of his skills. His template says how he strikes, with a GuardianBlows for each row of
// blows. Numbers of parameters are those of the table.
class GuardianSkillBase : public Component {
public:
    void SetInfo(const MetaGuardianInfo& row);
    const MetaGuardianInfo& Row() const { return *metaGuardianInfo; }
    double Param(int parameter) const { return GuardianUtils::GetParam(Row(), parameter); }
    float Elapsed() const { return elapsed; }

    void OnFrame() override;
    FIELDS(Component, lifeTime, ground, over)

private:
    float lifeTime = 2.5f;
    Needed<GameObject> ground, over; // what his skill shows; he himself always comes
    const MetaGuardianInfo* metaGuardianInfo = nullptr;
    float elapsed = 0;
};

// Blows that follow one another, on all enemies or within a circle.
class GuardianBlows : public Component {
public:
    void OnEnabled() override { struck = 0; }
    void OnFrame() override;
    FIELDS(Component, first, cycle, strikes, radius, damageFrom, shake, debuff, timeFrom, hurtsFrom, slowsFrom, calmsFrom, fewFrom, moreFrom, throwFrom)

private:
    void Strike(const GuardianSkillBase& skill);
    void Weaken(const GuardianSkillBase& skill) const;

    float first = 0, cycle = 0.1f; // seconds
    int strikes = 1;
    float radius = 0;                                              // 0: all enemies
    int damageFrom = 1;                                            // 0: they only shake the camera
    Vec2 shake;                                                    // with the first of them: seconds and strength
    DebuffId debuff{};                                             // after the first of them; only with a time
    int timeFrom = 0, hurtsFrom = 0, slowsFrom = 0, calmsFrom = 0; // how long; more damage, less speed, fewer attacks
    int fewFrom = 0, moreFrom = 0;                                 // against so many enemies or fewer there is more damage
    int throwFrom = 0;                                             // how far they are thrown who stand beside him
    int struck = 0;
};

// Draws all enemies towards himself for a while.
class GuardianPull : public Component {
public:
    void OnFrame() override;
    FIELDS(Component, seconds, distanceFrom)

private:
    float seconds = 1.2f;
    int distanceFrom = 3;
};

// Sends the guardian of the preset in force, again and again.
class GuardianSkillManager : public SingletonBehaviour<GuardianSkillManager> {
public:
    static constexpr float stageStartSkillCoolTime = 3; // seconds into each stage

    const MetaGuardianInfo* CurMetaGuardianInfo() const { return curMetaGuardianInfo; }
    float GetRemainCoolTime() const { return skillCoolTime; }
    float GetCoolTime() const; // from one time to the next
    void BeginFight();
    void GeneratorSkill(const MetaGuardianInfo& row) const;
    void OnFrame() override;

private:
    const MetaGuardianInfo* curMetaGuardianInfo = nullptr;
    float skillCoolTime = 0;
};
