#include "battle/EnemyControllerBase.h"
#include "battle/CameraUtils.h"
#include "battle/DamageText.h"
#include "battle/DpsUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyAttackEffect.h"
#include "battle/FighterLook.h"
#include "battle/HpBar.h"
#include "battle/PlayerController.h"
#include "battle/StageManager.h"
#include "data/StageTables.h"
#include "engine/AnimationController.h"
#include "engine/Collider.h"
#include "engine/Task.h"
#include "framework/EventUtils.h"
#include "framework/ObjectPoolManager.h"
#include "framework/RandomUtils.h"
#include "framework/SettingUtils.h"
#include "framework/SoundManager.h"
#include "player/PlayerUtils.h"
#include <algorithm>

COMPONENT(EnemyController)

static const Name isMove = "IsMove", isKnockback = "IsKnockback", hitTrigger = "Hit", skillTrigger = "Skill", heavyAttack = "attack_02",
                  normalAttack = "NormalAttack";
static const Name dieEffect = "figures/effects/death", lastBlow = "figures/effects/critical";
static constexpr float maxSpawnTime = 0.5f, mostAttackTime = 1.5f, mostHeavyAttackTime = 2.5f;
static constexpr int blowsToHeavy = 3; // each third one, of those who know it
static constexpr float idleMoveSpeed = 0.7f, knockbackForceReduce = 10, bossSpeed = 2;

static float Step() { return static_cast<float>(GameTime::Delta()); }

void EnemyControllerBase::OnSetUp()
{
    CharacterController::OnSetUp();
    monsterHpBar = Object().GetInChildren<MonsterHpBar>(GameObject::Hidden::Include);
    banners = Object().GetInChildren<BossBanners>(GameObject::Hidden::Include);
}

void EnemyControllerBase::OnCreated()
{
    CharacterController::OnCreated();
    offsets = { damageText, top, center };
    breadth = look->Breadth();
    // It can be hit as wide and deep as its body is, and well above its middle, at which most blows aim.
    const Vec2 usual = hitCollider->size;
    const float height = std::max(usual.y, center.y * 1.5f), depth = 0.15f * (breadth - 1);
    hitCollider->size = { usual.x * breadth, height + depth };
    hitCollider->offset = { 0, (height - depth) / 2 };
    figure->onEvent.Add({ this, &EnemyControllerBase::OnFigureEvent });
    figure->onEnd.Add({ this, &EnemyControllerBase::OnFigureEnd });
}

// --- a new life -------------------------------------------------------------------------------------------------------

void EnemyControllerBase::SetInfo(EnemyRow info, const MetaEnemyThemeInfo* theme, Handler<CharacterController&> death, EnemyRank rank)
{
    const double power = info ? info->atk : 0, life = info ? info->hp : 0;
    SetInfo(std::move(info), theme, power, life, std::move(death), rank);
}

void EnemyControllerBase::SetInfo(
    EnemyRow info, const MetaEnemyThemeInfo* theme, double power, double life, Handler<CharacterController&> death, EnemyRank rank)
{
    ResetMainParameter(std::move(info), theme, power, life, std::move(death), rank);
    ResetParameter();
}

void EnemyControllerBase::ResetMainParameter(
    EnemyRow info, const MetaEnemyThemeInfo* theme, double power, double life, Handler<CharacterController&> death, EnemyRank rank)
{
    metaEnemyInfo = std::move(info);
    metaEnemyThemeInfo = theme;
    onDeath = std::move(death);
    atk = power;
    hp = maxHp = life;
    isStageBoss = rank.isStageBoss;
    isBoss = rank.isBoss;
    isExecuteHit = false;
    customScaleRatio = 1;
    debuffController.Reset();
}

void EnemyControllerBase::ResetParameter()
{
    isInFight = true;
    if (auto& enemies = State<EnemyField>().enemies; std::ranges::find(enemies, this) == enemies.end())
        enemies.push_back(this);

    Face(!isRandomDirection || RandomUtils::Index(2) == 0);
    monsterHpBar->Object().SetActive(!hideHpBar && !isBoss);
    monsterHpBar->SetInfo();
    look->Reset();
    look->isOnTop = isBoss;
    banners->Object().SetActive(isStageBoss);
    animator->Rebind();
    figure->speed = 1;
    hitCollider->SetOn(true);

    const bool isFighting = metaEnemyThemeInfo && metaEnemyThemeInfo->attackRangeType != AttackRangeType::None;
    isAgro = isFighting && isBoss;
    attackRange = atkRangeOrigin + (isBoss ? 0 : RandomUtils::Range(-0.2f, 1)) + (isAgro ? 2.5f : 0);
    remainAttackCoolTime = attackCoolTime;
    canMove = metaEnemyInfo && metaEnemyInfo->moveSpeed > 0;
    isStop = false;
    ResetEnemyStateMachine();
    Animate(AnimKey::Speed, 1);
}

void EnemyControllerBase::ResetEnemyStateMachine()
{
    ChangeState<EnemyBaseSpawn>();
    enemyBaseStateMachine.SetGlobalState(&EnemyBaseGlobal::Instance());
}

void EnemyControllerBase::OnDisabled()
{
    isInFight = false;
    std::erase(State<EnemyField>().enemies, this);
    debuffController.Reset();
}

// --- how it stands ----------------------------------------------------------------------------------------------------

void EnemyControllerBase::Face(bool isLeft)
{
    const float size = (isStageBoss ? StageBossScale : 1) * customScaleRatio;
    const Vec3 scale{ originScale.x * (isLeft ? -size : size), originScale.y * size, 1 };
    if (scale == Object().LocalScale())
        return;
    Object().SetLocalScale(scale);
    top = offsets.top * size;
    center = offsets.center * size;
    damageText = offsets.damageText * size;
    if (isBoss) // he is looked in the face: his numbers lie further back and below
        damageText = center + Vec3{ (isLeft ? 0.3f : -0.3f) * breadth * size, -0.8f };
}

void EnemyControllerBase::SetCustomScaleRatio(float ratio)
{
    customScaleRatio = ratio;
    Face(IsLeft());
}

Vec3 EnemyControllerBase::InBounds(Vec3 place) const
{
    return { std::clamp(place.x, movementBoundMin.x, movementBoundMax.x), std::clamp(place.y, movementBoundMin.y, movementBoundMax.y), place.z };
}

void EnemyControllerBase::Move(Vec3 direction, float speed)
{
    if (GetIsDeath())
        return;
    direction = direction.Normalized();
    Animate(isMove, true);
    Object().SetPosition(InBounds(Object().Position() + direction * (speed * Step())));
    Face(direction.x < 0);
}

PlayerController* EnemyControllerBase::Player() const { return State<PlayerValues>().playerController.Get(); }

bool EnemyControllerBase::IsInAttackRange() const
{
    const PlayerController* player = Player();
    return player && player->GetHitBox().Overlaps((Object().Position() + center * 0.5f).XY(), attackRange);
}

bool EnemyControllerBase::GetIsDeath() const { return !Object().IsActive() || IsIn<EnemyBaseDeath>(); }

// --- each step --------------------------------------------------------------------------------------------------------

void EnemyControllerBase::OnStep()
{
    if (!isInFight)
        return;
    standsAt = Object().Position().XY();
    if (!GetIsDeath())
        debuffController.Tick(*this, Step());
    if (isInFight)
        enemyBaseStateMachine.OnUpdate();
    if (isAgro && canMove && (IsIn<EnemyBaseFollow>() || (IsIn<EnemyBaseIdle>() && !isStop) || IsIn<EnemyBaseAttack>()))
        KeepApart();
}

// Those who press on the hero stand beside him, where he covers nobody, and not in one another.
void EnemyControllerBase::KeepApart()
{
    constexpr Vec2 usual{ 1.7f, 0.9f }; // the field is seen from the side
    constexpr float speed = 3;
    const auto sizeOf = [](const EnemyControllerBase& one) { return std::min(1.5f, one.breadth) * std::abs(one.Object().LocalScale().x / one.originScale.x); };
    const float own = sizeOf(*this);
    Vec2 push;
    for (const EnemyControllerBase* other : State<EnemyField>().enemies) {
        const Vec2 way = standsAt - other->standsAt, room = usual * ((own + sizeOf(*other)) / 2);
        if (std::abs(way.x) >= room.x || std::abs(way.y) >= room.y || other == this)
            continue;
        const Vec2 scaled{ way.x / room.x, way.y / room.y };
        if (const float distance = scaled.Length(); distance < 1)
            push += distance > 0.01f ? scaled * ((1 - distance) / distance) : Vec2{ Age() < other->Age() ? -1.0f : 1.0f, 0 };
    }
    if (const PlayerController* player = Player(); player && !isBoss) {
        constexpr Vec2 covered{ 1.1f, 1.6f };
        const Vec2 way = standsAt - player->Object().Position().XY();
        if (const float share = std::abs(way.x) / covered.x; share < 1 && std::abs(way.y) < covered.y)
            push.x += way.x < 0 ? share - 1 : 1 - share;
    }
    if (push != Vec2{})
        Object().SetPosition(InBounds(Object().Position() + Vec3(push) * (speed * Step())));
    if (constexpr float seen = 0.1f; IsIn<EnemyBaseIdle>()) // it steps aside, and doesn't slide
        Animate(isMove, push.SqrLength() > seen * seen);
}

void EnemyControllerBase::OnGlobalUpdate()
{
    const float pace = debuffController.AttackFactor();
    remainAttackCoolTime -= Step() * pace;
    figure->speed = pace;
}

void EnemyControllerBase::OnSpawnEnter() { remainSpawnTime = maxSpawnTime; }
void EnemyControllerBase::OnSpawnUpdate()
{
    if ((remainSpawnTime -= Step()) <= 0)
        ChangeState<EnemyBaseIdle>();
}

void EnemyControllerBase::OnIdleEnter()
{
    idleMove = false;
    idleMoveRemainTime = enemyBaseStateMachine.PrevState() == &EnemyBaseSpawn::Instance() ? 0 : RandomUtils::Range(0, 4.5f);
    Animate(isMove, false);
}

void EnemyControllerBase::OnIdleUpdate()
{
    const PlayerController* player = Player();
    if (isStop)
        return Animate(isMove, false);
    if (!metaEnemyInfo || !player)
        return;
    if (!isAgro && metaEnemyThemeInfo && metaEnemyThemeInfo->attackRangeType != AttackRangeType::None) {
        const Vec3 way = Object().Position() + center - player->Object().Position() - player->center;
        isAgro = way.XY().SqrLength() <= searchRange * searchRange;
    }
    if (isAgro && IsInAttackRange()) {
        if (const float way = player->Object().Position().x - Object().Position().x; std::abs(way) > 0.3f) // not to and fro below him
            Face(way < 0);
        if (remainAttackCoolTime <= 0)
            ChangeState<EnemyBaseAttack>();
        return;
    }
    if (!canMove)
        return;
    if (isAgro)
        return ChangeState<EnemyBaseFollow>();

    // It strolls about, with rests in between.
    idleMoveRemainTime -= Step();
    if (idleMove) {
        const Vec3 way = idleMoveTargetPos - Object().Position();
        Move(way, idleMoveSpeed * debuffController.MoveFactor());
        if (constexpr float near = 0.05f; idleMoveRemainTime <= 0 || way.SqrLength() < near * near) { // there it would turn to and fro
            idleMove = false;
            idleMoveRemainTime = RandomUtils::Range(3, 4.5f);
        }
        return;
    }
    Animate(isMove, false);
    if (idleMoveRemainTime <= 0) {
        idleMove = true;
        idleMoveTargetPos = RandomUtils::GetRandomVector2(movementBoundMin, movementBoundMax);
        idleMoveRemainTime = RandomUtils::Range(2, std::min((idleMoveTargetPos - Object().Position()).Length() / idleMoveSpeed, 4.0f));
    }
}

void EnemyControllerBase::OnFollowUpdate()
{
    const PlayerController* player = Player();
    if (!player)
        return ChangeState<EnemyBaseIdle>();
    if (IsInAttackRange())
        return ChangeState<EnemyBaseAttack>();
    const float speed = metaEnemyInfo ? static_cast<float>(metaEnemyInfo->moveSpeed) : 0;
    Move(player->Object().Position() - Object().Position(), speed * debuffController.MoveFactor() * (isBoss ? bossSpeed : 1));
}

// --- attacking --------------------------------------------------------------------------------------------------------

void EnemyControllerBase::OnAttackEnter()
{
    atkTime = 0;
    StartAttack();
}

void EnemyControllerBase::StartAttack()
{
    if (GetIsDeath())
        return;
    if (isAttackImmadiate) {
        Attack();
        return OnFinishAttack();
    }
    Animate(isMove, false);
    isHeavyAttack = figure->HasClip(heavyAttack) && ++attackCount % blowsToHeavy == 0;
    Trigger(isHeavyAttack ? skillTrigger : AnimKey::Attack);
    if (const PlayerController* player = Player())
        Face(player->Object().Position().x < Object().Position().x);
}

void EnemyControllerBase::OnAttackUpdate()
{
    if ((atkTime += Step()) > (isHeavyAttack ? mostHeavyAttackTime : mostAttackTime))
        OnFinishAttack();
}

void EnemyControllerBase::Attack()
{
    const MetaEnemyThemeInfo* theme = metaEnemyThemeInfo;
    if (!metaEnemyInfo || GetIsDeath() || !IsIn<EnemyBaseAttack>() || !theme)
        return;
    SoundManager::PlayBattle(theme->atkSound, theme->atkSoundVolume);
    PlayerController* player = Player();
    if (!player)
        return;
    const Vec3 goal = player->Object().Position() + player->center;
    if (theme->attackRangeType == AttackRangeType::Melee) {
        player->TakeDamage(atk, CriticalType::Normal, AttackMethod::NormalAttack, {}, normalAttack);
        EffectUtils::Show(theme->attackEffectPath, goal, { .isOnTop = true });
    } else if (theme->attackEffectPath)
        if (auto* shot = ObjectPoolManager::Instance()->CreateObject<EnemyAttackEffect>(theme->attackEffectPath, theme->attackEffectPath, nullptr))
            shot->SetInfo(Object().Position() + Vec3{ IsLeft() ? -projectilePos.x : projectilePos.x, projectilePos.y }, goal, atk, isBoss);
}

void EnemyControllerBase::OnFinishAttack()
{
    if (GetIsDeath() || !IsIn<EnemyBaseAttack>())
        return;
    remainAttackCoolTime = attackCoolTime;
    ChangeState<EnemyBaseIdle>();
}

void EnemyControllerBase::OnFigureEvent(const Figure::Happening& happening)
{
    static const Name hit = "hit", effect = "effect", shake = "shake";
    if (!isInFight)
        return;
    if (happening.name == hit)
        Attack();
    else if (happening.name == effect)
        EffectUtils::ShowClip(happening.argument, Object().Position(), { .scale = std::abs(Object().LocalScale().x), .isLeft = IsLeft() });
    else if (happening.name == shake && isBoss)
        CameraUtils::StartShake(0.15f, 0.8f);
}

// Also comes when another clip has taken its place; then the state has changed as well.
void EnemyControllerBase::OnFigureEnd(const Figure::Happening& happening)
{
    static const Name attacks[] = { "attack_01", "attack_02" }, hit = "hit_01", death = "death_01";
    if (!isInFight)
        return;
    if (happening.clip == attacks[0] || happening.clip == attacks[1])
        OnFinishAttack();
    else if (happening.clip == hit)
        OnFinishHit();
    else if (happening.clip == death)
        OnFinishDeath();
}

// --- being hit --------------------------------------------------------------------------------------------------------

void EnemyControllerBase::TakeDamage(double damage, CriticalType criticalType, AttackMethod atkMethod, ElementTypes, Name dataId)
{
    const bool isExecution = std::exchange(isExecuteHit, false);
    if (!(damage > 0) || GetIsDeath() || hp <= 0 || StageManager::Instance()->IsOver()) // what was under way changes no result
        return;
    damage *= debuffController.DamageFactor();
    if (metaEnemyInfo && metaEnemyInfo->isArmor)
        damage = 1;
    if (State<SettingUtils>().damageTextOn)
        DamageText::CreateEnemyDamageText(criticalType, damage, Object().Position() + damageText);
    const MetaEnemyThemeInfo* theme = metaEnemyThemeInfo;
    if (theme)
        SoundManager::PlayBattle(theme->damagedSound, theme->damagedSoundVolume);

    const double before = hp, now = before - damage;
    if (!isExecution || now > 0)
        DpsUtils::AddDps(atkMethod, dataId, damage);
    hp = now;
    OnHurt(damage);
    EventUtils::TriggerEventListener(EventName::RefreshEnemyTakeDamage, *this, now, before);
    if (now <= 0)
        Death();
    if (GetIsDeath())
        return;

    if (theme && theme->isHitScaleAnim)
        look->Jolt();
    if (theme && theme->isHitColorAnim)
        TweenTakeDamage();
    monsterHpBar->RefreshHp(static_cast<float>(hp / maxHp));
    if (!theme || theme->attackRangeType != AttackRangeType::None)
        isAgro = true;
    if (isHitStateAble && (IsIn<EnemyBaseIdle>() || IsIn<EnemyBaseAttack>() || IsIn<EnemyBaseFollow>()))
        ChangeState<EnemyBaseHit>();
}

void EnemyControllerBase::TweenTakeDamage() { look->Flash(isBoss ? 0.33f : 0.6f); } // a large body or a whole crowd would light up the screen

void EnemyControllerBase::OnHitEnter() { Trigger(hitTrigger); }
void EnemyControllerBase::OnFinishHit()
{
    if (!GetIsDeath() && IsIn<EnemyBaseHit>())
        ChangeState<EnemyBaseIdle>();
}

void EnemyControllerBase::KnockbackWithAttackPosition(Vec3 attackPosition, float force) { KnockbackWithDirection(Object().Position() - attackPosition, force); }

bool EnemyControllerBase::CanBeMoved() const { return !GetIsDeath() && !isBoss && (!metaEnemyThemeInfo || metaEnemyThemeInfo->isKnockBackable); }

void EnemyControllerBase::PullTowards(Vec3 place, float distance)
{
    if (CanBeMoved())
        Object().SetPosition(InBounds(MoveTowards(Object().Position(), place, distance)));
}

void EnemyControllerBase::KnockbackWithDirection(Vec3 direction, float force)
{
    if (!CanBeMoved())
        return;
    knockbackDirection = direction.Normalized();
    knockbackForce = force;
    Face(knockbackDirection.x > 0); // towards where it came from
    ResetTrigger(AnimKey::Attack);
    Animate(isMove, false);
    Animate(isKnockback, true);
    ChangeState<EnemyBaseKnockback>();
}

void EnemyControllerBase::OnKnockbackUpdate()
{
    Object().SetPosition(InBounds(Object().Position() + knockbackDirection * (knockbackForce * Step())));
    if ((knockbackForce -= knockbackForceReduce * Step()) > 0)
        return;
    Animate(isKnockback, false);
    ChangeState<EnemyBaseIdle>();
}

void EnemyControllerBase::ApplyDebuff(DebuffId id, int count, const DebuffParameters& parameters)
{
    if (!GetIsDeath())
        debuffController.ApplyDebuff(*this, id, count, parameters);
}

// --- death ------------------------------------------------------------------------------------------------------------

void EnemyControllerBase::Death()
{
    if (GetIsDeath())
        return;
    hitCollider->SetOn(false);
    monsterHpBar->Hide();
    if (metaEnemyThemeInfo)
        SoundManager::PlayBattle(metaEnemyThemeInfo->deathSound, metaEnemyThemeInfo->deathSoundVolume);
    hp = 0;
    isAgro = false;
    debuffController.Reset();
    std::erase(State<EnemyField>().enemies, this);
    EffectUtils::Show(dieEffect, Object().Position() + center, { .scale = isBoss ? 2.0f : 1.0f });
    if (isBoss) { // the last blow is seen and felt
        EffectUtils::Show(lastBlow, Object().Position() + center, { .scale = 3.5f, .isOnTop = true });
        CameraUtils::StartShake(0.35f, 2);
    }

    // The reward comes first. It may end the fight and with it this life, or begin the next one.
    const std::uint32_t life = Slot()->life;
    if (const auto reward = std::exchange(onDeath, {}))
        reward(*this);
    if (Slot()->life != life)
        return;
    ChangeState<EnemyBaseDeath>();
    EventUtils::TriggerEventListener(EventName::EnemyDeath, *this);
}

void EnemyControllerBase::OnDeathEnter()
{
    if (isDeathStateAble)
        Trigger(AnimKey::Death);
}

void EnemyControllerBase::OnDeathUpdate()
{
    if (!isDeathStateAble)
        return OnFinishDeath();
    static const Name death = "death_01";
    constexpr float folding = 0.13f; // of the clip
    if (figure->Playing() == death)  // a boss is seen to the end, the others make way for the living
        look->Fold((figure->Share() - (isBoss ? 1 - folding : 0.35f)) / folding);
}

void EnemyControllerBase::OnFinishDeath()
{
    if (!IsIn<EnemyBaseDeath>())
        return;
    Object().SetPosition({ Object().Position().XY() + Vec2{ 0, 99 }, 0 });
    Object().SetActive(false);
}
