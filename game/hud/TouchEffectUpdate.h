#pragma once
#include "engine/GameObject.h"

// Answers every touch with a sound and a small effect. Who hasn't touched the screen for five minutes gets the sleep screen, if he
// wants that.
class TouchEffectUpdate : public Component {
public:
    static constexpr float AUTO_SLEEP_TIME = 300; // scaled seconds
    static constexpr const char* TouchEffectPath = "templates/effects/TouchEffect";
    static float& CurrSleepTime(); // since the last touch or arrow key, at most that long

    void OnFrame() override;

private:
    void ShowTouch();
    static bool MaySleep();
};
