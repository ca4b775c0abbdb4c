#pragma once
#include "battle/Battlefield.h"
#include "battle/CharacterController.h"
#include "battle/Debuffs.h"
#include "engine/Figure.h"
#include "engine/Reactive.h"
#include <memory>

class BossBanners;
class MonsterHpBar;
class PlayerController;
struct MetaEnemyInfo;
struct MetaEnemyThemeInfo;

// A row that a generator has made or changed is held by all enemies that live by it.
using EnemyRow = std::shared_ptr<const MetaEnemyInfo>;

struct EnemyRank {
    bool isStageBoss = false, isBoss = false; // the boss of a stage is a boss, drawn larger
};

// An enemy or a boss. The pool hands it out, whoever sends it into the fight places it and calls SetInfo: that begins a new
// life, in which nothing of the last one counts. It moves in physics steps; its blows land when the clip says so.
class EnemyControllerBase : public CharacterController {
public:
    virtual void SetInfo(EnemyRow info, const MetaEnemyThemeInfo* theme, Handler<CharacterController&> onDeath, EnemyRank rank = {});
    virtual void SetInfo(EnemyRow info, const MetaEnemyThemeInfo* theme, double atk, double hp, Handler<CharacterController&> onDeath, EnemyRank rank = {});

    void TakeDamage(double damage, CriticalType criticalType, AttackMethod atkMethod, ElementTypes elementTypes, Name dataId) override;
    void Death() override;
    void PullTowards(Vec3 place, float distance);             // never past it
    void KnockbackWithDirection(Vec3 direction, float force); // covers force * force / 20 units
    void KnockbackWithAttackPosition(Vec3 attackPosition, float force);

    // On a dead enemy these do nothing and say no.
    void ApplyDebuff(DebuffId id, int count, const DebuffParameters& parameters);
    bool HasDebuff(DebuffId id) const { return !GetIsDeath() && debuffController.HasDebuff(id); }
    int GetDebuffStack(DebuffId id) const { return GetIsDeath() ? 0 : debuffController.GetDebuffStack(id); }

    bool GetIsDeath() const;
    void SetCustomScaleRatio(float ratio);
    void SetIsStop(bool isStop) { this->isStop = isStop; } // one that idles then does nothing at all

    bool isStageBoss = false, isBoss = false;
    EnemyRow metaEnemyInfo;
    const MetaEnemyThemeInfo* metaEnemyThemeInfo = nullptr;
    Reactive<double> hp;
    double maxHp = 0, atk = 0;
    bool isExecuteHit = false; // the coming hit is an execution

    void OnSetUp() override;
    void OnCreated() override;
    void OnDisabled() override;
    void OnStep() override;
    FIELDS(CharacterController, projectilePos, atkRangeOrigin, searchRange, attackCoolTime, movementBoundMax, movementBoundMin, hideHpBar, isAttackImmadiate,
        isHitStateAble, isDeathStateAble, isRandomDirection, monsterHpBar, banners)

    // --- for its states
    virtual void OnSpawnEnter();
    void OnSpawnUpdate();
    virtual void OnIdleEnter();
    virtual void OnIdleUpdate();
    virtual void OnFollowUpdate();
    virtual void OnAttackEnter();
    virtual void OnAttackUpdate();
    virtual void OnSkillEnter() {}
    void OnHitEnter();
    virtual void OnKnockbackUpdate();
    virtual void OnDeathEnter();
    virtual void OnDeathUpdate();
    virtual void OnGlobalUpdate();

protected:
    void ResetMainParameter(EnemyRow info, const MetaEnemyThemeInfo* theme, double atk, double hp, Handler<CharacterController&> onDeath, EnemyRank rank);
    virtual void ResetParameter();
    virtual void ResetEnemyStateMachine();
    virtual void OnHurt(double /*damage*/) {} // as it was shown
    virtual void TweenTakeDamage();           // the flash of a hit
    virtual void OnFinishDeath();
    void StartAttack() override;
    void Attack() override;
    void OnFinishAttack() override;
    void OnFinishHit();
    void Move(Vec3 direction, float speed) override;

    template<class S> void ChangeState() { enemyBaseStateMachine.ChangeState(S::Instance()); }
    template<class S> bool IsIn() const { return enemyBaseStateMachine.CurrentState() == &S::Instance(); }
    void Face(bool isLeft);
    bool CanBeMoved() const; // bosses and some others keep their ground
    bool IsInAttackRange() const;
    PlayerController* Player() const;
    Vec3 InBounds(Vec3 place) const;
    void KeepApart();
    void OnFigureEvent(const Figure::Happening& happening);
    void OnFigureEnd(const Figure::Happening& happening);

    // Of its template.
    Vec3 projectilePos;       // where shots begin, seen from its place
    float atkRangeOrigin = 1; // how far it reaches; the weaker ones differ a little
    float searchRange = 1.4f; // where it notices the hero
    float attackCoolTime = 2; // seconds
    Vec2 movementBoundMax = Battlefield::upperRightOfEnemies, movementBoundMin = Battlefield::lowerLeft;
    bool hideHpBar = false;
    bool isAttackImmadiate = false; // blows need no animation
    bool isHitStateAble = false;    // hits interrupt what it does; needs a clip hit_01
    bool isDeathStateAble = false;  // falls; needs a clip death_01
    bool isRandomDirection = false; // at first

    static constexpr float StageBossScale = 2.3f;
    struct Offsets {
        Vec3 damageText, top, center;
    } offsets; // of the template; the fields follow its size
    DebuffController debuffController;
    QueltAssets::StateMachine::StateMachine<EnemyControllerBase> enemyBaseStateMachine{ *this };
    Needed<MonsterHpBar> monsterHpBar;
    Needed<BossBanners> banners;
    bool isInFight = false; // between SetInfo and being hidden
    bool isAgro = false;    // it has noticed the hero
    bool isStop = false, canMove = false, idleMove = false;
    bool isHeavyAttack = false;
    int attackCount = 0;
    float customScaleRatio = 1, attackRange = 1;
    float remainSpawnTime = 0, remainAttackCoolTime = 0, atkTime = 0, idleMoveRemainTime = 0;
    Vec3 idleMoveTargetPos, knockbackDirection;
    Vec2 standsAt;     // when its step began
    float breadth = 1; // of its body, 1 is usual
    float knockbackForce = 0;
};

// The common enemy.
class EnemyController : public EnemyControllerBase {};

struct EnemyBaseSpawn : FighterState<EnemyBaseSpawn, EnemyControllerBase, &EnemyControllerBase::OnSpawnEnter, &EnemyControllerBase::OnSpawnUpdate> {};
struct EnemyBaseIdle : FighterState<EnemyBaseIdle, EnemyControllerBase, &EnemyControllerBase::OnIdleEnter, &EnemyControllerBase::OnIdleUpdate> {};
struct EnemyBaseFollow : FighterState<EnemyBaseFollow, EnemyControllerBase, nullptr, &EnemyControllerBase::OnFollowUpdate> {};
struct EnemyBaseAttack : FighterState<EnemyBaseAttack, EnemyControllerBase, &EnemyControllerBase::OnAttackEnter, &EnemyControllerBase::OnAttackUpdate> {};
struct EnemyBaseSkill : FighterState<EnemyBaseSkill, EnemyControllerBase, &EnemyControllerBase::OnSkillEnter> {};
struct EnemyBaseHit : FighterState<EnemyBaseHit, EnemyControllerBase, &EnemyControllerBase::OnHitEnter> {};
struct EnemyBaseKnockback : FighterState<EnemyBaseKnockback, EnemyControllerBase, nullptr, &EnemyControllerBase::OnKnockbackUpdate> {};
struct EnemyBaseDeath : FighterState<EnemyBaseDeath, EnemyControllerBase, &EnemyControllerBase::OnDeathEnter, &EnemyControllerBase::OnDeathUpdate> {};
struct EnemyBaseGlobal : FighterState<EnemyBaseGlobal, EnemyControllerBase, nullptr, &EnemyControllerBase::OnGlobalUpdate> {};

// The living enemies of the fight, in the order in which they came: State<EnemyField>().enemies. A blow may take somebody out,
// so who hits while he walks the list goes by places, from the last to the first.
struct EnemyField {
    std::vector<EnemyControllerBase*> enemies;
};
