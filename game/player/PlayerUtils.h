#pragma once
#include "engine/Reactive.h"
#include "engine/Ref.h"
#include <vector>

class PlayerController;
class PlayerInfo;

// What everybody asks about the player and his hero.
struct PlayerValues {
    Reactive<double> Hp, MaxHp;
    Ref<PlayerController> playerController; // the hero on the field; none before the first spawn
    bool IsAutoSkillOn = false;             // he uses skills by himself
    std::vector<int> _reservedSkillInfos;   // skills that the player has asked for, in that order
};

namespace PlayerUtils {
PlayerInfo* CurrServerInfo();
bool IsServerInfo();      // the player's record is there; before, the hero does nothing
int GetCurrentPresetId(); // of what is played now

inline constexpr int StageChallengePresetIndex = 100;
bool IsStageChallengePresetOn(); // the player has a preset for the road's bosses

void InitStat();          // full life by the present stats
void ResetMaxHp();
void ResetHp();
void ResetMaxAndHP();
}
