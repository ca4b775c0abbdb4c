#include "quests/Advice.h"
#include "data/GlobalValueUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "player/PlayerUtils.h"
#include "quests/Defeats.h"
#include "quests/Gains.h"
#include "quests/GuideQuestUtils.h"
#include "quests/Rounds.h"
#include "quests/TutorialDialogPopup.h"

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

static bool IsHere(const GuideStep& step) // and no window of that page is open, which has something of its own
{
    const PopupManager& popups = *PopupManager::Instance();
    return popups.IsPageOpen() ? popups.IsOnPopup(step.popup) && !popups.IsInWindowOf(step.popup) : step.popup.empty();
}

static constexpr GuideStep wayBack{ .isWayBack = true }, boss{ .quest = GuideQuestType::clickOvercome, .title = "guideQuest_clickOvercome" };

static std::optional<GuideStep> FindNext(const MetaGuideQuestInfo& quest)
{
    const std::string_view news = TutorialDialogPopup::FindNews(); // also on a page: it may be the one
    const bool isDone = GuideQuestUtils::CanReceiveGuideQuestReward(&quest), isOnPage = PopupManager::Instance()->IsPageOpen();
    const bool isBossNext = Defeats::IsBossNext(), isBossWeak = isBossNext && Defeats::IsBossWeak();
    if (!isOnPage) {
        Ways::EndVisit();
        if (isDone) // first he takes the reward
            return {};
        if (isBossWeak)
            return boss;
        if (RedDotUtils::GetValue(RedDotUtils::MISSION_ANY))
            return {};
    }
    const auto ofQuest = FindStepOfQuest(quest);
    if (ofQuest && IsHere(*ofQuest))
        return ofQuest;
    if (const auto asked = Rounds::FindAsked(); asked && PopupManager::Instance()->IsOnPage(asked->popup))
        return asked;
    const bool isExpected = isDone || isBossWeak; // at the fight
    constexpr int lessons = 17;                   // the first quests each teach one touch: nothing else comes before their reward
    if (const auto rest = isDone && quest.id <= lessons ? std::nullopt : Ways::FindRest(isExpected))
        return rest;
    if (isExpected)
        return wayBack;
    if (PlayerUtils::IsOnRoad() && GlobalValueUtils::IsStageBreak() && Defeats::IsBossAhead()) // he has set out again to the one who had beaten him
        return isOnPage ? std::optional(wayBack) : std::nullopt;
    if (const Advised best = news.empty() ? Advised() : Ways::FindBest(news); best.gain > 1)
        return best.step;
    if (ofQuest)
        return ofQuest;
    if (const auto leap = PromotionMissionUtils::IsRankWaiting() ? Ways::FindFree(1.5) : std::nullopt) // a new rank
        return leap;
    if (const auto next = Rounds::FindNext(isBossNext))
        return next;
    return isBossNext ? std::optional(boss) : isOnPage && Ways::IsOnOne() ? std::optional(wayBack) : std::nullopt;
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

std::optional<GuideStep> Advice::Ask()
{
    Ways::LookAnew();
    const Advised best = Ways::FindBest({}, Ways::Goods::Last);
    if (best.gain <= Gains::little)
        if (const auto next = FindNextStep(); next && !next->isWayBack)
            return next;
    if (best.gain == 1)
        return {};
    Rounds::Begin(best.step);
    return best.step;
}
