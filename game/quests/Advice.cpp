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

static constexpr double betweenRounds = 400, longestRound = 50; // seconds, tuned with tools/content/newcomer.py

namespace {
// Either it leads him to what lies unused, or he watches the fight until the next one.
struct Round {
    bool isUnderWay = false;
    double seconds = betweenRounds; // that it has led him, or since the last one. Who has just come is led at once
};
}

// --- the next step ----------------------------------------------------------------------------------------------------

// Nobody leaves a page for a mission's reward, nor for any on a round: he would soon be led to the same pages again.
static bool IsRewardFirst(const MetaGuideQuestInfo& quest)
{
    const bool isDone = GuideQuestUtils::CanReceiveGuideQuestReward(&quest);
    if (PopupManager::Instance()->IsPageOpen())
        return isDone && !State<Round>().isUnderWay;
    return isDone || RedDotUtils::GetValue(RedDotUtils::MISSION_ANY);
}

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
    if (IsRewardFirst(quest))
        return {};
    const auto ofQuest = FindStepOfQuest(quest);
    if (ofQuest && PopupManager::Instance()->IsOnPopup(ofQuest->popup))
        return ofQuest;
    if (const auto here = Ways::FindHere())
        return here;
    if (Ways::HasKeysHere()) // he chooses where to use them
        return {};
    if (ofQuest)
        return ofQuest;
    if (PlayerUtils::IsOnRoad()) {
        const bool getsOn = GlobalValueUtils::IsStageBreak();
        if (getsOn && Defeats::IsBossAhead()) // he has set out again to the one who had beaten him
            return {};
        if (!getsOn && !IsBeforeBoss() && Defeats::IsReadyAgain(nullptr)) // not while he lies there: that defeat isn't known yet
            return GuideStep{ .quest = GuideQuestType::clickOvercome, .title = "guideQuest_clickOvercome" };
    }
    const auto big = Ways::FindBig();
    return big || !State<Round>().isUnderWay ? big : Ways::FindMostUnused();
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

std::optional<GuideStep> Advice::FindBest()
{
    const auto next = FindNextStep();
    return next && *next->title ? next : Ways::FindBest();
}

// --- rounds -----------------------------------------------------------------------------------------------------------

static void BeginRound()
{
    State<Round>() = { .isUnderWay = true, .seconds = 0 };
    ArtifactUtils::RefreshCombatPoints(); // he has become another since he looked at them
}

void Advice::RememberDefeat(const MetaContentsInfo* dungeon)
{
    const Round& round = State<Round>();
    const bool hasSeenFight = !round.isUnderWay && round.seconds >= 2 * longestRound;
    if (Defeats::Remember(dungeon) && !dungeon && hasSeenFight)
        BeginRound();
}

void Advice::CountTime(double seconds)
{
    Ways::CountTime(seconds);
    Round& round = State<Round>();
    if (!round.isUnderWay) {
        round.seconds += seconds;
        if (round.seconds >= betweenRounds)
            BeginRound();
    } else if (const auto unused = Ways::FindMostUnused(); !unused || round.seconds >= longestRound)
        round = { .isUnderWay = false, .seconds = 0 };
    else if (PopupManager::Instance()->IsPageOpen() || FindNextStep() == unused) // not while something else comes first
        round.seconds += seconds;
}
