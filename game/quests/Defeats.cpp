#include "quests/Defeats.h"
#include "battle/EnemyGenerator.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "data/GlobalValueUtils.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "engine/Task.h"
#include "framework/LocalUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "player/PlayerUtils.h"
#include "quests/Gains.h"
#include "quests/GuideQuestUtils.h"
#include "quests/Ways.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

namespace {
struct Defeat {
    double strength = 0, at = 0; // at: in real seconds
    int stage = 0;               // the highest then
    int deaths = 0;              // how often he has died there
    double blessings = 1;        // which may have helped him then, and have ended since
    double left = 0;             // of the boss's life; 0: there was none
    bool hasFallen = false;      // else time ran out
    bool isUntold = false;       // it was before he came: the boss may be weak by now, which costs him half a minute to try
};
struct LostFights {
    std::map<const MetaContentsInfo*, Defeat> last;
};
struct Road {
    int stage = 0;
    double passedAt = -1e9; // in real seconds
};
}

void Defeats::FollowRoad()
{
    const int stage = StageUtils::GetCurrentStageHighLevel(), before = std::exchange(State<Road>().stage, stage);
    if (before != 0 && before != stage)
        State<Road>().passedAt = GameTime::RealSeconds();
}
bool Defeats::IsRoadQuick()
{
    constexpr double quick = 20; // seconds for a stage
    return PlayerUtils::IsOnRoad() && GlobalValueUtils::IsStageBreak() && GameTime::RealSeconds() - State<Road>().passedAt < quick;
}

static const EnemyControllerBase* FindBoss()
{
    const EnemyGenerator* enemies = StageManager::Instance()->CurEnemyGenerator();
    return enemies ? enemies->Boss() : nullptr;
}

bool Defeats::Remember(const MetaContentsInfo* dungeon)
{
    const double now = GameTime::RealSeconds();
    Defeat& last = State<LostFights>().last[dungeon];
    const bool isNew = last.strength <= 0 || now >= last.at + 1;
    const int stage = StageUtils::GetCurrentStageHighLevel();
    const int deaths = last.stage == stage ? last.deaths : 0;
    const EnemyControllerBase* boss = FindBoss(); // gone once the page of the lost fight tells of him again
    const double left = boss && boss->maxHp > 0 ? boss->hp / boss->maxHp : !dungeon && last.stage == stage ? last.left : 0;
    const bool hasFallen = isNew ? IsLying() : last.hasFallen; // he stands again by then
    last = { PlayerStatUtils::CombatPoint.ComputeValue(), now, stage, deaths + (isNew && hasFallen), 1, left, hasFallen };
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

std::string Defeats::TellBoss(const MetaContentsInfo* dungeon)
{
    const Defeat& last = State<LostFights>().last[dungeon];
    return last.left > 0 ? Format(Text(last.hasFallen ? "contentsFail_fallen" : "contentsFail_timeOut"), std::ceil(last.left * 100)) : "";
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

bool Defeats::HasOutgrown(const MetaContentsInfo& dungeon, double times)
{
    return State<LostFights>().last.contains(&dungeon) && IsStrongerSince(&dungeon, times);
}

static bool IsTimeForLuck(bool wasClose)
{
    const Defeat& last = State<LostFights>().last[nullptr];
    const bool hasSlidBack = StageUtils::GetCurrentStageLevel() < StageUtils::GetCurrentStageHighLevel(); // further than where he had stood
    const double rest = hasSlidBack ? 60.0 * std::max(1, last.deaths * last.deaths) : wasClose || !GuideQuestUtils::AreQuestsClose() ? 300 : 1200;
    return GameTime::RealSeconds() - last.at >= rest;
}

bool Defeats::IsBossNext() // not while he lies there: that defeat isn't known yet
{
    constexpr double close = 0.3, surely = 1.2;
    const bool wasClose = State<LostFights>().last[nullptr].left <= close;
    return PlayerUtils::IsOnRoad() && !GlobalValueUtils::IsStageBreak() && !FindBoss()
        && (IsStrongerSince(nullptr, wasClose ? clearly : surely) || (IsTimeForLuck(wasClose) && Ways::GainOfUsing() < Ways::clearly));
}
bool Defeats::IsBossWeak()
{
    // Of 17 such tries in grown players' days 15 succeeded, however much of the boss had been left before.
    constexpr double surely = 1.2, easily = 1.3, waiting = 1.2;
    const Defeat& last = State<LostFights>().last[nullptr];
    const bool isRankNear = PromotionMissionUtils::IsRankWaiting() || PromotionMissionUtils::FindToTrain(); // which makes him twice as strong
    if (!IsBossAhead() || isRankNear || !IsStrongerSince(nullptr, (last.isUntold ? 1 : surely) * last.blessings))
        return false;
    return last.isUntold || IsStrongerSince(nullptr, easily * last.blessings) || Ways::GainOfUsing() < waiting; // else he first uses what he has
}
bool Defeats::IsAtBoss() { return PlayerUtils::IsOnRoad() && FindBoss(); }
bool Defeats::IsBossAhead() { return State<LostFights>().last[nullptr].stage == StageUtils::GetCurrentStageHighLevel(); }
int Defeats::CountDeathsBeforeBoss() { return IsBossAhead() ? State<LostFights>().last[nullptr].deaths : 0; }
