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
#include "quests/Gains.h"
#include "quests/Ways.h"
#include <map>

namespace {
struct Defeat {
    double strength = 0, at = 0; // at: in real seconds
    int stage = 0, deaths = 0;   // the highest then, and how often he has died there
    double blessings = 1;        // which may have helped him then, and have ended since
    bool isUntold = false;       // it was before he came: the boss may be weak by now, which costs him half a minute to try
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
    const int stage = StageUtils::GetCurrentStageHighLevel(), before = last.stage == stage ? last.deaths : 0;
    last = { PlayerStatUtils::CombatPoint.ComputeValue(), now, stage, before + (isNew && IsLying()) };
    return isNew;
}

void Defeats::Forget(const MetaContentsInfo& dungeon) { State<LostFights>().last.erase(&dungeon); }

void Defeats::RememberLast()
{
    Defeat& last = State<LostFights>().last[nullptr];
    if (last.strength > 0)
        return;
    Remember(nullptr);
    last.strength /= clearly; // he may try at once: nobody knows any more how strong he was
    last.blessings = Gains::WatchAdverts({});
    last.isUntold = true;
}

bool Defeats::IsLying()
{
    const PlayerController* hero = State<PlayerValues>().playerController.Get();
    return hero && hero->GetIsDeath();
}

bool Defeats::IsStrongerSince(const MetaContentsInfo* dungeon, double times)
{
    const auto& fights = State<LostFights>().last;
    const auto last = fights.find(dungeon);
    return last == fights.end() || PlayerStatUtils::CombatPoint.ComputeValue() >= last->second.strength * times;
}

static bool IsTimeForLuck()
{
    constexpr double rest = 300;
    return GameTime::RealSeconds() - State<LostFights>().last[nullptr].at >= rest;
}

bool Defeats::IsBossNext() // not while he lies there: that defeat isn't known yet
{
    const EnemyGenerator* enemies = StageManager::Instance()->CurEnemyGenerator();
    return PlayerUtils::IsOnRoad() && !GlobalValueUtils::IsStageBreak() && !(enemies && enemies->Boss()) && (IsStrongerSince(nullptr) || IsTimeForLuck());
}
bool Defeats::IsBossWeak()
{
    // Of 17 such tries in grown players' days 15 succeeded, however much of the boss had been left before.
    constexpr double surely = 1.2, easily = 1.6, afterNight = 2, waiting = 1.2;
    const Defeat& last = State<LostFights>().last[nullptr];
    if (!IsBossAhead() || !IsStrongerSince(nullptr, (last.isUntold ? 1 : surely) * last.blessings))
        return false;
    return IsStrongerSince(nullptr, (last.isUntold ? afterNight : easily) * last.blessings) || Ways::GainOfUsing() < waiting; // else he first uses what he has
}
bool Defeats::IsBossAhead() { return State<LostFights>().last[nullptr].stage == StageUtils::GetCurrentStageHighLevel(); }
int Defeats::CountDeathsBeforeBoss() { return IsBossAhead() ? State<LostFights>().last[nullptr].deaths : 0; }
