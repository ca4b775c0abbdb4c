#include "quests/Advice.h"
#include "battle/EnemyGenerator.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "data/GlobalValueUtils.h"
#include "engine/Context.h"
#include "equipment/ArtifactUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "player/PlayerUtils.h"
#include "quests/Defeats.h"
#include "quests/GuideQuestUtils.h"
#include <algorithm>
#include <utility>

// --- a round ----------------------------------------------------------------------------------------------------------

// These limits are tuned with tools/content/newcomer.py. All are seconds, but for `fightForPages`.
static constexpr double slowStage = 20;      // for one stage, where others need ten: then a round begins before a boss has stopped him
static constexpr double silence = 150;       // from the beginning of one round to that of the next, while he is slow
static constexpr double fightForPages = 4.2; // for each second before pages he sees so many of the fight before the next round: he came for it
static constexpr double longRound = 60;      // a round leads him from page to page for so long, then he only ends the tab where he is
static constexpr double shortRound = 25;     // the same when it begins although he hasn't seen that much of the fight yet
static constexpr double firstRound = 180;    // the same for who has come back: all of it has lain there while he was away
static constexpr double muchUnused = 400;    // something has lain ready for so long: a round begins, whether he gets on or not, and whatever he has seen of the fight
static constexpr double betweenThose = 180;  // from the beginning of any round to that of such a one: the last may not have come to all
static constexpr double patience = 60;       // before the pointer without a page: he hasn't followed, so he doesn't want to, and the round ends

namespace {
struct Round {
    bool isUnderWay = false;
    double longest = longRound; // seconds before pages
    const GuideStep* present = nullptr;
    bool isDue = false; // the next, for he was beaten since

    int stage = 0; // the highest
    double sinceBegin = 0, sincePage = 0, beforePages = 0, atStage = 0, atLastStage = 0, unseenFight = 0; // seconds
    double unheeded = 0; // of them the pointer led him on since the last page, and he watched the fight
};
}

static void BeginRound(double longest)
{
    Round& round = State<Round>();
    round.isUnderWay = true;
    round.longest = longest;
    round.present = nullptr;
    round.sinceBegin = round.sincePage = round.unheeded = 0;
    round.isDue = false;
    ArtifactUtils::RefreshCombatPoints(); // he has become another since he looked at them
}

static bool HasTimeForMore() { return State<Round>().beforePages < State<Round>().longest; }

// On a page he ends what he is at: first that tab, then the others.
static const GuideStep* FindStepHere()
{
    const Round& round = State<Round>();
    const GuideStep* next = round.present && PopupManager::Instance()->IsOnPopup(round.present->popup) ? Ways::FindOnTab(*round.present) : nullptr;
    if (!next && HasTimeForMore())
        next = Ways::FindHere();
    return next && round.isUnderWay && Ways::IsFight(*next) ? nullptr : next; // a fight waits for its turn
}

static bool IsLedOn() { return State<Round>().isUnderWay && HasTimeForMore(); }

// From there he goes to the next one.
static const GuideStep* FindStepOfRound() { return IsLedOn() ? Ways::FindMostUnused().step : nullptr; }

// Whoever has won in a dungeon is led back to what has lain there for a while.
static const GuideStep* FindStepBack()
{
    const auto [step, seconds] = IsLedOn() ? Ways::FindMostUnused() : Ways::Unused();
    return seconds > silence && !Ways::IsFight(*step) ? step : nullptr;
}

// None: the quest is done, or it asks for a stronger hero or for time.
static std::optional<GuideStep> FindStepOfQuest()
{
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    if (!quest || GuideQuestUtils::CanReceiveGuideQuestReward(quest) || !Ways::CanServe(*quest))
        return {};
    if (const GuideStep* way = Ways::FindFor(quest->questType)) // it knows the tab: there are more of them than links
        return *way;
    const GuideQuestLinkInfo& link = GuideQuestUtils::GetLink(*quest);
    return GuideStep{ link.popup, link.tab, link.subTab, quest->questType };
}

static void CountSteps()
{
    Round& round = State<Round>();
    const GuideStep* here = FindStepHere();
    const GuideStep* next = here ? here : FindStepOfRound();
    round.isUnderWay = round.isUnderWay && next;
    round.present = next;
}

void Advice::RememberDefeat(const MetaContentsInfo* dungeon)
{
    if (!Defeats::Remember(dungeon) || dungeon)
        return;
    State<Round>().isDue = true;
    if (State<Round>().unseenFight <= 0)
        BeginRound(longRound);
}

static bool IsBeforeBoss()
{
    const EnemyGenerator* enemies = StageManager::Instance()->CurEnemyGenerator();
    return enemies && enemies->Boss();
}

// A quest's or a mission's: until he takes it, the pointer stays away from the fight.
static bool IsRewardWaiting()
{
    return RedDotUtils::GetValue(RedDotUtils::MISSION_ANY) || GuideQuestUtils::CanReceiveGuideQuestReward(GuideQuestUtils::GetCurrentQuestInfo());
}

// He has set out again to the boss who had beaten him: until that is decided, no dungeon calls him away and no round ends.
static bool IsTryingAgain() { return GlobalValueUtils::IsStageBreak() && Defeats::IsBossAhead(); }

static bool IsRoundDue()
{
    const Round& round = State<Round>();
    if (IsBeforeBoss() || IsRewardWaiting() || FindStepOfQuest())
        return false;
    const bool isSlow = round.sinceBegin > silence && std::max(round.atLastStage, round.atStage) > slowStage;
    const bool hasSeenFight = round.unseenFight <= 0;
    return (hasSeenFight && (round.isDue || isSlow) && PlayerUtils::IsOnRoad())
        || (!round.isUnderWay && round.beforePages <= 0 && round.sinceBegin > betweenThose && Ways::FindMostUnused().seconds > muchUnused);
}

void Advice::CountTime(double seconds)
{
    Round& round = State<Round>();
    const int stage = StageUtils::GetCurrentStageHighLevel(), before = std::exchange(round.stage, stage);
    if (stage != before)
        round.atLastStage = std::exchange(round.atStage, 0);
    round.atStage += seconds;
    round.sinceBegin += seconds;
    const bool isOnRoad = PlayerUtils::IsOnRoad(), isPageOpen = isOnRoad && PopupManager::Instance()->IsPageOpen();
    if (isOnRoad)
        round.sincePage = isPageOpen ? 0 : round.sincePage + seconds;
    const bool isPointerOut = isOnRoad && round.isUnderWay && !IsRewardWaiting() && !IsTryingAgain() && !FindStepOfQuest();
    round.unheeded = isPageOpen ? 0 : round.unheeded + (isPointerOut ? seconds : 0);
    round.beforePages = isPageOpen ? round.beforePages + seconds : isOnRoad && round.sincePage < 5 ? round.beforePages : 0; // he may be on his way to the next
    round.unseenFight = std::clamp(round.unseenFight + (isPageOpen ? fightForPages : -1) * seconds, 0.0, fightForPages * longRound); // he may have looked about by himself
    if (!round.isUnderWay && round.beforePages <= 0)
        round.longest = longRound;
    Ways::CountTime(seconds);
    if (round.isUnderWay && round.unheeded >= patience) {
        round.isUnderWay = false;
        Ways::ForgetTime();
    }

    const bool isBack = before == 0 && stage > 1; // the game has just started, and it isn't his first time
    if (isBack || IsRoundDue())
        BeginRound(isBack ? firstRound : round.unseenFight > 0 ? shortRound : longRound);
    if (isOnRoad)
        CountSteps();
}

// --- the next step ----------------------------------------------------------------------------------------------------

// Where no touch serves the quest. The boss who had beaten him comes first; who gets on is left alone.
static std::optional<GuideStep> FindWayOn()
{
    const bool liesBeforeBoss = StageManager::Instance()->IsOver() && IsBeforeBoss(); // that defeat isn't known yet
    if (!GlobalValueUtils::IsStageBreak() && !liesBeforeBoss && Defeats::IsReadyAgain(nullptr))
        return GuideStep{ .quest = GuideQuestType::clickOvercome, .title = "guideQuest_clickOvercome" };
    const GuideStep *big = Ways::FindBig(), *next = FindStepOfRound();
    const bool isThere = next && PopupManager::Instance()->IsOnPopup(next->popup); // before the dungeons, whose boxes would call him away after each
    if (next && Ways::IsFight(*next) && !isThere && IsTryingAgain())
        next = nullptr;
    const GuideStep* step = big && !isThere ? big : next; // three taps, and he sees it in the next fight: that doesn't wait for a round
    return step ? std::optional(*step) : std::nullopt;
}

std::optional<GuideStep> Advice::FindNextStep()
{
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    if (!quest || !quest->isFocus)
        return {};
    const auto ofQuest = FindStepOfQuest();
    if (!PlayerUtils::IsOnRoad()) {
        const bool isFighting = !PopupManager::Instance()->IsPageOpen(); // until the window that ends it has come
        const GuideStep* back = isFighting || ofQuest ? nullptr : FindStepBack();
        return back ? std::optional(*back) : std::nullopt;
    }
    const bool isOnRound = IsLedOn() && PopupManager::Instance()->IsPageOpen(); // he ends it first, or he would soon be led to the same pages again
    if (GuideQuestUtils::CanReceiveGuideQuestReward(quest) && !isOnRound)
        return {};
    if (ofQuest && PopupManager::Instance()->IsOnPopup(ofQuest->popup))
        return ofQuest;
    if (const GuideStep* here = FindStepHere())
        return *here;
    return ofQuest ? ofQuest : FindWayOn();
}

std::optional<GuideStep> Advice::FindBest()
{
    if (const auto next = FindNextStep(); next && *next->title)
        return next;
    const GuideStep* big = Ways::FindBig(); // beaten in a dungeon, he hasn't heard of it yet
    const GuideStep* best = big ? big : Ways::FindBest();
    return best ? std::optional(*best) : std::nullopt;
}
