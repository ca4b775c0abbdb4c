#pragma once
#include "engine/GameObject.h"

// Stays at its target, and goes when the target does.
class TargetFollower : public Component {
public:
    Ref<GameObject> target;
    Vec3 margin; // from the target's position

    void OnFrame() override;
    FIELDS(Component, target, margin)
};
