#pragma once
#include "engine/Curve.h"
#include "engine/GameObject.h"
#include "engine/Task.h"

// One motion of an element, played each time it is shown. Its curves run over seconds; the last key ends it.
//     <with kind="UIAnimator" alpha="0 0, 0.2 1, 1.8 1, 2 0" y="0 -80, 0.3 0" scale="0 1.3, 0.2 1"/>
class UIAnimator : public Component {
public:
    Curve alpha{ { { 0, 1 } } };                // times its own
    Curve x{ { { 0, 0 } } }, y{ { { 0, 0 } } }; // added to the place where it stands at first
    Curve scale{ { { 0, 1 } } };
    Curve turn{ { { 0, 0 } } }; // degrees, to the left
    bool isLooping = false;
    bool isUnscaled = false; // moves on while the game stands still

    void Restart(); // shows the first frame at once

    void OnCreated() override;
    void OnEnabled() override { Restart(); }
    FIELDS(Component, alpha, x, y, scale, turn, isLooping, isUnscaled)

private:
    LifeTask Play();
    void Show(float time);
    Vec3 rest, restScale;
    float restAlpha = 1;
    int plays = 0;
};
