#include "quests/Defeats.h"
#include "battle/EnemyGenerator.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "data/GlobalValueUtils.h"
#include "engine/Context.h"
#include "engine/Task.h"
#include "player/PlayerUtils.h"
#include <map>

static constexpr double rest = 240; // seconds until he may try again

namespace {
struct Defeat {
    double strength = 0, at = 0; // at: in real seconds
    int stage = 0, deaths = 0;   // the highest then, and how often he has died there
};
struct LostFights {
    std::map<const MetaContentsInfo*, Defeat> last;
};
}

bool Defeats::Remember(const MetaContentsInfo* dungeon)
{
    const double now = GameTime::RealSeconds();
    Defeat& last = State<LostFights>().last[dungeon];
    const bool isNew = last.strength <= 0 || now >= last.at + 1;
    const PlayerController* hero = State<PlayerValues>().playerController.Get();
    const int stage = StageUtils::GetCurrentStageHighLevel(), before = last.stage == stage ? last.deaths : 0;
    last = { PlayerStatUtils::CombatPoint.ComputeValue(), now, stage, before + (isNew && hero && hero->GetIsDeath()) };
    return isNew;
}

void Defeats::RememberLast()
{
    Defeat& last = State<LostFights>().last[nullptr];
    if (last.strength > 0)
        return;
    Remember(nullptr);
    last.at -= rest;
}

bool Defeats::IsStrongerSince(const MetaContentsInfo* dungeon, double clearly)
{
    const auto& fights = State<LostFights>().last;
    const auto last = fights.find(dungeon);
    return last == fights.end() || PlayerStatUtils::CombatPoint.ComputeValue() >= last->second.strength * clearly;
}

bool Defeats::IsReadyAgain(const MetaContentsInfo* dungeon)
{
    return IsStrongerSince(dungeon, 1.05) || GameTime::RealSeconds() >= State<LostFights>().last[dungeon].at + rest;
}

bool Defeats::IsBossNext() // not while he lies there: that defeat isn't known yet
{
    const EnemyGenerator* enemies = StageManager::Instance()->CurEnemyGenerator();
    return PlayerUtils::IsOnRoad() && !GlobalValueUtils::IsStageBreak() && !(enemies && enemies->Boss()) && IsReadyAgain(nullptr);
}
bool Defeats::IsBossWeak() { return IsBossAhead() && IsStrongerSince(nullptr, 2); }
bool Defeats::IsBossAhead() { return State<LostFights>().last[nullptr].stage == StageUtils::GetCurrentStageHighLevel(); }
int Defeats::CountDeathsBeforeBoss() { return IsBossAhead() ? State<LostFights>().last[nullptr].deaths : 0; }
