#include "battle/CharacterController.h"
#include "battle/FighterLook.h"
#include "engine/AnimationController.h"
#include "engine/Collider.h"
#include "engine/Figure.h"

void CharacterController::OnSetUp()
{
    hitCollider = Get<Collider>();
    animator = Object().GetInChildren<AnimationController>(GameObject::Hidden::Include);
    figure = Object().GetInChildren<Figure>(GameObject::Hidden::Include);
    look = Object().GetInChildren<FighterLook>(GameObject::Hidden::Include);
}

void CharacterController::OnCreated()
{
    originScale = Object().LocalScale();
    hitCollider->fighter = this;
}

Box CharacterController::GetHitBox() const { return hitCollider->Bounds(); }
void CharacterController::Animate(Name parameter, float value) { animator->SetFloat(parameter, value); }
