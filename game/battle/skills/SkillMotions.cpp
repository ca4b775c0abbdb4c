#include "battle/skills/SkillMotions.h"
#include "battle/Battlefield.h"
#include "battle/CameraUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "engine/AnimationController.h"
#include "engine/Canvas.h"
#include "engine/Figure.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include "framework/BezierCalculator.h"
#include "framework/RandomUtils.h"
#include <algorithm>

COMPONENT(SkillDash)
COMPONENT(SkillFly)
COMPONENT(SkillChase)
COMPONENT(SkillBounce)
COMPONENT(SkillHop)
COMPONENT(SkillSword)
COMPONENT(SkillScreen)
COMPONENT(SkillSign)

static constexpr Vec2 aboveFeet{ 0, 0.9f };

static float Passed() { return static_cast<float>(GameTime::Delta()); }
static Vec2 PlaceOf(const CharacterController& fighter) { return fighter.Object().Position().XY(); }
static Vec2 MiddleOf(const CharacterController& fighter) { return (fighter.Object().Position() + fighter.center).XY(); }
static Vec2 Ahead(const PlayerController& hero) { return { hero.Object().LocalScale().x < 0 ? -1.0f : 1.0f, 0 }; }

// What points to the right is turned, around the middle of a body.
static void PointTo(CommonSkill& skill, Vec2 way)
{
    GameObject& object = skill.Object();
    const Vec3 scale = object.LocalScale();
    object.SetLocalScale({ std::abs(scale.x), scale.y, scale.z });
    object.SetLocalRotation({ 0, 0, Battlefield::Angle(way) });
}

// --- the hero runs ----------------------------------------------------------------------------------------------------

void SkillDash::OnBegin(CommonSkill& begun)
{
    skill = &begun;
    isWaiting = false;
    const PlayerController* hero = begun.Cast().hero.Get();
    if (!hero)
        return;
    const Vec2 from = PlaceOf(*hero);
    const EnemyControllerBase* target = isToNearest ? nullptr : begun.Cast().target.Get();
    if (!target)
        target = HitUtils::FindNearest(from);
    const Vec2 way = target ? (PlaceOf(*target) - from).Normalized() : Ahead(*hero);
    constexpr float distance = 5;
    goal = Battlefield::Inside(from + way * distance);
    Object().SetPosition(from + aboveFeet);
    PointTo(begun, way);
    left = wait;
    isWaiting = true;
    if (left <= 0)
        OnFrame();
}

void SkillDash::OnFrame()
{
    static const Name leftwards = "left"; // for those who would stand on their heads
    const bool isUpsideDown = std::abs(Object().LocalRotation().z) > 90;
    for (Figure* figure : skill ? skill->Figures() : std::vector<Figure*>())
        if (isUpsideDown && figure->IsActive() && figure->HasClip(leftwards) && figure->Playing() != leftwards)
            figure->Play(leftwards);
    if (!isWaiting || (left -= Passed()) > 0)
        return;
    isWaiting = false;
    PlayerController* hero = skill->Cast().hero.Get();
    if (!hero || hero->GetIsDeath())
        return;
    constexpr float longest = 0.5f;
    hero->ForceMove(goal, speed, longest);
    if (hasMotion)
        hero->StartSkillMotion();
    if (runShake.x > 0)
        CameraUtils::StartShake(runShake.x, runShake.y);
}

// --- what flies straight ----------------------------------------------------------------------------------------------

void SkillFly::OnBegin(CommonSkill& begun)
{
    skill = &begun;
    isFlying = false;
    flown = 0;
}

void SkillFly::OnFrame()
{
    const PlayerController* hero = skill ? skill->Cast().hero.Get() : nullptr;
    if (!hero || skill->Elapsed() <= 0 || flown >= distance)
        return;
    if (!isFlying) { // from where he stands by now
        isFlying = true;
        const Vec2 from = PlaceOf(*hero);
        const EnemyControllerBase* target = HitUtils::FindNearest(from);
        way = target ? (PlaceOf(*target) - from).Normalized() : Ahead(*hero);
        Object().SetPosition(from + aboveFeet);
        PointTo(*skill, way);
    }
    const float step = speed * Passed();
    flown += step;
    Object().SetPosition(Battlefield::Inside(Object().Position().XY() + way * step));
}

// --- orbs and whirlwinds ----------------------------------------------------------------------------------------------

void SkillChase::OnBegin(CommonSkill& skill)
{
    rank = skill.Cast().index;
    target = nullptr;
    if (const PlayerController* hero = skill.Cast().hero.Get())
        Object().SetPosition(PlaceOf(*hero) + Ahead(*hero) * 2 + Vec2{ 0, 0.5f });
}

void SkillChase::OnFrame()
{
    if (!target || target->GetIsDeath())
        target = HitUtils::FindNearest(Object().Position().XY(), rank);
    if (target)
        Object().SetPosition(MoveTowards(Object().Position(), MiddleOf(*target), speed * Passed()));
}

void SkillBounce::OnBegin(CommonSkill& begun)
{
    skill = &begun;
    const SkillCast& cast = begun.Cast();
    const float step = Battlefield::fullTurn / static_cast<float>(cast.count);
    way = Battlefield::Direction(step * (static_cast<float>(cast.index) + (cast.count % 2 ? 0 : 0.5f)));
    Object().SetPosition(Object().Position().XY() + Vec2{ 0, 0.5f } + way * 2);
}

void SkillBounce::OnFrame()
{
    if (!skill)
        return;
    constexpr float slowSpeed = 1;
    const Vec2 next = Object().Position().XY() + way * ((skill->IsTouching() ? slowSpeed : speed) * Passed()), inside = Battlefield::Inside(next);
    if (next.x != inside.x)
        way.x = -way.x;
    if (next.y != inside.y)
        way.y = -way.y;
    Object().SetPosition(inside);
}

void SkillHop::OnBegin(CommonSkill& skill)
{
    const EnemyControllerBase* target = HitUtils::FindNearest(Object().Position().XY(), skill.Cast().index, skill.Row().range);
    isMoving = target;
    if (target)
        goal = MiddleOf(*target);
}

// It looks around once a frame, or it would run through a crowd within one.
void SkillHop::OnFrame()
{
    if (!isMoving)
        return;
    if ((goal - Object().Position().XY()).Length() < near) {
        const EnemiesInside all(HitArea::Everywhere());
        isMoving = all.count > 0;
        if (isMoving)
            goal = MiddleOf(*all.enemies[RandomUtils::Index(static_cast<int>(all.count))]);
    }
    Object().SetPosition(MoveTowards(Object().Position(), goal, speed * Passed()));
}

// --- flying swords ----------------------------------------------------------------------------------------------------

void SkillSword::OnBegin(CommonSkill& begun)
{
    constexpr int inRing = 10;
    constexpr float nextRing = 0.8f, untilLaunch = 0.6f, nextSword = 0.05f;
    skill = &begun;
    const SkillCast& cast = begun.Cast();
    const auto wave = static_cast<float>(cast.index / inRing) * nextRing;
    begun.delay = wave + static_cast<float>(cast.index % inRing) * nextSword;
    holdTime = wave + untilLaunch;
    const float share = static_cast<float>(cast.index % inRing) / static_cast<float>(std::min(cast.count, inRing));
    constexpr float firstAngle = 0.15f; // of a turn
    offset = Battlefield::Direction((share + firstAngle) * Battlefield::fullTurn) * 1.5f + Vec2{ 0, 0.5f };
    phase = Phase::Hold;
    time = 0;
    Turn(offset);
}

void SkillSword::Turn(Vec2 way)
{
    if (way.SqrLength() > 0)
        PointTo(*skill, way);
}

void SkillSword::Aim()
{
    const float range = skill->Row().range;
    HitUtils::NearEnemy buffer[30];
    const auto near = HitUtils::FindNear(hero, range, buffer);
    goal = near.empty() ? Battlefield::Inside(hero + Battlefield::Direction(RandomUtils::Range(0, Battlefield::fullTurn)) * RandomUtils::Range(0.01f, range))
                        : MiddleOf(*RandomUtils::PeekRandom(near).enemy);
    start = Object().Position().XY();
    bend = RandomUtils::GetRandomVector2(Battlefield::lowerLeft, Battlefield::upperRight);
    diveTime = (goal - start).Length() * RandomUtils::Range(0.015f, 0.04f);
}

void SkillSword::OnFrame()
{
    if (!skill || phase == Phase::Struck)
        return;
    time += Passed();
    const PlayerController* owner = skill->Cast().hero.Get();
    if (phase == Phase::Hold) {
        if (owner)
            hero = PlaceOf(*owner);
        Object().SetPosition(hero + offset);
        if (time < holdTime)
            return;
        phase = Phase::Launch;
        time = 0;
        start = hero + offset;
        for (Figure* figure : skill->Figures())
            if (auto* animation = figure->Get<AnimationController>())
                animation->SetTrigger("Launch");
        if (skill->Cast().index % 10 == 0)
            CameraUtils::StartShake(0.3f, 5);
    } else if (phase == Phase::Launch) {
        constexpr float launchTime = 0.6f, distance = 20;
        Object().SetPosition(start + offset.Normalized() * (distance * std::min(time / launchTime, 1.0f)));
        if (time < launchTime)
            return;
        phase = Phase::Dive;
        time = 0;
        Aim();
    } else {
        const Vec2 before = Object().Position().XY(), now = BezierCalculator::Bezier2(start, bend, goal, std::min(time / diveTime, 1.0f));
        Object().SetPosition(now);
        Turn(now - before);
        if (time < diveTime)
            return;
        phase = Phase::Struck;
        if (!skill->IsTouching()) // it sticks in the ground
            EffectUtils::Show(skill->Row().hitEffectPath, goal);
        skill->Strike();
        skill->End();
    }
}

// --- on the screen ----------------------------------------------------------------------------------------------------

void SkillScreen::OnLateFrame()
{
    if (!camera)
        camera = State<Scene>().Find<Camera>();
    if (!camera)
        return;
    constexpr float drawnHalfHeight = 9.6f, drawnHalfWidth = 5.4f;
    const Vec2 screen = Screen::Size();
    const float size = camera->halfHeight * std::max(1 / drawnHalfHeight, screen.x / screen.y / drawnHalfWidth);
    Object().SetPosition(camera->Object().Position().XY());
    Object().SetLocalScale({ size, size, 1 });
}

void SkillSign::OnEnabled() { Object().SetLocalScale({ std::copysign(1.0f, Object().Parent()->Scale().x), 1, 1 }); }
