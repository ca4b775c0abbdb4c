#pragma once
#include "engine/Context.h"
#include "engine/Reactive.h"
#include <vector>

// The player's options. Others read them at the moment they matter: State<SettingUtils>().damageTextOn. A change is kept on the
// device at once, the volumes for all players of it, the switches for each apart.
struct SettingUtils {
    Reactive<float> bgmSound = 1, sfxSound = 1; // 0 to 1
    Reactive<bool> pushAlarmOn = true;
    Reactive<bool> camShakeOn = true;
    Reactive<bool> damageTextOn = true;
    Reactive<bool> autoSleepOn = true;     // the sleep screen comes by itself
    Reactive<bool> stageDownOn = true;     // who dies on the road falls back by a stage
    Reactive<bool> simpleEffectOn = false; // effects that only please are left out

    static void Init(); // as kept for the player who has signed in

private:
    std::vector<Subscription> writers;
};
