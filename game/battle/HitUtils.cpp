#include "battle/HitUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerStatUtils.h"
#include "data/GuardianTables.h"
#include "engine/Collider.h"
#include "engine/DeveloperCommand.h"
#include "engine/Image.h"
#include "framework/EventUtils.h"
#include <algorithm>
#include <cmath>

static const Name enemyLayer = "Enemy";
static constexpr std::size_t mostHit = 30; // in a circle or a box

Blow::Blow(const MetaGuardianInfo& row, double rate) : Blow(AttackMethod::GuardianSkill, row.elementTypes, row.dataId, rate) {}

// For those who balance skills: what is covered flashes up.
static bool areAreasShown = false;
static const DeveloperCommand areas{ "areas", "on|off: shows what each blow of the hero's side covers",
    [](const Arguments& arguments) { areAreasShown = arguments.Text(0) == "on"; } };

static void ShowArea(Vec2 middle, Vec2 size, bool isCircle)
{
    static const Name round = "templates/effects/HitCircle", square = "templates/effects/HitBox";
    const BattleEffect* shown = EffectUtils::Show(isCircle ? round : square, middle);
    const SpriteRenderer* drawn = shown ? shown->Object().GetInChildren<SpriteRenderer>() : nullptr;
    if (!drawn)
        return;
    const Vec2 own = drawn->picture->Size() / 100;
    shown->Object().SetLocalScale({ size.x / own.x, size.y / own.y, 1 });
}

EnemiesInside::EnemiesInside(const HitArea& area)
{
    if (areAreasShown && area.shape != HitArea::Shape::Everywhere)
        ShowArea(area.middle, area.shape == HitArea::Shape::Circle ? area.size * 2 : area.size, area.shape == HitArea::Shape::Circle);
    const auto add = [this](EnemyControllerBase* enemy) {
        if (enemy && !enemy->GetIsDeath() && count < std::size(enemies))
            enemies[count++] = enemy;
    };
    if (area.shape == HitArea::Shape::Everywhere) {
        std::ranges::for_each(State<EnemyField>().enemies, add);
        return;
    }
    Collider* buffer[mostHit];
    const auto found =
        area.shape == HitArea::Shape::Circle
            ? Overlap::Circle(area.middle, area.size.x, enemyLayer, buffer)
            : Overlap::Box(area.middle, area.size, enemyLayer, buffer);
    for (const Collider* body : found)
        add(static_cast<EnemyControllerBase*>(body->fighter));
}

HitArea BlowShape::Area(const GameObject& object, Vec2 place) const
{
    const float size = std::abs(object.Scale().x);
    if (radius > 0)
        return HitArea(place, radius * size);
    if (box.x <= 0)
        return HitArea::Everywhere();
    if (object.LocalRotation().z != 0)
        return HitArea(place, box.Length() / 2 * size);
    return HitArea(Box::Around(place, box * size));
}

bool BlowShape::Covers(const GameObject& object, const EnemyControllerBase& enemy) const
{
    if (radius > 0 || box.x <= 0 || object.LocalRotation().z == 0)
        return true;
    const Box body = enemy.GetHitBox();
    const Vec2 at = object.ToLocal(body.Middle()) - middle, reach = (box + body.Size() / object.Scale().y) / 2;
    return std::abs(at.x) <= reach.x && std::abs(at.y) <= reach.y;
}

CriticalType HitUtils::Strike(EnemyControllerBase& enemy, const Blow& blow)
{
    const AttackResult hit = PlayerStatUtils::ComputeDamage(&enemy, blow.method, blow.elementTypes);
    enemy.TakeDamage(hit.damage * blow.rate, hit.criticalType, blow.method, hit.elementTypes, blow.dataId);
    return hit.criticalType;
}

void HitUtils::EndWithFight(Component& sent)
{
    EventUtils::Listen(sent.Shown(), EventName::StageTransition, Handler<>([&object = sent.Object()] { object.SetActive(false); }));
}

std::span<HitUtils::NearEnemy> HitUtils::FindNear(Vec2 from, float range, std::span<NearEnemy> buffer)
{
    std::size_t count = 0;
    for (EnemyControllerBase* enemy : State<EnemyField>().enemies) {
        const float sqrDistance = (enemy->Object().Position().XY() - from).SqrLength();
        if (enemy->GetIsDeath() || sqrDistance > range * range)
            continue;
        const auto place = std::ranges::upper_bound(buffer.first(count), sqrDistance, {}, &NearEnemy::sqrDistance);
        if (place == buffer.end())
            continue;
        count = std::min(count + 1, buffer.size());
        std::move_backward(place, buffer.begin() + static_cast<std::ptrdiff_t>(count) - 1, buffer.begin() + static_cast<std::ptrdiff_t>(count));
        *place = { sqrDistance, enemy };
    }
    return buffer.first(count);
}

EnemyControllerBase* HitUtils::FindNearest(Vec2 from, int rank, float range)
{
    NearEnemy buffer[16];
    const auto found = FindNear(from, range, std::span(buffer).first(std::min<std::size_t>(static_cast<std::size_t>(rank) + 1, std::size(buffer))));
    return found.empty() ? nullptr : found[static_cast<std::size_t>(rank) < found.size() ? static_cast<std::size_t>(rank) : 0].enemy;
}
