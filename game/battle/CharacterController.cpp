#include "battle/CharacterController.h"
#include "battle/FighterLook.h"
#include "engine/AnimationController.h"
#include "engine/Collider.h"
#include "engine/Figure.h"

void CharacterController::OnCreated()
{
    originScale = Object().LocalScale();
    hitCollider = Get<BoxCollider>();
    if (hitCollider)
        hitCollider->fighter = this;
    animator = Object().GetInChildren<AnimationController>(GameObject::Hidden::Include);
    figure = Object().GetInChildren<Figure>(GameObject::Hidden::Include);
    look = Object().GetInChildren<FighterLook>(GameObject::Hidden::Include);
}

Box CharacterController::BoxOf(const BoxCollider* collider) const
{
    const Vec2 place = Object().Position().XY();
    return collider ? Box::Around(place + collider->Offset(), collider->Size()) : Box::Around(place, { 0.5f, 0.5f });
}
Box CharacterController::GetHitBox() const { return hitCollider ? hitCollider->Bounds() : BoxOf(nullptr); }

void CharacterController::Animate(Name parameter, float value)
{
    if (animator)
        animator->SetFloat(parameter, value);
}
