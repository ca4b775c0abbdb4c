#include "companions/CompanionShot.h"
#include "battle/Battlefield.h"
#include "battle/CameraUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "engine/Figure.h"
#include "engine/Log.h"
#include "engine/Task.h"
#include "framework/ObjectPoolManager.h"
#include "framework/SettingUtils.h"
#include "framework/SoundManager.h"
#include <algorithm>

COMPONENT(CompanionShot)

static Vec2 MiddleOf(const EnemyControllerBase& enemy) { return (enemy.Object().Position() + enemy.center).XY(); }
static bool IsAlive(const LifeRef<EnemyControllerBase>& enemy) { return enemy && !enemy->GetIsDeath(); }

void CompanionShot::Send(Name path, Vec3 place, const ShotOrder& order)
{
    if (path.IsEmpty())
        return Log::ErrorOnce("[CompanionShot] " + order.blow.dataId.Text() + " has nothing to send: its row names no shot");
    if (auto* shot = ObjectPoolManager::Instance()->CreateObject<CompanionShot>(path, path, nullptr)) {
        shot->Object().SetPosition(place);
        shot->Begin(order);
    }
}

void CompanionShot::OnCreated()
{
    figures = Object().GetAllInChildren<Figure>(GameObject::Hidden::Include);
    ownScale = Object().LocalScale();
}

void CompanionShot::Begin(const ShotOrder& next)
{
    HitUtils::EndWithFight(*this);
    order = next;
    elapsed = -next.delay;
    flown = 0;
    struck = leapt = 0;
    met.clear();
    lasts = next.life > 0 ? next.life : life;
    pace = next.life > 0 ? next.cycle : cycle;
    opening = next.life > 0 ? next.cycle : first;
    Object().SetLocalScale({ next.isLeft ? -ownScale.x : ownScale.x, ownScale.y, 1 });
    Object().SetLocalRotation({ 0, 0, way == ShotWay::Stays ? 0 : next.angle });
    goal = next.goal.value_or(Object().Position().XY());
    if (way == ShotWay::Stays && next.goal)
        Object().SetPosition(goal);
    isShown = false;
    ShowFigures(false);
}

void CompanionShot::ShowFigures(bool isVisible)
{
    for (const Figure* figure : figures)
        figure->Object().SetActive(isVisible); // each showing begins anew
}

void CompanionShot::OnFrame()
{
    const auto passed = static_cast<float>(GameTime::Delta());
    if (!order || (elapsed += passed) < 0)
        return;
    if (!std::exchange(isShown, true)) {
        if (way == ShotWay::Stays && IsAlive(order->target))
            Object().SetPosition(isOnGround ? order->target->Object().Position().XY() : MiddleOf(*order->target));
        ShowFigures(!State<SettingUtils>().simpleEffectOn);
    }
    Move(passed);
    if (order && hits != ShotHits::InTime)
        Touch();
    else if (way != ShotWay::Hunts)
        while (order && struck < strikes && pace > 0 && elapsed >= opening + static_cast<float>(struck) * pace)
            Strike();
    if (order && pull > 0)
        for (EnemyControllerBase* enemy : EnemiesInside(Shape().Area(Object(), Object().ToWorld(middle))))
            enemy->PullTowards(Object().Position(), pull * passed);
    if (order && elapsed >= lasts)
        End();
}

// --- its way ----------------------------------------------------------------------------------------------------------

void CompanionShot::PointToGoal()
{
    const Vec2 way = goal - Object().Position().XY();
    constexpr float tooNear = 0.0001f;
    if (way.SqrLength() > tooNear)
        Object().SetLocalRotation({ 0, 0, Battlefield::Angle(way) });
}

void CompanionShot::Move(float passed)
{
    if (way == ShotWay::Stays)
        return;
    if (IsAlive(order->target))
        goal = MiddleOf(*order->target);
    const Vec3 place = Object().Position();
    const float step = speed * passed;
    if (way == ShotWay::Hunts) {
        PointToGoal();
        Object().SetPosition(MoveTowards(place, goal, step));
        constexpr float near = 0.05f;
        if ((Object().Position().XY() - goal).Length() <= near)
            Arrive();
        return;
    }
    if (isTurning && IsAlive(order->target))
        PointToGoal();
    constexpr float half = 180;
    const float angle = (Object().LocalRotation().z + (order->isLeft ? half : 0)) / (2 * half) * Battlefield::fullTurn;
    Object().SetPosition(place + Vec3(Battlefield::Direction(angle) * step));
    if (distance <= 0)
        return;
    flown += step;
    for (Figure* figure : figures) // what has met nobody so far is of no account
        figure->SetAlpha(1 - flown / distance);
    if (flown >= distance)
        End();
}

void CompanionShot::Arrive()
{
    const bool isBurst = box.x > 0 || radius > 0, isAlive = IsAlive(order->target);
    if (hasHitEffect && (isBurst || !isAlive))
        EffectUtils::Show(order->hitEffect, goal);
    if (isBurst)
        Strike();
    else if (isAlive)
        Hit(*order->target);
    if (!order)
        return;
    if (leapt++ < leaps)
        Leap();
    else
        End();
}

void CompanionShot::Leap()
{
    if (const EnemyControllerBase* last = order->target.Get())
        met.push_back(last);
    constexpr float range = 3;
    HitUtils::NearEnemy buffer[30];
    for (const auto& [sqrDistance, enemy] : HitUtils::FindNear(Object().Position().XY(), range, buffer))
        if (std::ranges::find(met, enemy) == met.end()) {
            order->target = enemy;
            return;
        }
    End();
}

// --- whom it hits -----------------------------------------------------------------------------------------------------

void CompanionShot::Strike()
{
    struck++;
    if (shake.x > 0)
        CameraUtils::StartShake(shake.x, shake.y);
    const BlowShape shape = Shape();
    for (EnemyControllerBase* enemy : EnemiesInside(shape.Area(Object(), Object().ToWorld(middle))))
        if (order && !enemy->GetIsDeath() && shape.Covers(Object(), *enemy))
            Hit(*enemy);
}

void CompanionShot::Touch()
{
    const BlowShape shape = Shape();
    const EnemiesInside inside(shape.Area(Object(), Object().ToWorld(middle)));
    const EnemyControllerBase* only = isTurning && IsAlive(order->target) ? order->target.Get() : nullptr;
    const EnemyControllerBase* passed = order->passes.Get();
    for (EnemyControllerBase* enemy : inside) {
        if (!order || enemy->GetIsDeath() || enemy == passed || (only && enemy != only))
            continue;
        if (std::ranges::find(met, enemy) != met.end() || !shape.Covers(Object(), *enemy))
            continue;
        Hit(*enemy);
        if (order && hits == ShotHits::First)
            return End();
    }
    met.assign(inside.begin(), inside.end());
}

void CompanionShot::Hit(EnemyControllerBase& enemy)
{
    if (order->weakens.duration > 0)
        enemy.ApplyDebuff(debuff, 1, order->weakens);
    const ShotOrder& given = *order;
    SoundManager::PlayBattle(given.hitSound, given.hitVolume);
    if (hasHitEffect)
        EffectUtils::ShowHit(given.hitEffect, enemy);
    HitUtils::Strike(enemy, Blow(given.blow)); // which may end the fight, and the shot with it
}
