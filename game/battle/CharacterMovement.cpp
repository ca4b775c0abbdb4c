#include "battle/CharacterMovement.h"
#include "engine/Task.h"

COMPONENT(CharacterMovement)

void CharacterMovement::OnSetUp()
{
    if (!rootTransform)
        rootTransform = Object();
}

void CharacterMovement::SetInfo(float pace)
{
    speed = pace;
    if (rootTransform)
        originalScale = rootTransform->LocalScale();
}

void CharacterMovement::SetMovementBound(float xMax, float xMin, float yMax, float yMin)
{
    movementMax = { xMax, yMax };
    movementMin = { xMin, yMin };
}

void CharacterMovement::SetStop(bool stops)
{
    isStop = stops;
    if (stops)
        direction = {};
}

void CharacterMovement::SetDirection(Vec3 way)
{
    if (rootTransform)
        rootTransform->SetLocalScale({ way.x > 0 ? originalScale.x : -originalScale.x, originalScale.y, originalScale.z });
}

void CharacterMovement::OnFrame()
{
    if (direction.x != 0)
        SetDirection(direction);
    currentSpeed = direction.SqrLength();
    if (isStop || currentSpeed == 0)
        return;
    const float way = static_cast<float>(GameTime::Delta()) * speed;
    const Vec3 place = Object().Position(), back = (Vec3((movementMax + movementMin) / 2) - place).Normalized();
    Vec3 step = direction * way;
    if (place.x + step.x < movementMin.x || place.x + step.x > movementMax.x)
        step.x = back.x * way;
    if (place.y + step.y < movementMin.y || place.y + step.y > movementMax.y)
        step.y = back.y * way;
    Object().SetPosition(place + step);
}
