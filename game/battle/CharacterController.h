#pragma once
#include "battle/Hit.h"
#include "engine/GameObject.h"
#include "engine/Handler.h"
#include "framework/StateMachine.h"

class AnimationController;
class Collider;
class Figure;
class FighterLook;

// Base of all who fight: the hero and every enemy. All hits reach a fighter through TakeDamage. His template gives him a box
// collider for the ground he covers and, on a child object, a figure with its animation controller and its FighterLook.
class CharacterController : public Component {
public:
    // From his place, as his template has them: where numbers begin, what a bar lies over, what effects and shots aim at.
    Vec3 damageText{ 0, 2.3f }, top{ 0, 2.5f }, center{ 0, 1.1f };

    Handler<CharacterController&> onDeath; // of whoever sent him into the fight
    bool HasOnDeath() const { return static_cast<bool>(onDeath); }

    Box GetHitBox() const; // in the world
    virtual void TakeDamage(double /*damage*/, CriticalType, AttackMethod, ElementTypes, Name /*dataId: who is credited*/) {}
    virtual void Death() = 0;
    virtual void Move(Vec3 direction, float speed) = 0;
    virtual void StartAttack() = 0;
    virtual void Attack() = 0; // the moment of the blow
    virtual void OnFinishAttack() = 0;

    void OnSetUp() override;
    void OnCreated() override;
    FIELDS(Component, damageText, top, center, animator, figure, look, hitCollider)

protected:
    void Animate(Name parameter, float value); // of the animation controller
    void Trigger(Name parameter) { Animate(parameter, 1); }
    void ResetTrigger(Name parameter) { Animate(parameter, 0); }
    bool IsLeft() const { return Object().LocalScale().x < 0; }

    Needed<AnimationController> animator;
    Needed<Figure> figure;
    Needed<FighterLook> look;
    Needed<Collider> hitCollider;
    Vec3 originScale{ 1, 1, 1 }; // facing right
};

// What all fighters' animation tables call it.
namespace AnimKey {
inline const Name Attack = "Attack", AttackIndex = "AttackIndex", Speed = "Speed", Death = "Death";
}

// A state that hands its calls on to the fighter:
//     struct PlayerIdle : FighterState<PlayerIdle, PlayerController, &PlayerController::OnIdleEnter, &PlayerController::OnIdleUpdate> {};
template<class Self, class Owner, void (Owner::*enter)() = nullptr, void (Owner::*update)() = nullptr, void (Owner::*exit)() = nullptr>
class FighterState : public QueltAssets::StateMachine::StateSingleton<Self, Owner> {
public:
    void OnEnter(Owner& owner) override { Call<enter>(owner); }
    void OnUpdate(Owner& owner) override { Call<update>(owner); }
    void OnExit(Owner& owner) override { Call<exit>(owner); }

private:
    template<void (Owner::*operation)()>
    static void Call([[maybe_unused]] Owner& owner)
    {
        if constexpr (operation != nullptr)
            (owner.*operation)();
    }
};
