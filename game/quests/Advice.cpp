#include "quests/Advice.h"
#include "data/GlobalValueUtils.h"
#include "engine/Context.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "player/PlayerUtils.h"
#include "quests/Defeats.h"
#include "quests/Gains.h"
#include "quests/GuideQuestUtils.h"
#include "quests/Rounds.h"
#include "quests/TutorialDialogPopup.h"
#include <utility>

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

static bool IsHere(const GuideStep& step) // and no window lies over that page, which has something of its own
{
    const PopupManager& popups = *PopupManager::Instance();
    if (step.popup.empty()) // at the fight, or on a page that serves only quests, as the chat
        return !popups.IsPageOpen() || Ways::FindPage().empty();
    return popups.IsOnPopup(step.popup) && !popups.IsInWindowOf(step.popup) && !Ways::IsCovered(step.popup);
}

static constexpr GuideStep wayBack{ .isWayBack = true }, boss{ .quest = GuideQuestType::clickOvercome, .title = "guideQuest_clickOvercome" };

// Who has gone elsewhere since doesn't mind that it waits.
static bool IsCalledBack(const MetaGuideQuestInfo& quest)
{
    struct Reward {
        bool isWaiting = false;
        std::string_view page; // where he earned it
    };
    const bool isRewardWaiting = GuideQuestUtils::CanReceiveGuideQuestReward(&quest) && GuideQuestUtils::AreQuestsClose();
    Reward& reward = State<Reward>();
    const std::string_view page = Ways::FindPage();
    if (!std::exchange(reward.isWaiting, isRewardWaiting) && isRewardWaiting)
        reward.page = quest.isDungeon ? "ContentsPopup" : page; // which comes up again after a fight there
    return isRewardWaiting && reward.page == page;
}

static std::optional<GuideStep> FindNext(const MetaGuideQuestInfo& quest)
{
    const std::string_view news = TutorialDialogPopup::FindNews(); // also on a page: it may be the one
    const bool isDone = GuideQuestUtils::CanReceiveGuideQuestReward(&quest), isCalledBack = IsCalledBack(quest);
    const bool isOnPage = PopupManager::Instance()->IsPageOpen(), isBossNext = Defeats::IsBossNext(), isBossWeak = isBossNext && Defeats::IsBossWeak();
    const Advised told = news.empty() ? Advised() : Ways::FindBest(news);
    constexpr int lessons = 15; // the first quests each teach one touch: only what is a touch away comes before their reward
    static constexpr std::initializer_list<std::string_view> always{ "EventsPopup", "InventoryPopup", "AdBuffPopup" };
    const bool isAnyNext = !GuideQuestUtils::AreQuestsClose() || PromotionMissionUtils::IsRankWaiting();
    const auto leap = isAnyNext ? Ways::FindFree(Ways::leap) : Ways::FindFree(Ways::leap, always); // the boost, chests, blessings
    if (!isOnPage) {
        Ways::EndVisit();
        if (told.gain > 1 && MainUI_RightMenuPopup::IsSubMenuOpened()) // he is on his way there
            return told.step;
        if (isDone) // first he takes the reward, whose button has a frame of its own
            return {};
        if (isBossWeak)
            return boss;
        if (RedDotUtils::GetValue(RedDotUtils::MISSION_ANY) && told.gain == 1) // the same button, which says nothing of the quest until then
            return {};
    }
    const auto ofQuest = FindStepOfQuest(quest);
    if (ofQuest && isOnPage && IsHere(*ofQuest))
        return Ways::IsOn(*ofQuest) ? ofQuest : Ways::FindGift(Gains::much).value_or(*ofQuest); // before he leaves that tab
    if (leap && PopupManager::Instance()->IsOnPage(leap->popup))                                // also before what he has been told: it may have come since
        return leap;
    if (const auto asked = Rounds::FindAsked(isCalledBack); asked && PopupManager::Instance()->IsOnPage(asked->popup))
        return asked;
    const bool isExpected = isCalledBack || (isBossWeak && GuideQuestUtils::AreQuestsClose());
    if (const auto rest = isDone && quest.id <= lessons ? Ways::FindGift(Gains::much) : Ways::FindRest(isExpected))
        return rest;
    if (isDone || isBossWeak) // he is expected at the fight
        return wayBack;
    if (PlayerUtils::IsOnRoad() && GlobalValueUtils::IsStageBreak() && Defeats::IsBossAhead()) // he has set out again to the one who had beaten him
        return isOnPage ? std::optional(wayBack) : std::nullopt;
    if (leap || told.gain > 1)
        return leap.value_or(told.step);
    if (const auto pressing = quest.id > lessons ? Rounds::FindPressing(isBossNext) : quest.id > lessons / 2 ? Ways::FindBeforeFight() : std::nullopt)
        return pressing;
    if (const auto before = ofQuest && quest.isDungeon ? Ways::FindBeforeFight() : std::nullopt)
        return before;
    if (ofQuest && (quest.questType != GuideQuestType::useChat || GuideQuestUtils::AreQuestsClose())) // who doesn't like to be heard goes on
        return ofQuest;
    if (const auto next = Rounds::FindNext(isBossNext))
        return next;
    if (isBossNext || ofQuest)
        return isBossNext ? boss : ofQuest;
    return isOnPage && !Ways::FindPage().empty() ? std::optional(wayBack) : std::nullopt;
}

std::optional<GuideStep> Advice::FindNextStep()
{
    Ways::LookAnew();
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    const bool isInDungeon = !PlayerUtils::IsOnRoad();
    if (!quest || !quest->isFocus || ((isInDungeon || Defeats::IsLying()) && !PopupManager::Instance()->IsPageOpen())) // nothing calls him out of its fight
        return {};
    const auto step = FindNext(*quest);
    return isInDungeon && (!step || Ways::IsFight(*step)) ? wayBack : step; // where the window that ends one doesn't offer the next
}

std::optional<GuideStep> Advice::Ask()
{
    Ways::LookAnew();
    const Advised best = Ways::FindBest({}, Ways::Order::GoodsLast);
    const bool isLittle = best.gain <= Gains::some; // which wouldn't turn a fight
    const auto next = isLittle ? FindNextStep() : std::nullopt;
    if (next && !next->popup.empty() && !*Ways::FindReason(*next))
        return next; // of the quest, which may open more; a word in the chat doesn't help
    if (best.gain == 1 || (isLittle && (best.bringsGoods || Ways::IsFight(best.step))))
        return {};
    Rounds::Begin(best.step);
    return best.step;
}
