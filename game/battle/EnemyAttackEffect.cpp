#include "battle/EnemyAttackEffect.h"
#include "battle/Battlefield.h"
#include "battle/EffectUtils.h"
#include "battle/HitUtils.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "data/ConstantTables.h"
#include "engine/Particles.h"
#include "engine/Task.h"
#include "engine/Trail.h"
#include "player/PlayerUtils.h"

COMPONENT(EnemyAttackEffect)

static const Name normalAttack = "NormalAttack";

void EnemyAttackEffect::OnCreated()
{
    originScale = Object().LocalScale();
    trailRenderers = Object().GetAllInChildren<Trail>(GameObject::Hidden::Include);
    particles = Object().GetAllInChildren<Particles>(GameObject::Hidden::Include);
}

void EnemyAttackEffect::SetInfo(Vec3 firePos, Vec3 destination, double damage, bool isBoss)
{
    atk = damage;
    left = 3;
    const Vec2 way = (destination - firePos).XY();
    direction = way.SqrLength() > 0 ? way.Normalized() : Vec2{ 1, 0 };
    Object().SetPosition(firePos);
    Object().SetLocalRotation({ 0, 0, Battlefield::Angle(direction) });
    Object().SetLocalScale(originScale * (isBoss ? 2.3f : 1));
    for (Trail* trail : trailRenderers)
        trail->Clear();
    for (Particles* system : particles)
        system->Restart();
    HitUtils::EndWithFight(*this);
}

// However far it flies in a frame, it jumps over nobody.
static bool Meets(const Box& body, Vec2 from, Vec2 way, float radius)
{
    const Vec2 to = body.Middle() - from;
    const float length = way.SqrLength(), share = length > 0 ? std::clamp((to.x * way.x + to.y * way.y) / length, 0.0f, 1.0f) : 0;
    return body.Overlaps(from + way * share, radius);
}

void EnemyAttackEffect::OnFrame()
{
    constexpr float radius = 0.2f;
    const float passed = static_cast<float>(GameTime::Delta());
    const Vec3 from = Object().Position();
    const Vec2 way = direction * (moveSpeed * passed);
    Object().SetPosition(from + Vec3(way));
    PlayerController* player = State<PlayerValues>().playerController.Get();
    if (player && player->Object().IsActive() && Meets(player->GetHitBox(), from.XY(), way, radius * std::abs(Object().Scale().x)))
        Hit(*player);
    else if ((left -= passed) <= 0)
        Object().SetActive(false);
}

void EnemyAttackEffect::Hit(PlayerController& player)
{
    const PlayerStats& stats = State<PlayerStats>();
    const double damage =
        atk * (1 - MetaInfoManager::metaGameConstantInfo->rangeAttackDamageReduce) * (1 - static_cast<float>(stats.dmgReduce_byPungsingyeolgye))
        * (1 - static_cast<float>(stats.dmgReduce_byPerkRangeEvasion));
    player.TakeDamage(damage, CriticalType::Normal, AttackMethod::NormalAttack, {}, normalAttack);
    EffectUtils::Show(explosionPrefabPath, player.Object().Position() + player.center, { .isOnTop = true });
    Object().SetActive(false);
}
