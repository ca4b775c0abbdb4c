#include "battle/PlayerController.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/FighterLook.h"
#include "battle/HitUtils.h"
#include "battle/HpBar.h"
#include "battle/PlayerSpawn.h"
#include "battle/PlayerStatUtils.h"
#include "battle/skills/ActiveSkillManager.h"
#include "data/GlobalValueUtils.h"
#include "data/SkillTables.h"
#include "engine/AnimationController.h"
#include "engine/Collider.h"
#include "engine/Joystick.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include "framework/EventUtils.h"
#include "framework/RandomUtils.h"
#include "framework/SoundManager.h"
#include "player/PlayerUtils.h"
#include "tactics/SkillUtils.h"
#include <algorithm>

// The hero's life cycle, his decisions, and how he moves. His blows are in PlayerAttacks.cpp, what befalls him in PlayerLife.cpp.

COMPONENT(PlayerController)

static const Name useSkill = "UseSkill", cancelSkill = "CancelSkill", resurrection = "Resurrection";

static float SqrDistance(const GameObject& a, const GameObject& b) { return (a.Position() - b.Position()).XY().SqrLength(); }

void PlayerController::OnSetUp()
{
    CharacterController::OnSetUp();
    skeletonGhost = Object().GetInChildren<Afterimage>(GameObject::Hidden::Include);
    playerHpBar = Object().GetInChildren<PlayerHpBar>(GameObject::Hidden::Include);
}

void PlayerController::OnCreated()
{
    CharacterController::OnCreated();
    figure->onEvent.Add({ this, &PlayerController::OnFigureEvent });
    RefreshSkin();
    EventUtils::Listen(Alive(), EventName::RefreshSkin, { this, &PlayerController::RefreshSkin });
    EventUtils::Listen(Alive(), EventName::EnemyDeath, { this, &PlayerController::OnEnemyDeath });
    for (const EventName changed : { EventName::RefreshSkillEquip, EventName::RefreshStagePreset })
        EventUtils::Listen(Alive(), changed, { this, &PlayerController::ForgetSkillTakenOff });
}

void PlayerController::Init()
{
    if (!joystick)
        joystick = State<Scene>().Find<Joystick>();
    ShowHpBar(true);
    ForgetSkillsAndTargets();
    dashRange = static_cast<float>(GlobalValueUtils::GetMetaValue("dashRange", 6));
    sqrDashRange = dashRange * dashRange;
    invincibleRemainTime = 0;
    skeletonGhost->SetOn(false);
    animator->Rebind();
    taepungjingyeolAtkRemainCount = 0;
    taepungjingyeolDmgRate = 0;
    Face(false);
}

// A blow that had begun with the old weapon isn't carried on with the new one.
void PlayerController::RefreshSkin()
{
    PlayerUtils::DressHero(*figure);
    if (IsIn<PlayerAttack>() || IsIn<PlayerJeonroegyeokjeon>())
        Resurrection(false, false);
}

void PlayerController::OnFigureEvent(const Figure::Happening& happening)
{
    static const Name effect = "effect";
    if (happening.name == effect)
        EffectUtils::ShowClip(happening.argument, happening.figure.Object().Position(), { .isLeft = IsLeft() });
}

void PlayerController::SetMovementBound(float xMax, float xMin, float yMax, float yMin)
{
    movementBoundMax = { xMax, yMax };
    movementBoundMin = { xMin, yMin };
}

void PlayerController::SetAnimationSpeed(float speed) { figure->speed = speed; }

bool PlayerController::GetIsDeath() const { return !Object().IsActive() || IsIn<PlayerDeath>(); }

void PlayerController::OnEnemyDeath(EnemyControllerBase& enemy)
{
    if (atkTarget.Get() == &enemy)
        atkTarget = nullptr;
}

// One that he tapped and then put away isn't cast any more.
void PlayerController::ForgetSkillTakenOff()
{
    if (useMetaSkillInfo && !SkillUtils.IsEquipped(useMetaSkillInfo, PlayerUtils::GetCurrentPresetId()))
        useMetaSkillInfo = nullptr;
}

void PlayerController::ForgetSkillsAndTargets()
{
    atkTarget = nullptr;
    useMetaSkillInfo = nullptr;
    jeonroegyeokjeonAtkRemainCount = 0;
    jeonroegyeokjeonAtkTarget = nullptr;
}

// --- each frame -------------------------------------------------------------------------------------------------------

void PlayerController::OnFrame()
{
    if (invincibleRemainTime > 0)
        invincibleRemainTime -= static_cast<float>(GameTime::Delta());
    if (PlayerUtils::IsServerInfo())
        stateMachine.OnUpdate();
}

void PlayerController::OnGlobalUpdate()
{
    if (IsIn<PlayerDeath>())
        return;
    if (State<PlayerValues>().Hp <= 0)
        ChangeState<PlayerDeath>();
    if (atkTarget)
        atkTargetLastPos = atkTarget->Object().Position();
}

void PlayerController::ChangeStateToSpawn()
{
    ChangeState<PlayerSpawn>();
    stateMachine.SetGlobalState(&PlayerGlobal::Instance());
}

void PlayerController::OnSpawnEnter()
{
    PlayerUtils::ResetHp();
    SetAnimationSpeed(1);
    Trigger(resurrection);
    ResetTrigger(AnimKey::Attack);
    ShowHpBar(true);
    skeletonGhost->SetOn(false);
    ForgetSkillsAndTargets();
    remainSpawnTime = maxSpawnTime;
    isAttackAfterDash = isShowSkillMotion = isStop = false;
    normalAtkCountForHeal = 0;
    forceMoveRemainTime = 0;
    invincibleRemainTime = 0;
    taepungjingyeolAtkRemainCount = 0;
    taepungjingyeolDmgRate = 0;
}

void PlayerController::OnSpawnUpdate()
{
    if ((remainSpawnTime -= static_cast<float>(GameTime::Delta())) <= 0)
        ChangeState<PlayerIdle>();
}

// --- deciding ---------------------------------------------------------------------------------------------------------

void PlayerController::OnIdleEnter()
{
    Animate(AnimKey::Speed, 0);
    if (IsJoystickActivated())
        ChangeState<PlayerManualMove>();
}

void PlayerController::OnIdleUpdate()
{
    if (isStop)
        return;
    if (IsJoystickActivated())
        return ChangeState<PlayerManualMove>();
    if (forceMoveRemainTime > 0)
        return ChangeState<PlayerForceMove>();
    if (isShowSkillMotion) {
        ChangeState<PlayerSkillMotion>();
        Trigger(useSkill);
        isShowSkillMotion = false;
        return;
    }

    if (!atkTarget) {
        atkTarget = FindAtkTarget();
        if (!atkTarget)
            return ChangeState<PlayerAutoMove>(); // from which he comes back at once: he stands and waits
        atkTargetLastPos = atkTarget->Object().Position();
    }
    const bool isInRange = IsInAttackRange(atkTarget.Get());
    if (const MetaSkillInfo* skill = FindUsableSkill(isInRange, SqrDistance(Object(), atkTarget->Object()))) {
        useMetaSkillInfo = skill;
        ChangeState<PlayerSkill>();
        std::erase(State<PlayerValues>()._reservedSkillInfos, skill->id);
        return;
    }
    if (isInRange && !Hides(*atkTarget, 0.6f)) // skills may have carried him there
        ChangeState<PlayerAttack>();
    else
        ChangeState<PlayerAutoMove>();
}

bool PlayerController::CanCast(const MetaSkillInfo& skill, bool isInRange, float sqrDistance) const
{
    return ActiveSkillManager::Instance()->IsExpirationSkillCoolTime(skill.dataId) && (isInRange || sqrDistance <= skill.range * skill.range);
}

// What the player has asked for comes first, in his order. While something is still waiting there, nothing else is cast; but a myth that
// waits for another one to end holds nobody up.
const MetaSkillInfo* PlayerController::FindUsableSkill(bool isInRange, float sqrDistance)
{
    if (useMetaSkillInfo)
        return useMetaSkillInfo;
    const PlayerValues& player = State<PlayerValues>();
    const bool isMythLocked = ActiveSkillManager::Instance()->IsMythSkillUseLock();
    const auto isLocked = [isMythLocked](const MetaSkillInfo& skill) { return isMythLocked && skill.rarityType == static_cast<int>(RarityType::Myth); };
    const int preset = PlayerUtils::GetCurrentPresetId();
    bool isSomethingWaiting = false;
    for (const int id : player._reservedSkillInfos)
        if (const MetaSkillInfo* skill = SkillUtils.FindMetaInfo(id); SkillUtils.IsEquipped(skill, preset) && !isLocked(*skill)) {
            if (CanCast(*skill, isInRange, sqrDistance))
                return skill;
            isSomethingWaiting = true;
        }
    if (isSomethingWaiting || !player.IsAutoSkillOn)
        return nullptr;
    for (int place = 0; place < SkillUtils.Kind().places; place++) {
        const MetaSkillInfo* skill = SkillUtils.GetEquipMetaInfo(place, preset);
        if (skill && !isLocked(*skill) && CanCast(*skill, isInRange, sqrDistance))
            return skill;
    }
    return nullptr;
}

// --- targets ----------------------------------------------------------------------------------------------------------

EnemyControllerBase* PlayerController::FindAtkTarget() const
{
    EnemyControllerBase* near = FindRandomEnemy(dashRange);
    return near ? near : HitUtils::FindNearest(Object().Position().XY());
}

EnemyControllerBase* PlayerController::FindRandomEnemy(float maxDistance) const
{
    HitUtils::NearEnemy buffer[128];
    const auto found = HitUtils::FindNear(Object().Position().XY(), maxDistance, buffer);
    if (found.empty())
        return nullptr;

    // The nearest weighs 1, the farthest 5.
    const float count = static_cast<float>(found.size()), step = count > 1 ? 4 / (count - 1) : 0;
    float drawn = RandomUtils::Range(0, count * 3), weight = 1;
    for (const auto& [sqrDistance, enemy] : found) {
        if ((drawn -= weight) < 0)
            return enemy;
        weight += step;
    }
    return found.back().enemy;
}

Box PlayerController::GetAtkBox() const { return Box::Around(Object().Position().XY() + atkCollider->offset, atkCollider->size); }

bool PlayerController::IsInAttackRange(const EnemyControllerBase* target) const
{
    return target && !target->GetIsDeath() && GetAtkBox().Overlaps(target->GetHitBox());
}

// Who is much broader than he would vanish behind him: he strikes it from the side. So far from its middle he then stands.
static float RoomBeside(const EnemyControllerBase& target)
{
    constexpr float broad = 1.2f, bodyOfBox = 0.75f, ownHalf = 0.5f;
    const float width = target.GetHitBox().width;
    return width < broad ? 0 : width * bodyOfBox + ownHalf;
}

bool PlayerController::Hides(const EnemyControllerBase& target, float share) const
{
    return std::abs(target.Object().Position().x - Object().Position().x) < share * RoomBeside(target);
}

Vec3 PlayerController::PlaceBefore(const EnemyControllerBase& target) const
{
    const Vec3 place = target.Object().Position();
    const float room = RoomBeside(target), side = Object().Position().x < place.x ? -room : room;
    const bool isInField = place.x + side > movementBoundMin.x && place.x + side < movementBoundMax.x;
    return { place.x + (isInField ? side : -side), place.y, place.z };
}

// He steps up to its feet: from there also what strikes the ground around him meets a large one.
bool PlayerController::HasReached(const EnemyControllerBase& target) const
{
    return IsInAttackRange(&target) && std::abs(target.Object().Position().y - Object().Position().y) < GetAtkBox().height && !Hides(target, 0.9f);
}

// --- moving -----------------------------------------------------------------------------------------------------------

bool PlayerController::IsJoystickActivated() const { return joystick && joystick->Object().IsActive() && joystick->Direction().SqrLength() > 0; }

void PlayerController::Face(bool isLeft) { Object().SetLocalScale({ isLeft ? -originScale.x : originScale.x, originScale.y, originScale.z }); }

void PlayerController::Move(Vec3 direction, float speed)
{
    direction = direction.Normalized();
    const float passed = static_cast<float>(GameTime::Delta());
    const Vec3 from = Object().Position(), step = direction * (passed * speed);
    const Vec3 to{ std::clamp(from.x + step.x, movementBoundMin.x, movementBoundMax.x), std::clamp(from.y + step.y, movementBoundMin.y, movementBoundMax.y),
        from.z + step.z };
    Animate(AnimKey::Speed, passed > 0 ? (to - from).XY().Length() / passed : 0);
    Object().SetPosition(to);
    if (direction.x != 0)
        Face(direction.x < 0);
}

// A step at the dash's speed may be longer than the place is wide.
void PlayerController::MoveTo(Vec3 place, float speed)
{
    const Vec3 way = place - Object().Position();
    const float passed = static_cast<float>(GameTime::Delta());
    Move(way, passed > 0 ? std::min(speed, way.Length() / passed) : speed);
}

void PlayerController::OnAutoMoveUpdate()
{
    if (!atkTarget || HasReached(*atkTarget))
        ChangeState<PlayerIdle>();
    else if (SqrDistance(Object(), atkTarget->Object()) < sqrDashRange)
        ChangeState<PlayerDash>();
    else if (IsJoystickActivated())
        ChangeState<PlayerManualMove>();
    else
        MoveTo(PlaceBefore(*atkTarget), static_cast<float>(PlayerStatUtils::MoveSpeed.ComputeValue()));
}

void PlayerController::OnManualMoveUpdate()
{
    forceMoveRemainTime = 0; // a push that comes meanwhile would throw him back later, to where he has fled from
    if (IsJoystickActivated())
        return Move(joystick->Direction(), static_cast<float>(PlayerStatUtils::MoveSpeed.ComputeValue()));
    if (!IsInAttackRange(atkTarget.Get()))
        atkTarget = FindAtkTarget();
    ChangeState<PlayerIdle>();
}

void PlayerController::OnDashEnter()
{
    if (!atkTarget)
        return ChangeState<PlayerIdle>();
    SoundManager::PlayBattle("Sfx_Player_Dash");
    skeletonGhost->SetOn(true);
    isAttackAfterDash = true;
    EventUtils::TriggerEventListener(EventName::PlayerDashStart, double{ dashSpeed });
}

void PlayerController::OnDashUpdate()
{
    if (atkTarget ? HasReached(*atkTarget) : (atkTargetLastPos - Object().Position()).XY().SqrLength() < 1)
        ChangeState<PlayerIdle>();
    else
        MoveTo(atkTarget ? PlaceBefore(*atkTarget) : atkTargetLastPos, dashSpeed);
}

void PlayerController::OnDashExit()
{
    skeletonGhost->SetOn(false);
    EventUtils::TriggerEventListener(EventName::PlayerDashEnd);
}

void PlayerController::ForceMove(Vec2 targetPosition, float speed, float duration)
{
    forceMovePos = targetPosition;
    forceMoveSpeed = speed;
    forceMoveRemainTime = duration;
    if (!IsIn<PlayerSkill>())
        return;
    ChangeState<PlayerIdle>();
    ResetTrigger(useSkill);
    Trigger(cancelSkill);
}

void PlayerController::OnForceMoveEnter()
{
    skeletonGhost->SetOn(true);
    EventUtils::TriggerEventListener(EventName::PlayerForceMoveStart, double{ forceMoveSpeed });
}

void PlayerController::OnForceMoveUpdate()
{
    forceMoveRemainTime -= static_cast<float>(GameTime::Delta());
    if (forceMoveRemainTime <= 0 || MoveWithTargetPos(forceMovePos, forceMoveSpeed))
        ChangeState<PlayerIdle>();
}

bool PlayerController::MoveWithTargetPos(Vec3 targetPos, float speed)
{
    const Vec3 from = Object().Position(), way = targetPos - from;
    if (way.SqrLength() < 0.001f)
        return true;
    Move(way, speed);
    return (Object().Position() - from).SqrLength() > way.SqrLength(); // past it
}

void PlayerController::OnForceMoveExit()
{
    forceMoveRemainTime = 0;
    skeletonGhost->SetOn(false);
    EventUtils::TriggerEventListener(EventName::PlayerForceMoveEnd);
}
