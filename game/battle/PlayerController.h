#pragma once
#include "battle/Battlefield.h"
#include "battle/CharacterController.h"
#include "engine/Figure.h"

class Afterimage;
class Collider;
class EnemyControllerBase;
class Joystick;
class NormalAttackPassive;
class PlayerHpBar;
struct MetaSkillInfo;

// The hero. He decides for himself: from idle he goes to a target, dashes the last few units, strikes, and uses the skills that
// are ready; a joystick takes over while it is held. There is one object for the whole run (PlayerUtils::SpawnPlayer); each
// fight begins with ChangeStateToSpawn. His life is State<PlayerValues>().Hp.
class PlayerController : public CharacterController {
public:
    void Init();
    void RefreshSkin(); // wears what the preset says
    void ChangeStateToSpawn();
    void SetMovementBound(float xMax, float xMin, float yMax, float yMin);
    void SetIsStop(bool isStop) { this->isStop = isStop; } // he then decides nothing
    void SetInvincible() { invincibleRemainTime = 0.5f; }
    bool GetIsDeath() const;

    // --- steered from outside
    void ForceMove(Vec2 targetPosition, float speed, float duration);
    void OnClickSkill(const MetaSkillInfo* skill) { useMetaSkillInfo = skill; }
    void StartSkillMotion(); // at the next decision
    bool IsJoystickActivated() const;

    // --- life
    void TakeDamage(double damage, CriticalType, AttackMethod, ElementTypes, Name dataId) override;
    void Death() override;
    void Resurrection(bool isInvincible, bool isHpMax);
    void Heal(double healAmount, bool isShow = false);
    void HealPercent(double healAmount, bool isShow = false);
    void HealOnHit();
    void ShowHpBar(bool isShow);
    void Celebrate(); // a fight that he has won

    // --- targets
    EnemyControllerBase* FindAtkTarget() const;
    EnemyControllerBase* FindRandomEnemy(float maxDistance) const; // the farther the likelier
    Box GetAtkBox() const;
    bool IsInAttackRange(const EnemyControllerBase* target) const;

    void Move(Vec3 direction, float speed) override;
    void MoveTo(Vec3 place, float speed); // and no further
    void StartAttack() override;
    void Attack() override;
    void OnFinishAttack() override;

    Ref<Joystick> joystick;                          // the scene's when the template names none
    Handler<> OnPlayerDeath;                         // of the fight that runs
    const MetaSkillInfo* useMetaSkillInfo = nullptr; // what he casts next
    // For an enemy, or to be let go.
    bool WaitsWith(const MetaSkillInfo& skill) const { return useMetaSkillInfo == &skill && (!atkTarget || IsJoystickActivated()); }

    // Normal attacks that strike twice for a while.
    int taepungjingyeolAtkRemainCount = 0;
    double taepungjingyeolDmgRate = 0;

    // Passives that join his normal attacks, while they are worn.
    Ref<NormalAttackPassive> AppliedPassiveSkillPokryeolbu, AppliedPassiveSkillSupokbu, AppliedPassiveSkillByeorakbu, AppliedPassiveSkillNakseokbu;

    void OnSetUp() override;
    void OnCreated() override;
    void OnFrame() override;
    FIELDS(
        CharacterController, joystick, atkCollider, jeonroegyeokjeonAtkCollider, animTime_Atk, animTime_AtkEnd, animTime_SkillEnd, skeletonGhost, playerHpBar)

    // --- for his states
    void OnGlobalUpdate();
    void OnSpawnEnter();
    void OnSpawnUpdate();
    void OnIdleEnter();
    void OnIdleUpdate();
    void OnAutoMoveUpdate();
    void OnManualMoveUpdate();
    void OnDashEnter();
    void OnDashUpdate();
    void OnDashExit();
    void OnForceMoveEnter();
    void OnForceMoveUpdate();
    void OnForceMoveExit();
    void OnAttackEnter();
    void OnAttackUpdate();
    void OnSkillEnter();
    void OnSkillMotionEnter() { elapsedSkillMotionTime = 0; }
    void OnSkillMotionUpdate();
    void OnDeathEnter() { Death(); }
    void OnJeonroegyeokjeonUpdate();

private:
    bool HasReached(const EnemyControllerBase& target) const;
    bool Hides(const EnemyControllerBase& target, float share) const; // of the room that it needs
    Vec3 PlaceBefore(const EnemyControllerBase& target) const;        // from where he strikes it
    static constexpr float dashSpeed = 30, maxSpawnTime = 0.5f, invincibleTime = 2, mostAtkSpeed = 5;

    template<class S> void ChangeState() { stateMachine.ChangeState(S::Instance()); }
    template<class S> bool IsIn() const { return stateMachine.CurrentState() == &S::Instance(); }
    void Face(bool isLeft);
    void FacePoint(Vec3 place) { Face(place.x <= Object().Position().x); }
    bool MoveWithTargetPos(Vec3 targetPos, float speed); // whether he has arrived
    const MetaSkillInfo* FindUsableSkill(bool isInRange, float sqrDistance);
    bool CanCast(const MetaSkillInfo& skill, bool isInRange, float sqrDistance) const;
    void SetAnimationSpeed(float speed);
    void ForgetSkillsAndTargets();
    void OnEnemyDeath(EnemyControllerBase& enemy);
    void ForgetSkillTakenOff();
    void OnFigureEvent(const Figure::Happening& happening);

    struct Procs;
    void StrikeAround(Box area, const Procs& procs);

    void StartJeonroegyeokjeon();
    void StartJeonroegyeokjeonAtk();
    void OnHitJeonroegyeokjeonAtk();
    void OnFinishJeonroegyeokjeonAtk();

    // Of his template: the areas that he strikes, never switched on, and times of the clips in seconds.
    Needed<Collider> atkCollider, jeonroegyeokjeonAtkCollider;
    float animTime_Atk = 0.06666f, animTime_AtkEnd = 0.33333f, animTime_SkillEnd = 0.33333f;

    QueltAssets::StateMachine::StateMachine<PlayerController> stateMachine{ *this };
    Needed<Afterimage> skeletonGhost;
    Needed<PlayerHpBar> playerHpBar;
    bool isStop = false, isShowSkillMotion = false;
    float remainSpawnTime = 0, invincibleRemainTime = 0, elapsedSkillMotionTime = 0;

    LifeRef<EnemyControllerBase> atkTarget;
    Vec3 atkTargetLastPos;
    float dashRange = 0, sqrDashRange = 0;

    int attackIndex = 0; // of the two clips that take turns
    float elapsedAtkTime = 0, atkSpeed = 0;
    bool isAttack = false; // this attack has struck
    bool isAttackAfterDash = false;
    int normalAtkCountForHeal = 0;

    Vec2 movementBoundMax = Battlefield::upperRight, movementBoundMin = Battlefield::lowerLeft;
    Vec3 forceMovePos;
    float forceMoveSpeed = 0, forceMoveRemainTime = 0;

    int jeonroegyeokjeonAtkRemainCount = 0, jeonroegyeokjeonSteleLightningRemain = 0;
    LifeRef<EnemyControllerBase> jeonroegyeokjeonAtkTarget;
    enum class Side { None, Right, Left } jeonroegyeokjeonDirectionType = Side::None; // of the last strike, seen from its target
    float elapsedJeonroegyeokjeonTime = 0;
    bool isJeonroegyeokjeonAttack = false;
};

struct PlayerSpawn : FighterState<PlayerSpawn, PlayerController, &PlayerController::OnSpawnEnter, &PlayerController::OnSpawnUpdate> {};
struct PlayerIdle : FighterState<PlayerIdle, PlayerController, &PlayerController::OnIdleEnter, &PlayerController::OnIdleUpdate> {};
struct PlayerGlobal : FighterState<PlayerGlobal, PlayerController, nullptr, &PlayerController::OnGlobalUpdate> {};
struct PlayerAttack : FighterState<PlayerAttack, PlayerController, &PlayerController::OnAttackEnter, &PlayerController::OnAttackUpdate> {};
struct PlayerDeath : FighterState<PlayerDeath, PlayerController, &PlayerController::OnDeathEnter> {};
struct PlayerSkill : FighterState<PlayerSkill, PlayerController, &PlayerController::OnSkillEnter> {};
struct PlayerSkillMotion : FighterState<PlayerSkillMotion, PlayerController, &PlayerController::OnSkillMotionEnter, &PlayerController::OnSkillMotionUpdate> {};
struct PlayerAutoMove : FighterState<PlayerAutoMove, PlayerController, nullptr, &PlayerController::OnAutoMoveUpdate> {};
struct PlayerManualMove : FighterState<PlayerManualMove, PlayerController, nullptr, &PlayerController::OnManualMoveUpdate> {};
struct PlayerDash : FighterState<PlayerDash, PlayerController, &PlayerController::OnDashEnter, &PlayerController::OnDashUpdate, &PlayerController::OnDashExit> {
};
struct PlayerForceMove
    : FighterState<PlayerForceMove, PlayerController, &PlayerController::OnForceMoveEnter, &PlayerController::OnForceMoveUpdate,
          &PlayerController::OnForceMoveExit> {};
struct PlayerJeonroegyeokjeon : FighterState<PlayerJeonroegyeokjeon, PlayerController, nullptr, &PlayerController::OnJeonroegyeokjeonUpdate> {};
