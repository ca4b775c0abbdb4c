#include "quests/Advice.h"
#include "battle/EnemyGenerator.h"
#include "battle/StageManager.h"
#include "data/GlobalValueUtils.h"
#include "engine/Context.h"
#include "equipment/ArtifactUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "player/PlayerUtils.h"
#include "quests/Defeats.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialDialogPopup.h"

namespace {
// Either it leads him to what makes him stronger, or he watches the fight until that is worth it.
struct Round {
    bool isUnderWay = false, isFollowed = false;
    double seconds = 1000; // that it has led him, or that he has watched. Who has just come is led at once
};
}

// --- the next step ----------------------------------------------------------------------------------------------------

// None: the quest is done, or it asks for a stronger hero or for time.
static std::optional<GuideStep> FindStepOfQuest(const MetaGuideQuestInfo& quest)
{
    if (GuideQuestUtils::CanReceiveGuideQuestReward(&quest) || !Ways::CanServe(quest))
        return {};
    if (const auto way = Ways::FindFor(quest.questType)) // it knows the tab: there are more of them than links
        return way;
    const GuideQuestLinkInfo& link = GuideQuestUtils::GetLink(quest);
    return GuideStep{ link.popup, link.tab, link.subTab, quest.questType };
}

static bool IsBeforeBoss()
{
    const EnemyGenerator* enemies = StageManager::Instance()->CurEnemyGenerator();
    return enemies && enemies->Boss();
}

static std::optional<GuideStep> FindNext(const MetaGuideQuestInfo& quest)
{
    const std::string_view news = TutorialDialogPopup::FindNews(); // also on a page: it may be the one
    const bool isDone = GuideQuestUtils::CanReceiveGuideQuestReward(&quest);
    if (!PopupManager::Instance()->IsPageOpen() && (isDone || RedDotUtils::GetValue(RedDotUtils::MISSION_ANY))) // first he takes the reward
        return {};
    const auto ofQuest = FindStepOfQuest(quest);
    if (ofQuest && PopupManager::Instance()->IsOnPopup(ofQuest->popup))
        return ofQuest;
    if (const auto here = Ways::FindHere(isDone))
        return here;
    if (PopupManager::Instance()->IsOnPopup("AjitoPopup")) // it covers all other ways
        return GuideStep{ .isWayBack = true };
    if (isDone || Ways::HasKeysHere()) // he chooses where to use them
        return {};
    if (!news.empty())
        if (const Advised best = Ways::FindBest(news); best.gain > 1)
            return best.step;
    if (ofQuest)
        return ofQuest;
    const bool getsOn = GlobalValueUtils::IsStageBreak(), isOnRoad = PlayerUtils::IsOnRoad();
    if (isOnRoad && getsOn && Defeats::IsBossAhead()) // he has set out again to the one who had beaten him
        return {};
    const bool isBossNext = isOnRoad && !getsOn && !IsBeforeBoss() && Defeats::IsReadyAgain(nullptr); // not while he lies there: that defeat isn't known yet
    const bool isLed = State<Round>().isUnderWay, isTwiceAsStrong = Defeats::IsStrongerSince(nullptr, 2);
    const double decisive = !isBossNext ? 1 : isTwiceAsStrong ? 2 : isLed ? 1 : 1.2; // for the fight with him
    if (isLed || isBossNext)
        if (const Advised best = Ways::FindBest(); best.gain > decisive)
            return best.step;
    return isBossNext ? std::optional(GuideStep{ .quest = GuideQuestType::clickOvercome, .title = "guideQuest_clickOvercome" }) : std::nullopt;
}

std::optional<GuideStep> Advice::FindNextStep()
{
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    const bool isInDungeon = !PlayerUtils::IsOnRoad();
    if (!quest || !quest->isFocus || (isInDungeon && !PopupManager::Instance()->IsPageOpen())) // nothing calls him out of its fight
        return {};
    const auto step = FindNext(*quest);
    return isInDungeon && step && Ways::IsFight(*step) ? std::nullopt : step; // the window that ends one offers the next
}

// --- rounds -----------------------------------------------------------------------------------------------------------

static void BeginRound()
{
    State<Round>() = { .isUnderWay = true, .seconds = 0 };
    ArtifactUtils::RefreshCombatPoints(); // he has become another since he looked at them
}

// Seconds of the fight after which he is led to what doubles his strength; twice as many to what makes him half as strong again.
static bool IsTimeFor(const Advised& best, double patience) { return !State<Round>().isUnderWay && (best.gain - 1) * State<Round>().seconds >= patience; }

std::optional<GuideStep> Advice::Ask()
{
    const Advised best = Ways::FindBest();
    if (best.gain == 1)
        return FindNextStep();
    BeginRound();
    return best.step;
}

void Advice::RememberDefeat(const MetaContentsInfo* dungeon)
{
    if (Defeats::Remember(dungeon) && !dungeon && IsTimeFor(Ways::FindBest(), 2))
        BeginRound();
}

void Advice::CountTime(double seconds)
{
    constexpr double longest = 50, alone = 400; // seconds that it leads him, and that he has to himself if he hasn't followed
    Round& round = State<Round>();
    const Advised best = Ways::FindBest();
    if (IsTimeFor(best, 45))
        return BeginRound();
    const bool isOnPage = PopupManager::Instance()->IsPageOpen();
    round.isFollowed |= isOnPage;
    if (round.isUnderWay && (best.gain == 1 || round.seconds >= longest))
        round = { .seconds = best.gain == 1 || round.isFollowed ? 0 : -alone };
    else if (!round.isUnderWay || isOnPage || FindNextStep() == best.step) // not while something else comes first
        round.seconds += seconds;
}
