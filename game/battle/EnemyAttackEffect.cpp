#include "battle/EnemyAttackEffect.h"
#include "battle/EffectUtils.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "data/ConstantTables.h"
#include "engine/Collider.h"
#include "engine/Particles.h"
#include "engine/Task.h"
#include "engine/Trail.h"
#include <numbers>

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
    Object().SetLocalRotation({ 0, 0, std::atan2(direction.y, direction.x) * 180 / std::numbers::pi_v<float> });
    Object().SetLocalScale(originScale * (isBoss ? 2.3f : 1));
    for (Trail* trail : trailRenderers)
        trail->Clear();
    for (Particles* system : particles)
        system->Restart();
}

void EnemyAttackEffect::OnFrame()
{
    const float passed = static_cast<float>(GameTime::Delta());
    Object().SetPosition(Object().Position() + Vec3(direction * (moveSpeed * passed)));
    if ((left -= passed) <= 0)
        Object().SetActive(false);
}

void EnemyAttackEffect::OnContact(Collider&, Collider& other)
{
    auto* player = dynamic_cast<PlayerController*>(other.fighter);
    if (!player)
        return;
    const PlayerStats& stats = State<PlayerStats>();
    const double damage = atk * (1 - MetaInfoManager::metaGameConstantInfo->rangeAttackDamageReduce) * (1 - static_cast<float>(stats.dmgReduce_byPungsingyeolgye))
        * (1 - static_cast<float>(stats.dmgReduce_byPerkRangeEvasion));
    player->TakeDamage(damage, CriticalType::Normal, AttackMethod::NormalAttack, {}, normalAttack);
    EffectUtils::Show(explosionPrefabPath, player->Object().Position() + player->center);
    Object().SetActive(false);
}
