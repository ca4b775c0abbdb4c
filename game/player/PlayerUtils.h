#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Reactive.h"
#include "engine/Ref.h"
#include "engine/Task.h"
#include <vector>

class PlayerController;
class PlayerInfo;
class PlayerPresetInfo;

// What follows from a higher level, and from another preset on the road.
enum class LevelUpStep { SpecialShop, LevelStats, Count };
using LevelUpSteps = FeatureCalls<LevelUpStep, void()>;
enum class PresetStep { SkillCoolTimes, Skills, PassiveSkills, Pets, Count };
using PresetSteps = FeatureCalls<PresetStep, void(int preset)>;

// What everybody asks about the player and his hero.
struct PlayerValues {
    Reactive<double> Hp, MaxHp;
    Reactive<double> Exp, MaxExp;           // within the present level
    Ref<PlayerController> playerController; // the hero on the field; none before the first spawn
    bool IsAutoSkillOn = false;             // he uses skills by himself
    std::vector<int> _reservedSkillInfos;   // skills that the player has asked for, in that order
};

namespace PlayerUtils {
PlayerInfo* CurrServerInfo(); // of the player who is signed in; null before
bool IsServerInfo();
// A new player's record without an account, for scripts and tests that begin in the middle of the game.
PlayerInfo& PlayWithoutAccount();
bool IsPrologueClear();
void SetPrologueClear();

// Money. Without a record nobody has any.
void AddGold(double amount); // negative: spent
bool HasGold(double amount);
double GetGoldAmount();
void AddDia(double amount);
bool HasDia(double amount);
double GetDiaAmount();

// Levels run from 1 to 30000 and follow from the experience gained in all.
inline constexpr int MaxLevel = 30000;
inline constexpr int MULTIPLIERPERL_LEVEL_POINT_VALUE = 10; // points for each level
void AddExp(double amount);
double GetExtendExp();
int ComputeLevel(); // 0 without a record
int ComputeLevel(double exp);
double GetExpSumValue(int level); // at which it begins
double ComputeRequireExpSum();
double ComputeCurrentExp();        // within the present level
double ComputeCurrentRequireExp(); // that it spans
double ComputeRemainLevelPoint();
void InitLevelRequiredExpSum();

// What the hero wears and uses depends on what he plays.
inline constexpr int StageChallengePresetIndex = 100;
bool IsOnRoad(); // and in no dungeon
int GetCurrentStagePresetId();
int GetCurrentPresetId();
void SetCurrentStagePresetId(int preset);
bool IsStageChallengePresetOn(); // the player has a preset for the road's bosses
int GetPerkSelectPresetId();     // perks and random options have presets of their own, which a preset may name
void SetPerkCurrentPresetId(int id);
int GetContentsOptionPresetId();
void SetContentsOptionPresetId(int id);                                     // 1 to 3
PlayerPresetInfo& GetPlayerPresetInfo(int preset);                          // made when there is none
void SetPlayerPresetInfo(int preset, int optionPresetId, int perkPresetId); // 0 leaves it

// What others see of him.
int GetEquipTitleId();
int GetEquipIconId();
int GetEquipFrameId();

void Init();     // at each start of the game: his life follows his stats from now on
void InitStat(); // full life by the present stats
void ResetMaxHp();
void ResetHp();
void ResetMaxAndHP();

void SetAutoSkill(bool isOn);
void AddReservedSkillInfo(int skillId);
bool ContainsReservedSkillInfo(int skillId);
bool RemoveReservedSkillInfo(int skillId);
void ClearReservedSkillInfos();

bool CanReceiveOfflineReward();
}
