#pragma once
#include "engine/GameObject.h"

// Switches its object off after a time, which gives a pooled effect back. Each showing counts from the start.
class SelfDisable : public Component {
public:
    float duration = 0; // seconds
    bool isPlayAuto = false, isUnscaled = false;

    void SetDisable(float seconds); // 0 or less: at once; of several, the earliest counts

    void OnEnabled() override;
    void OnFrame() override;
    FIELDS(Component, duration, isPlayAuto, isUnscaled)

private:
    float left = 0; // 0: no end is set
};
class SelfDisable2 : public SelfDisable {};

// Switches its object off when the stage changes.
class SelfDisableWhenStageChange : public Component {
public:
    void OnEnabled() override;
    void OnStageTransition() { Object().SetActive(false); }
};
