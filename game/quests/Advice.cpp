#include "quests/Advice.h"
#include "data/GlobalValueUtils.h"
#include "engine/Context.h"
#include "equipment/ArtifactUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "player/PlayerUtils.h"
#include "quests/Defeats.h"
#include "quests/Gains.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialDialogPopup.h"

// How long he watches the fight until he is called, and how long he is led then, in seconds.
namespace Times {
static constexpr double toDouble = 300; // until what doubles his strength calls him; twice as many for what makes him half as strong again
static constexpr double toFree = 45, toLittle = 900; // until what costs nothing does; until that does which brings little
static constexpr double onPages = 40, onFirstPages = 600, unheeded = 50;
static constexpr double alone = 400; // that he has to himself if he hasn't followed
}

namespace {
// Either it leads him to what makes him stronger, or he watches the fight until that is worth it.
struct Round {
    bool isUnderWay = false, isFollowed = false;
    double seconds = 1000; // that it has led him, or that he has watched. Who has just come is led at once
    double unheeded = 0;   // of these, that it has stood at the fight since his last page
    double least = 1;      // gain that is worth going on for
    bool isFirst = true;   // since he came: much has gathered meanwhile
    Ways::Goods goods = Ways::Goods::AsTheyHelp;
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

static Advised FindBest() { return Ways::FindBest({}, State<Round>().goods); }

static constexpr GuideStep wayBack{ .isWayBack = true }, boss{ .quest = GuideQuestType::clickOvercome, .title = "guideQuest_clickOvercome" };

static std::optional<GuideStep> FindNext(const MetaGuideQuestInfo& quest)
{
    const std::string_view news = TutorialDialogPopup::FindNews(); // also on a page: it may be the one
    const bool isDone = GuideQuestUtils::CanReceiveGuideQuestReward(&quest), isOnPage = PopupManager::Instance()->IsPageOpen();
    const bool isBossNext = Defeats::IsBossNext(), isBossWeak = isBossNext && Defeats::IsBossWeak();
    if (!isOnPage) {
        Ways::EndVisit();
        if (isDone || RedDotUtils::GetValue(RedDotUtils::MISSION_ANY)) // first he takes the reward
            return {};
        if (isBossWeak)
            return boss;
    }
    const auto ofQuest = FindStepOfQuest(quest);
    const auto isOn = [](std::string_view popup) { return PopupManager::Instance()->IsOnPopup(popup); };
    if (ofQuest && (isOnPage ? isOn(ofQuest->popup) : ofQuest->popup.empty())) // it is done here
        return ofQuest;
    const bool isExpected = isDone || isBossWeak; // at the fight
    constexpr int lessons = 17; // the first quests each teach one touch: nothing else comes before their reward
    if (const auto rest = isDone && quest.id <= lessons ? std::nullopt : Ways::FindRest(isExpected))
        return rest;
    if (isExpected || Ways::AreCovered())
        return wayBack;
    if (PlayerUtils::IsOnRoad() && GlobalValueUtils::IsStageBreak() && Defeats::IsBossAhead()) // he has set out again to the one who had beaten him
        return isOnPage ? std::optional(wayBack) : std::nullopt;
    if (const Advised best = news.empty() ? Advised() : Ways::FindBest(news); best.gain > 1)
        return best.step;
    if (const auto leap = Ways::FindFree(2)) // a new rank
        return leap;
    if (ofQuest)
        return ofQuest;
    constexpr double beforeBoss = 1.2; // for less he tries the boss first
    const Round& round = State<Round>();
    const Advised best = round.isUnderWay || isBossNext ? FindBest() : Advised();
    return best.gain > (round.isUnderWay ? round.least : beforeBoss) ? std::optional(best.step) : isBossNext ? std::optional(boss) : std::nullopt;
}

std::optional<GuideStep> Advice::FindNextStep()
{
    Ways::LookAnew();
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    const bool isInDungeon = !PlayerUtils::IsOnRoad();
    if (!quest || !quest->isFocus || (isInDungeon && !PopupManager::Instance()->IsPageOpen())) // nothing calls him out of its fight
        return {};
    const auto step = FindNext(*quest);
    return isInDungeon && (!step || Ways::IsFight(*step)) ? wayBack : step; // where the window that ends one doesn't offer the next
}

// --- rounds -----------------------------------------------------------------------------------------------------------

static void BeginRound(const Advised& first, Ways::Goods goods)
{
    constexpr double share = 1.0 / 6; // of what has called him
    const bool isFirst = State<Round>().isFirst;
    State<Round>() = { .isUnderWay = true, .seconds = 0, .least = isFirst ? Ways::any : 1 + (first.gain - 1) * share, .isFirst = isFirst, .goods = goods };
    ArtifactUtils::RefreshCombatPoints(); // he has become another since he looked at them
}
// Who has just come gathers first what he can use then.
static void BeginRound() { BeginRound(Ways::FindBest(), State<Round>().isFirst ? Ways::Goods::First : Ways::Goods::AsTheyHelp); }

static bool IsTimeFor(double toDouble)
{
    const Round& round = State<Round>();
    const double gain = round.isUnderWay ? 1 : Ways::GetGainOfAll();
    return gain >= Gains::little
        && ((gain - 1) * round.seconds >= toDouble
            || (round.seconds >= Times::toFree && Ways::FindFree(round.seconds >= Times::toLittle ? Gains::little : Gains::much)));
}

std::optional<GuideStep> Advice::Ask()
{
    Ways::LookAnew();
    const Advised best = Ways::FindBest({}, Ways::Goods::Last);
    if (best.gain == 1)
        return FindNextStep();
    BeginRound(best, Ways::Goods::Last);
    return best.step;
}

void Advice::HelpHimUp()
{
    Ways::LookAnew();
    if (IsTimeFor(1))
        BeginRound();
}

void Advice::RememberDefeat(const MetaContentsInfo* dungeon)
{
    if (Defeats::Remember(dungeon) && !dungeon)
        HelpHimUp();
}

void Advice::CountTime(double seconds)
{
    Ways::LookAnew();
    Round& round = State<Round>();
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    round.isFirst &= !quest || quest->id > 1; // not for a newcomer
    if (round.isFirst && PlayerUtils::IsOnRoad() && !GlobalValueUtils::IsStageBreak())
        Defeats::RememberLast();
    const Advised best = FindBest();
    if (IsTimeFor(Times::toDouble))
        return BeginRound();
    const bool isOnPage = PopupManager::Instance()->IsPageOpen(), isOver = best.gain <= round.least;
    round.isFollowed |= isOnPage;
    if (!round.isUnderWay || isOnPage || FindNextStep() == best.step) // not while something else comes first
        round.seconds += seconds, round.unheeded = isOnPage ? 0 : round.unheeded + seconds;
    const bool isEnough = isOnPage ? round.seconds >= (round.isFirst ? Times::onFirstPages : Times::onPages) : round.unheeded >= Times::unheeded; // what he is looking at doesn't go out
    if (round.isUnderWay && (isOver || isEnough))
        round = { .seconds = isOver || round.isFollowed ? 0 : -Times::alone, .isFirst = false };
}
