#include "quests/Rounds.h"
#include "data/GlobalValueUtils.h"
#include "engine/Context.h"
#include "equipment/ArtifactUtils.h"
#include "framework/PopupManager.h"
#include "player/PlayerUtils.h"
#include "quests/Advice.h"
#include "quests/Defeats.h"
#include "quests/Gains.h"
#include "quests/GuideQuestUtils.h"
#include "quests/NextDungeon.h"

// In seconds.
namespace Times {
// How long he watches the fight before something calls him: what doubles his strength, what costs nothing, what brings little.
// For half of a doubling it's twice as long, and what costs nothing calls sooner if it makes him half as strong again.
static constexpr double toDouble = 290, toLeap = 30, toFree = 220, toLittle = 900;
// How long he is led then: on pages, on pages since he came, and while the pointer stands at the fight and he doesn't follow.
static constexpr double onPages = 40, onFirstPages = 2400, unheeded = 120;
static constexpr double alone = 400;    // that he has to himself if he never followed
static constexpr double patience = 290; // that gifts have with quests
}

namespace {
struct Round {
    bool isUnderWay = false, isFollowed = false;
    double seconds = 1000;    // that it has led him, or that he has watched. Who has just come is led at once
    double unheeded = 0;      // of these, that it has stood at the fight since his last page
    double least = Ways::any; // gain that is worth going on for
    bool isFirst = true;      // since he came: much has gathered meanwhile
    bool isHelp = false;      // after a defeat: he wants to win
    bool isPressing = false;  // it makes him so much stronger that quests wait for it
    GuideStep asked;          // what helped most when he asked for it
    bool isThere = false;     // he has come to that
    std::string_view heading; // the page that the pointer shows at the fight: until he is there nothing else takes its place
};
}

namespace {
struct Gifts {
    double waiting = 0; // seconds, while quests follow each other
};
}
static std::optional<GuideStep> FindGift()
{
    if (const auto gift = Ways::FindFree(Gains::some))
        return gift;
    if (const auto gift = Ways::FindFree(Gains::little, { "EventsPopup", "InventoryPopup" }))
        return gift;
    const Advised keys = Ways::FindBest("ContentsPopup", Ways::Order::OfRound, Gains::much);
    return keys.gain > 1 ? std::optional(keys.step) : std::nullopt;
}

// Of what brings so much.
static Advised FindBest(double least)
{
    const Round& round = State<Round>();
    const Ways::Order ofDay = round.isHelp && Defeats::IsBossAhead() ? Ways::Order::OfDefeat : Ways::Order::OfDay;
    const Ways::Order order = round.isFirst ? ofDay : Ways::Order::OfRound;
    for (const std::string_view page : { round.asked.popup, round.heading })
        if (const Advised there = page.empty() ? Advised() : Ways::FindBest(page, order, least); there.gain > 1)
            return there;
    return Ways::FindBest({}, order, least);
}

std::optional<GuideStep> Rounds::FindNext(bool isBossNext)
{
    const double waiting = GuideQuestUtils::AreQuestsClose() ? Ways::leap : 1.2;                              // more comes soon
    const bool isStronger = isBossNext && Defeats::IsStrongerSince(nullptr) && Ways::GainOfUsing() < waiting; // else first he uses all that he has
    const double beforeBoss = isStronger ? 1.2 : Gains::little, onRound = isStronger ? 1.1 : Gains::little;   // for less he tries the boss first
    const Round& round = State<Round>();
    if (!round.isUnderWay && !isBossNext)
        return {};
    if (round.isUnderWay && round.isFirst) { // who has come back takes his goods before that, and has keys for a quarter of an hour
        const Advised next = FindBest(Gains::little);
        const bool isRich = (next.bringsGoods ? next.gain : Ways::GainOfUsing()) >= Gains::some;
        const bool isFight = Ways::IsFight(next.step), isAfterBoss = isBossNext && (isFight || !isRich);
        return next.gain > 1 && !isAfterBoss && !Ways::IsAfterRoad(next) ? std::optional(next.step) : std::nullopt;
    }
    const Advised best = FindBest(!round.isUnderWay ? beforeBoss : round.isPressing ? Gains::much : std::max(round.least, isBossNext ? onRound : Ways::any));
    const bool isAfterBoss = isBossNext && Ways::IsFight(best.step); // which takes minutes, a try half of one
    return best.gain > 1 && !isAfterBoss ? std::optional(best.step) : std::nullopt;
}

std::optional<GuideStep> Rounds::FindAsked(bool isExpected)
{
    const Round& round = State<Round>();
    const auto next = FindNext(false);
    if (!next || next->popup != round.asked.popup)
        return {};
    return round.isThere ? Ways::FindRest(isExpected) : Ways::IsOfUse(round.asked) ? round.asked : next; // the tab that he was told
}

// Who has just come goes through all that has gathered.
void Rounds::Begin(const GuideStep& asked)
{
    constexpr double share = 1.0 / 2; // of what has called him
    const Round last = State<Round>();
    State<Round>() = {
        .isUnderWay = true, .seconds = 0, .isFirst = last.isFirst, .isHelp = last.isHelp, .isPressing = Ways::GainOfUsing() >= Ways::clearly, .asked = asked
    };
    State<Round>().least = last.isFirst ? Ways::any : std::min(1 + (FindBest(Ways::any).gain - 1) * share, Gains::much); // that is never left
    ArtifactUtils::RefreshCombatPoints(); // he has become another since he looked at them
}

std::optional<GuideStep> Rounds::FindPressing(bool isBossNext)
{
    const bool isGreeting = GuideQuestUtils::IsAskedFor(GuideQuestType::useChat) && GuideQuestUtils::AreQuestsClose();
    if (isGreeting && !State<Round>().isHelp) // it takes him seconds, and more opens
        return {};
    if (State<Round>().isFirst && !GuideQuestUtils::AreQuestsClose()) // who has come back goes through all in its order
        return FindNext(isBossNext);
    if (const auto ready = Ways::FindFree(Gains::much, { "EquipmentPopup", "CharacterTrainingPopup" })) // as gifts that he has just bought
        return ready;
    if (const auto next = State<Round>().isPressing ? FindNext(isBossNext) : std::nullopt)
        return next;
    constexpr double tempting = 1.3; // also for diamonds
    if (const Advised drawn = Ways::FindBest("ShopPopup", Ways::Order::OfRound, tempting); drawn.isSummon)
        return Ways::FindBeforeFight(Gains::much).value_or(drawn.step); // what he has already may help more
    constexpr double onTheWay = 1.35;                                   // he is on pages anyway
    if (const auto use = PopupManager::Instance()->IsPageOpen() ? Ways::FindBeforeFight(onTheWay) : std::nullopt)
        return use;
    if (const auto chests = Ways::FindFree(tempting, { "InventoryPopup" }))
        return chests;
    if (State<Gifts>().waiting >= Times::patience)
        if (const auto gift = FindGift())
            return gift;
    if (const Advised pages = Ways::FindBest("TacticsPopup", Ways::Order::OfRound, Gains::much); pages.gain > 1) // what he has just won he also wants to use
        return pages.step;
    return {};
}

static bool IsTime()
{
    const Round& round = State<Round>();
    constexpr double atOnce = 30, soon = 15; // so many times quicker once quests take days
    const bool isBusy = GuideQuestUtils::AreQuestsClose();
    const double seconds = round.seconds * (isBusy ? 1 : atOnce), forLittle = round.seconds * (isBusy ? 1 : soon);
    const double gain = round.isUnderWay || Defeats::IsAtBoss() ? 1 : Ways::GetGainOfAll();
    if (gain < (isBusy ? Gains::little : Ways::any))
        return false;
    return (gain - 1) * seconds >= Times::toDouble || forLittle >= Times::toLittle || (seconds >= Times::toFree && Ways::FindFree(Gains::much))
        || (seconds >= Times::toLeap && (Ways::FindFree(Ways::leap) || Ways::GainOfUsing() >= Ways::clearly));
}

void Rounds::HelpHimUp()
{
    Ways::LookAnew();
    if (!State<Round>().isUnderWay && Ways::GetGainOfAll() >= Gains::much)
        Begin();
    constexpr double pressing = 1.3; // with quests that go on meanwhile he would fall again and again
    State<Round>().isHelp = true;
    State<Round>().isPressing |= State<Round>().isUnderWay && Ways::GainOfUsing() >= pressing;
}

void Rounds::RememberDefeat(const MetaContentsInfo* dungeon)
{
    const bool isNew = Defeats::Remember(dungeon);
    if (!dungeon && isNew)
        HelpHimUp();
}

void Rounds::CountTime(double seconds)
{
    Ways::LookAnew();
    Defeats::FollowRoad();
    Round& round = State<Round>();
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    round.isFirst &= !quest || quest->id > 1; // not for a newcomer
    if (round.isFirst && PlayerUtils::IsOnRoad() && !GlobalValueUtils::IsStageBreak())
        Defeats::RememberLast();
    if (round.isFollowed && !PopupManager::Instance()->IsPageOpen()) // he has been there, or fights in that dungeon
        round.asked = {}, round.isThere = false;
    const bool isGiftWaiting = GuideQuestUtils::AreQuestsClose() && FindGift();
    State<Gifts>().waiting = isGiftWaiting ? State<Gifts>().waiting + seconds : 0;
    const Advised best = FindBest(round.least);
    if (IsTime())
        return Begin();
    const Advised big = FindBest(Gains::much);
    round.isPressing |= round.isUnderWay && Ways::GainOfUsing() >= Ways::clearly; // it may have gathered while quests followed each other
    round.isPressing &= big.gain > 1 && !Ways::IsFight(big.step);
    const bool isOnPage = PopupManager::Instance()->IsPageOpen(), isOver = best.gain == 1;
    if (isOnPage)
        Ways::FollowVisit();
    round.heading = isOnPage || !round.isUnderWay ? std::string_view() : best.step.popup;
    round.isFollowed |= isOnPage;
    if (isOnPage) // he is busy again
        round.seconds = std::max(round.seconds, 0.0);
    round.isThere |= !round.asked.popup.empty() && Ways::IsOn(round.asked);
    const bool isAtQuest = !round.isPressing && quest && (GuideQuestUtils::CanReceiveGuideQuestReward(quest) || Ways::CanServe(*quest));
    if (!round.isUnderWay || (isOnPage ? !isAtQuest : Advice::FindNextStep() == best.step)) // not while something else comes first
        round.seconds += seconds, round.unheeded = isOnPage ? 0 : round.unheeded + seconds;
    const double onPages = round.isFirst ? Times::onFirstPages : Times::onPages;
    const bool isEnough = isOnPage ? round.seconds >= onPages : round.unheeded >= Times::unheeded; // what he is looking at doesn't go out
    if (round.isUnderWay && (isOver || isEnough))
        round = { .seconds = isOver || round.isFollowed ? 0 : -Times::alone, .isFirst = false };
}
