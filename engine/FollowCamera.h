#pragma once
#include "engine/GameObject.h"

// Moves the camera on its object after a target, and shakes it. It moves before the late hooks, so that what they place
// over the world (bars over heads) doesn't lag behind. Zooming is the camera's own: To::HalfHeight(*camera, 7.68f, 0.15f).
class FollowCamera : public Component {
public:
    Ref<GameObject> target;
    Vec2 aim;          // what lies in the middle, seen from the target
    float lag = 0.12f; // seconds in which two thirds of the way to the target are made; 0 stays on it
    float most = 1.3f; // units that a target is ahead of it, however quick
    float leap = 8;    // units: what is further away, a hero on a new stage, is looked at without a journey

    // The noise of a shake, as long as both are above 0.
    float amplitude = 0; // 1 is a tenth of a unit
    float frequency = 0; // 1 is six times a second

    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(Component, target, lag, most, leap, amplitude, frequency)

private:
    friend class FollowCameras;
    void Follow(float seconds);

    Vec3 place; // without the noise
    float noiseTime = 0;
    Ref<GameObject> followed;                  // in the last frame
    bool hasPlace = false, isOnItsWay = false; // to another target
};
