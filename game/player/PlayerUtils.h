#pragma once
#include "engine/Reactive.h"
#include "engine/Ref.h"
#include <vector>

class PlayerController;

// What everybody asks about the player and his hero.
struct PlayerValues {
    Reactive<double> Hp, MaxHp;
    Ref<PlayerController> playerController; // the hero on the field; none before the first spawn
    bool IsAutoSkillOn = false;             // he uses skills by himself
    std::vector<int> _reservedSkillInfos;   // skills that the player has asked for, in that order
};

namespace PlayerUtils {
bool IsServerInfo();      // the player's record is there; before, the hero does nothing
int GetCurrentPresetId(); // of what is played now

void InitStat();          // full life by the present stats
void ResetMaxHp();
void ResetHp();
void ResetMaxAndHP();
}
