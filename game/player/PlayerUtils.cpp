#include "player/PlayerUtils.h"
#include "battle/PlayerStatUtils.h"
#include "data/GlobalValueUtils.h"
#include "engine/DeveloperCommand.h"
#include "player/PlayerInfo.h"

// As long as there are no records, the hero fights without one.
bool PlayerUtils::IsServerInfo() { return NotBuilt("PlayerUtils::IsServerInfo"), true; }
int PlayerUtils::GetCurrentPresetId() { return NotBuilt("PlayerUtils::GetCurrentPresetId"), 0; }

void PlayerUtils::ResetMaxHp()
{
    constexpr int conquest = 3000;
    static const StatId buff{ "hpRate_conquestBuff" };
    const double factor = GlobalValueUtils::CurContentsId() == conquest ? 1 + State<PlayerStats>()._conquestStatDic[buff] : 1;
    State<PlayerValues>().MaxHp = PlayerStatUtils::MaxHp.ComputeValue() * factor;
}

void PlayerUtils::ResetHp()
{
    PlayerValues& values = State<PlayerValues>();
    values.Hp = values.MaxHp.Get();
}

void PlayerUtils::ResetMaxAndHP() { ResetMaxHp(), ResetHp(); }
void PlayerUtils::InitStat() { ResetMaxAndHP(); }

PlayerInfo* PlayerUtils::CurrServerInfo() { return &State<PlayerInfo>(); }
bool PlayerUtils::IsStageChallengePresetOn() { return NotBuilt("PlayerUtils::IsStageChallengePresetOn"), false; }
