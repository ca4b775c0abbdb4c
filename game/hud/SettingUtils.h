#pragma once
#include "engine/Context.h"
#include "engine/Reactive.h"

// The player's options, read at the moment they matter: State<SettingUtils>().damageTextOn.
struct SettingUtils {
    Reactive<bool> camShakeOn = true;
    Reactive<bool> damageTextOn = true;
    Reactive<bool> simpleEffectOn = false; // effects that only please are left out
};
