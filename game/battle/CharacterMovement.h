#pragma once
#include "battle/Battlefield.h"
#include "engine/GameObject.h"

// Walks an object about by itself, for templates: in a direction or towards a place, within a rectangle. At an edge it is drawn
// back towards the middle.
class CharacterMovement : public Component {
public:
    void SetInfo(float speed); // the present scale is how it looks to the right
    void SetSpeed(float speed) { this->speed = speed; }
    void SetMovementBound(float xMax, float xMin, float yMax, float yMin);
    void MoveToDirection(Vec3 direction) { this->direction = direction.Normalized(); }
    void MoveToTarget(Vec3 target) { MoveToDirection(target - Object().Position()); }
    void SetStop(bool isStop);
    void SetDirection(Vec3 direction); // turns it to the left or right

    float CurrSpeed() const { return currentSpeed; } // 0 while it stands
    Vec2 MovementMax() const { return movementMax; }
    Vec2 MovementMin() const { return movementMin; }

    void OnSetUp() override;
    void OnFrame() override;
    FIELDS(Component, rootTransform, movementMax, movementMin, speed)

private:
    Ref<GameObject> rootTransform; // what is turned; itself when none is named
    Vec2 movementMax = Battlefield::upperRight, movementMin = Battlefield::lowerLeft;
    Vec3 originalScale{ 1, 1, 1 };
    float speed = 3; // units a second
    float currentSpeed = 0;
    Vec3 direction;
    bool isStop = false;
};
