#pragma once
#include "battle/skills/CommonSkill.h"

class Camera;

// How skills move, and how they move the hero. Each stands beside the CommonSkill that it moves.

// The hero runs towards his target, the nearest enemy or straight ahead, and the skill points there.
class SkillDash : public SkillPart {
public:
    void OnBegin(CommonSkill& skill) override;
    void OnFrame() override;
    FIELDS(SkillPart, wait, speed, isToNearest, hasMotion, runShake)

private:
    float wait = 0;           // seconds until he runs
    float speed = 50;         // units a second
    bool isToNearest = false; // not to his target
    bool hasMotion = false;   // he then shows that he uses a skill
    Vec2 runShake;            // of the camera: seconds and strength

    CommonSkill* skill = nullptr;
    Vec2 goal;
    float left = 0;
    bool isWaiting = false;
};

// Flies from the hero to the nearest enemy and on, straight.
class SkillFly : public SkillPart {
public:
    void OnBegin(CommonSkill& skill) override;
    void OnFrame() override;
    FIELDS(SkillPart, speed, distance)

private:
    float speed = 15, distance = 16; // units a second; units
    CommonSkill* skill = nullptr;
    Vec2 way;
    bool isFlying = false;
    float flown = 0;
};

// Hunts enemies: the first one of a cast the nearest, the second one the next.
class SkillChase : public SkillPart {
public:
    void OnBegin(CommonSkill& skill) override;
    void OnFrame() override;
    FIELDS(SkillPart, speed)

private:
    float speed = 5;
    int rank = 0;
    LifeRef<EnemyControllerBase> target;
};

// Goes off in a fan, comes back from the edges of the field, and is slow while it touches somebody.
class SkillBounce : public SkillPart {
public:
    void OnBegin(CommonSkill& skill) override;
    void OnFrame() override;
    FIELDS(SkillPart, speed)

private:
    float speed = 5;
    const CommonSkill* skill = nullptr;
    Vec2 way;
};

// Wanders from one enemy to another.
class SkillHop : public SkillPart {
public:
    void OnBegin(CommonSkill& skill) override;
    void OnFrame() override;
    FIELDS(SkillPart, speed, near)

private:
    float speed = 2, near = 2; // from there on it looks for the next one
    Vec2 goal;
    bool isMoving = false;
};

// Waits in a ring around the hero, shoots straight out of sight, and comes down on a random enemy. Ten make a ring, and the next ten wait a
// little longer.
class SkillSword : public SkillPart {
public:
    void OnBegin(CommonSkill& skill) override;
    void OnFrame() override;
    FIELDS(SkillPart)

private:
    enum class Phase { Hold, Launch, Dive, Struck };
    void Aim();
    void Turn(Vec2 way);

    CommonSkill* skill = nullptr;
    Phase phase{};
    float time = 0, holdTime = 0, diveTime = 0;
    Vec2 offset, hero, start, bend, goal; // the hero where it left him
};

// Covers the screen, wherever the camera looks.
class SkillScreen : public Component {
public:
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override;
    FIELDS(Component)

private:
    Ref<Camera> camera;
};

// Is written: where the skill looks to the left, it stands on that side, but can be read.
class SkillSign : public Component {
public:
    void OnEnabled() override;
    FIELDS(Component)
};
