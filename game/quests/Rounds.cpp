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

// In seconds.
namespace Times {
// How long he watches the fight before something calls him: what doubles his strength, what costs nothing, what costs nothing and brings little.
// For half of a doubling it's twice as long.
static constexpr double toDouble = 300, toFree = 45, toLittle = 900;
// How long he is led then: on pages, on pages since he came, and while the pointer stands at the fight and he doesn't follow.
static constexpr double onPages = 40, onFirstPages = 600, unheeded = 50;
static constexpr double alone = 400; // that he has to himself if he never followed
}

namespace {
struct Round {
    bool isUnderWay = false, isFollowed = false;
    double seconds = 1000; // that it has led him, or that he has watched. Who has just come is led at once
    double unheeded = 0;   // of these, that it has stood at the fight since his last page
    double least = 1;      // gain that is worth going on for
    bool isFirst = true;   // since he came: much has gathered meanwhile
    Ways::Goods goods = Ways::Goods::AsTheyHelp;
};
}

static Advised FindBest() { return Ways::FindBest({}, State<Round>().goods); }

std::optional<GuideStep> Rounds::FindNext(bool isBossNext)
{
    constexpr double beforeBoss = 1.2; // for less he tries the boss first
    const Round& round = State<Round>();
    const Advised best = round.isUnderWay || isBossNext ? FindBest() : Advised();
    return best.gain > (round.isUnderWay ? round.least : beforeBoss) ? std::optional(best.step) : std::nullopt;
}

void Rounds::Begin(Ways::Goods goods)
{
    constexpr double share = 1.0 / 6; // of what has called him
    const bool isFirst = State<Round>().isFirst;
    const double least = isFirst ? Ways::any : 1 + (Ways::FindBest({}, goods).gain - 1) * share;
    State<Round>() = { .isUnderWay = true, .seconds = 0, .least = least, .isFirst = isFirst, .goods = goods };
    ArtifactUtils::RefreshCombatPoints(); // he has become another since he looked at them
}
// Who has just come gathers first what he can use then.
static void CallHim() { Rounds::Begin(State<Round>().isFirst ? Ways::Goods::First : Ways::Goods::AsTheyHelp); }

static bool IsTimeFor(double toDouble)
{
    const Round& round = State<Round>();
    const double gain = round.isUnderWay ? 1 : Ways::GetGainOfAll();
    return gain >= Gains::little
        && ((gain - 1) * round.seconds >= toDouble
            || (round.seconds >= Times::toFree && Ways::FindFree(round.seconds >= Times::toLittle ? Gains::little : Gains::much)));
}

void Rounds::HelpHimUp()
{
    Ways::LookAnew();
    if (IsTimeFor(1))
        CallHim();
}

void Rounds::RememberDefeat(const MetaContentsInfo* dungeon)
{
    if (Defeats::Remember(dungeon) && !dungeon)
        HelpHimUp();
}

void Rounds::CountTime(double seconds)
{
    Ways::LookAnew();
    Round& round = State<Round>();
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    round.isFirst &= !quest || quest->id > 1; // not for a newcomer
    if (round.isFirst && PlayerUtils::IsOnRoad() && !GlobalValueUtils::IsStageBreak())
        Defeats::RememberLast();
    const Advised best = FindBest();
    if (IsTimeFor(Times::toDouble))
        return CallHim();
    const bool isOnPage = PopupManager::Instance()->IsPageOpen(), isOver = best.gain <= round.least;
    round.isFollowed |= isOnPage;
    if (!round.isUnderWay || isOnPage || Advice::FindNextStep() == best.step) // not while something else comes first
        round.seconds += seconds, round.unheeded = isOnPage ? 0 : round.unheeded + seconds;
    const double onPages = round.isFirst ? Times::onFirstPages : Times::onPages;
    const bool isEnough = isOnPage ? round.seconds >= onPages : round.unheeded >= Times::unheeded; // what he is looking at doesn't go out
    if (round.isUnderWay && (isOver || isEnough))
        round = { .seconds = isOver || round.isFollowed ? 0 : -Times::alone, .isFirst = false };
}
