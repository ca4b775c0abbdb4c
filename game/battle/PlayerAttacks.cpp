#include "battle/CameraUtils.h"
#include "battle/DpsUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/HitUtils.h"
#include "battle/NormalAttackPassive.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "battle/skills/ActiveSkillManager.h"
#include "data/SkillTables.h"
#include "engine/Collider.h"
#include "engine/DeveloperCommand.h"
#include "engine/Task.h"
#include "framework/EventUtils.h"
#include "framework/RandomUtils.h"
#include "framework/SoundManager.h"
#include "framework/ToastPopup.h"
#include "tactics/SkillUtils.h"
#include "tactics/SteleUtils.h"
#include <algorithm>
#include <optional>

static const Name normalAttack = "NormalAttack";
static const Name attackSpeed = "AttackSpeed", useSkill = "UseSkill";
static const Name lightningDash = "activeSkill_19", doubleStrike = "activeSkill_105";
static const Blow plainBlow{ AttackMethod::NormalAttack, {}, normalAttack };

// Where the blow meets the body: a boss is looked in the face.
static void ShowSpark(const EnemyControllerBase& enemy, Vec2 blade, CriticalType criticalType)
{
    static const Name common = "figures/effects/hit", critical = "figures/effects/critical";
    const Box body = enemy.GetHitBox();
    const Vec2 place{ std::clamp(blade.x, body.Min().x, body.Max().x), std::clamp(blade.y, body.Min().y, body.Max().y) };
    const Name spark = criticalType == CriticalType::Normal ? common : critical;
    EffectUtils::Show(spark, place + RandomUtils::GetRandomVector2({ 0.5f, 0.5f }), { .scale = enemy.isBoss ? 1 : 0.7f, .isOnTop = true });
}

// --- normal attacks ---------------------------------------------------------------------------------------------------

void PlayerController::OnAttackEnter()
{
    if (IsInAttackRange(atkTarget.Get()))
        StartAttack();
    else
        ChangeState<PlayerIdle>();
}

void PlayerController::StartAttack()
{
    const PlayerStats& stats = State<PlayerStats>();
    const float usual = static_cast<float>(PlayerStatUtils::AtkSpeed.ComputeValue());
    atkSpeed = std::min(usual + stats.atkSpeedRate_bySeonpungbu + stats.atkSpeedRate_byPerkBuffAttackSpd, mostAtkSpeed);
    SetAnimationSpeed(atkSpeed);
    Trigger(AnimKey::Attack);
    Animate(AnimKey::AttackIndex, static_cast<float>(attackIndex));
    Animate(attackSpeed, atkSpeed);
    if (!IsInAttackRange(atkTarget.Get()))
        return ChangeState<PlayerIdle>();
    FacePoint(atkTarget->Object().Position());
    elapsedAtkTime = 0;
    isAttack = false;
}

void PlayerController::OnAttackUpdate()
{
    elapsedAtkTime += static_cast<float>(GameTime::Delta()) * atkSpeed;
    if (!isAttack && elapsedAtkTime >= animTime_Atk) {
        Attack();
        isAttack = true;
    }
    if (elapsedAtkTime >= animTime_AtkEnd)
        OnFinishAttack();
}

void PlayerController::OnFinishAttack()
{
    SetAnimationSpeed(1);
    if (IsIn<PlayerAttack>())
        ChangeState<PlayerIdle>();
}

// The passives that join this attack.
struct PlayerController::Procs {
    NormalAttackPassive* passives[4];
    int count = 0;
};

void PlayerController::Attack()
{
    ResetTrigger(AnimKey::Attack);
    if (IsIn<PlayerDeath>())
        return;
    attackIndex = 1 - attackIndex;

    Procs procs;
    if (!isAttackAfterDash)
        for (const auto& passive : { AppliedPassiveSkillPokryeolbu, AppliedPassiveSkillSupokbu, AppliedPassiveSkillByeorakbu, AppliedPassiveSkillNakseokbu })
            if (passive && RandomUtils::IsRandomCorrect(passive->Chance, true)) {
                passive->RollSteleDmgMultiplier();
                DpsUtils::AddCount(AttackMethod::PassiveSkill, passive->MetaInfo->dataId, 1);
                SoundManager::PlayBattle(passive->MetaInfo->soundPath_3, passive->MetaInfo->soundVolume_3);
                procs.passives[procs.count++] = passive.Get();
            }
    static const Name sounds[] = { "Sfx_Player_Atk_1", "Sfx_Player_Atk_2" };
    SoundManager::PlayBattle(sounds[attackIndex]);

    const Vec3 eventPosition = atkTarget ? atkTarget->Object().Position() : Object().Position();
    StrikeAround(GetAtkBox(), procs);

    if (++normalAtkCountForHeal >= PlayerStatUtils::GetAttacksPerHeal()) {
        HealOnHit();
        normalAtkCountForHeal = 0;
    }
    DpsUtils::AddCount(AttackMethod::NormalAttack, normalAttack, 1);
    const EventName event = isAttackAfterDash ? EventName::PlayerNormalDashAttack : EventName::PlayerNormalAttack;
    EventUtils::TriggerEventListener(event, eventPosition);
    if (atkTarget)
        EventUtils::TriggerEventListener(event, *atkTarget);
    if (std::exchange(isAttackAfterDash, false))
        CameraUtils::StartShake(0.1f, 0.8f);
}

void PlayerController::StrikeAround(Box area, const Procs& procs)
{
    const EnemiesInside struck(area);
    const Vec2 blade = area.Middle() + Vec2{ IsLeft() ? -1.5f : 1.5f, 0 };
    const LifeRef<EnemyControllerBase> target = atkTarget;
    bool isTargetHit = false;
    for (EnemyControllerBase* enemy : struck) {
        isTargetHit |= enemy == target.Get();
        for (int i = 0; i < procs.count; i++) {
            const NormalAttackPassive& passive = *procs.passives[i];
            const MetaPassiveSkillInfo& row = *passive.MetaInfo;
            HitUtils::Strike(*enemy, { row, passive.SteleDmgMultiplier * (passive.DmgRate_NorAtt + 1) });
            EffectUtils::ShowHit(row.prefabPath3, *enemy);
            if (passive.NorAttDotDuration > 0)
                enemy->ApplyDebuff(DebuffId::burn, 1,
                    { .duration = passive.NorAttDotDuration,
                        .dmgRate = (passive.NorAttDotDmgRate + 1) * passive.SteleDmgMultiplier - 1,
                        .attackMethod = AttackMethod::PassiveSkill,
                        .skillDataId = row.dataId });
        }
        ShowSpark(*enemy, blade, HitUtils::Strike(*enemy, plainBlow));
    }

    if (taepungjingyeolAtkRemainCount > 0) {
        if (const MetaSkillInfo* skill = SkillUtils.FindMetaInfo(doubleStrike); skill && struck.count) {
            for (EnemyControllerBase* enemy : struck)
                HitUtils::Strike(*enemy, { *skill, taepungjingyeolDmgRate });
            static const Name gust = "templates/skills/EyeOfTheStormGust";
            EffectUtils::Show(gust, Object().Position() + Vec3(RandomUtils::GetRandomVector2({ 0.5f, 0.5f })) + center, { .isLeft = IsLeft() });
        }
        taepungjingyeolAtkRemainCount--;
    }
    // Whom he has chosen he never misses.
    if (!isTargetHit && target)
        HitUtils::Strike(*target, plainBlow);
}

// --- skills -----------------------------------------------------------------------------------------------------------

void PlayerController::OnSkillEnter()
{
    const MetaSkillInfo* skill = std::exchange(useMetaSkillInfo, nullptr);
    if (!skill)
        return ChangeState<PlayerIdle>();
    if (!atkTarget)
        atkTarget = FindAtkTarget();
    if (!atkTarget) {
        ToastPopup::CreatePopup("skillTargetNull").Forget();
        return ChangeState<PlayerIdle>();
    }
    if (skill->dataId == lightningDash)
        return StartJeonroegyeokjeon();
    FacePoint(atkTarget->Object().Position());
    ActiveSkillManager::Instance()->CreateSkill(skill->dataId, *this, *atkTarget);
    if (!skill->isPlaySkillAnim)
        return ChangeState<PlayerIdle>();
    ChangeState<PlayerSkillMotion>();
    Trigger(useSkill);
}

void PlayerController::StartSkillMotion()
{
    isShowSkillMotion = true;
    ResetTrigger("CancelSkill");
}

void PlayerController::OnSkillMotionUpdate()
{
    if ((elapsedSkillMotionTime += static_cast<float>(GameTime::Delta())) >= animTime_SkillEnd)
        ChangeState<PlayerIdle>();
}

// --- the lightning dash: from one enemy to the next, a blow each, now from the right and now from the left ---------------

static constexpr float lightningDashPace = 1.5f;

void PlayerController::StartJeonroegyeokjeon()
{
    const MetaSkillInfo* skill = SkillUtils.FindMetaInfo(lightningDash);
    if (!skill || !ActiveSkillManager::Instance()->IsExpirationSkillCoolTime(lightningDash))
        return ChangeState<PlayerIdle>();
    atkTarget = nullptr;
    jeonroegyeokjeonAtkRemainCount = static_cast<int>(SkillUtils.GetLevelParam(*skill, 1)) + static_cast<int>(SkillUtils.GetAwakeParam(*skill, 1));
    jeonroegyeokjeonAtkTarget = nullptr;
    jeonroegyeokjeonDirectionType = Side::None;
    jeonroegyeokjeonSteleLightningRemain = SteleUtils.GetSkillExtraCount(lightningDash);
    ChangeState<PlayerJeonroegyeokjeon>();
    ActiveSkillManager::Instance()->AddSkillCoolTime(lightningDash, SkillUtils.GetFinalCoolTime(skill));
    DpsUtils::AddCount(AttackMethod::ActiveSkill, lightningDash, 1);
    StartJeonroegyeokjeonAtk();
}

void PlayerController::StartJeonroegyeokjeonAtk()
{
    HitUtils::NearEnemy buffer[2];
    const auto near = HitUtils::FindNear(Object().Position().XY(), everywhere, buffer);
    const bool isAgain = !near.empty() && near.front().enemy == jeonroegyeokjeonAtkTarget.Get(); // a lone one is struck again
    EnemyControllerBase* next = near.empty() ? nullptr : near[isAgain && near.size() > 1 ? 1 : 0].enemy;
    jeonroegyeokjeonAtkTarget = next;
    if (!next) {
        SetAnimationSpeed(1);
        return ChangeState<PlayerIdle>();
    }

    const Vec3 enemy = next->Object().Position(), own = Object().Position();
    const bool comesFromRight = jeonroegyeokjeonDirectionType == Side::None ? own.x < enemy.x : jeonroegyeokjeonDirectionType == Side::Left;
    jeonroegyeokjeonDirectionType = comesFromRight ? Side::Right : Side::Left;
    constexpr float distance = 2.2f;
    Object().SetPosition(
        { comesFromRight ? std::min(enemy.x + distance, movementBoundMax.x) : std::max(enemy.x - distance, movementBoundMin.x), enemy.y, own.z });
    Object().SetLocalScale({ comesFromRight ? -1.0f : 1.0f, 1, 1 });

    const int variant = RandomUtils::Index(3);
    SetAnimationSpeed(lightningDashPace);
    Trigger(AnimKey::Attack);
    Animate(AnimKey::AttackIndex, variant == 2);
    Animate(attackSpeed, 1);
    static const Name dash = "templates/effects/SkillJeonroegyeokjeonDash";
    static const Name hits[] = { "templates/effects/SkillJeonroegyeokjeonHit_1", "templates/effects/SkillJeonroegyeokjeonHit_2",
        "templates/effects/SkillJeonroegyeokjeonHit_3" };
    for (const Name effect : { dash, hits[variant] })
        EffectUtils::Show(effect, Object().Position(), { .isLeft = comesFromRight });
    jeonroegyeokjeonAtkRemainCount--;
    elapsedJeonroegyeokjeonTime = 0;
    isJeonroegyeokjeonAttack = false;
    if (const MetaSkillInfo* skill = SkillUtils.FindMetaInfo(lightningDash))
        SoundManager::PlayBattle(skill->hitSoundPath, skill->hitSoundVolume);
}

void PlayerController::OnJeonroegyeokjeonUpdate()
{
    elapsedJeonroegyeokjeonTime += static_cast<float>(GameTime::Delta()) * lightningDashPace;
    if (!isJeonroegyeokjeonAttack && elapsedJeonroegyeokjeonTime >= animTime_Atk) {
        OnHitJeonroegyeokjeonAtk();
        isJeonroegyeokjeonAttack = true;
    }
    if (elapsedJeonroegyeokjeonTime >= animTime_AtkEnd)
        OnFinishJeonroegyeokjeonAtk();
}

void PlayerController::OnHitJeonroegyeokjeonAtk()
{
    const MetaSkillInfo* skill = SkillUtils.FindMetaInfo(lightningDash);
    if (IsIn<PlayerDeath>() || !skill)
        return;
    const double rate = SkillUtils.GetLevelParam(*skill, 0) * SkillUtils.GetAwakeParam(*skill, 0) * (1 + SteleUtils.GetSkillDmgRate(lightningDash));
    Vec2 offset = jeonroegyeokjeonAtkCollider->offset;
    if (IsLeft())
        offset.x = -offset.x;

    std::optional<Vec3> first; // the middle of the first one hit
    const Box area = Box::Around(Object().Position().XY() + offset, jeonroegyeokjeonAtkCollider->size);
    HitUtils::Strike(area, { *skill, rate }, [&](EnemyControllerBase& enemy, CriticalType criticalType) {
        if (!first)
            first = enemy.Object().Position() + enemy.center;
        ShowSpark(enemy, area.Middle(), criticalType);
    });

    if (first && jeonroegyeokjeonSteleLightningRemain > 0) {
        jeonroegyeokjeonSteleLightningRemain--;
        HitUtils::Strike(HitArea(first->XY(), SteleUtils.GetJeonroegyeokjeonLightningRadius()), { *skill, rate });
        const Name own = SteleUtils.GetStelePrefabPath(lightningDash);
        EffectUtils::Show(own ? own : skill->hitEffectPath, *first);
    }
    CameraUtils::StartShake(0.1f, 2.5f);
}

void PlayerController::OnFinishJeonroegyeokjeonAtk()
{
    if (IsIn<PlayerDeath>())
        return;
    if (jeonroegyeokjeonAtkRemainCount > 0)
        return StartJeonroegyeokjeonAtk();
    SetAnimationSpeed(1);
    ChangeState<PlayerIdle>();
}
