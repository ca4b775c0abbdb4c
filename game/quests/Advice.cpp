#include "quests/Advice.h"
#include "battle/EnemyGenerator.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "data/GlobalValueUtils.h"
#include "engine/Context.h"
#include "framework/PopupManager.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "quests/Defeats.h"
#include "quests/GuideQuestUtils.h"
#include <algorithm>
#include <utility>
#include <vector>

// --- a round ----------------------------------------------------------------------------------------------------------

// These limits are tuned with tools/content/newcomer.py.
static constexpr double slowStage = 20;     // seconds: who needs so many for one, where others need ten, is led on before a boss stops him
static constexpr double silence = 150;      // seconds from one round of a slow player to the next
static constexpr double fightForPages = 2.5; // seconds of it that he sees before the next round, for each before pages: he came for the fight
static constexpr int fewSteps = 8;          // half a minute of taps, on a page or two
static constexpr double fullPurse = 1500;   // diamonds: with so many a round begins for who gets on, too
static constexpr double patience = 60;      // seconds of the fight: who hasn't followed by then doesn't want to

namespace {
struct Round {
    std::vector<std::string_view> pages; // still to come, the present one first
    const GuideStep* present = nullptr;
    int steps = 0;        // up to that one
    std::size_t turn = 0; // whose it is, of the pages that take turns
    bool isDue = false;   // the next, for he was beaten since
    double kept = 0;      // diamonds to which one has led and that he didn't spend

    int stage = 0; // the highest
    double sinceBegin = 0, sincePage = 0, atStage = 0, atLastStage = 0, unseenFight = 0; // seconds
};
}

static bool IsPurseFull() { return ItemUtils::HasItem(ItemUtils::ITEM_ID_DIA, State<Round>().kept + fullPurse) && Ways::FindBest("ShopPopup"); }

// The summons for a full purse, else one of the pages that take turns; what the last round has left; and then bag, gear and training, which use
// what those bring.
static void BeginRound()
{
    static constexpr std::string_view inTurn[] = {
        "ContentsPopup", "EventsPopup", "ShopPopup", "TacticsPopup", "AjitoPopup", "DailyTimeRewardPopup", "QuestLogPopup",
    };
    Round& round = State<Round>();
    std::vector<std::string_view> pages;
    if (IsPurseFull()) {
        pages.push_back("ShopPopup");
        round.kept = ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_DIA);
    }
    for (std::size_t i = 0; i < std::size(inTurn) && pages.empty(); i++)
        if (const std::string_view page = inTurn[round.turn++ % std::size(inTurn)]; Ways::FindBest(page))
            pages.push_back(page);
    if (!round.pages.empty()) // where it ended comes last: there is always more to do for the gear, and training would never have its turn
        std::ranges::rotate(round.pages, round.pages.begin() + 1);
    pages.insert(pages.end(), round.pages.begin(), round.pages.end());
    pages.insert(pages.end(), { "InventoryPopup", "EquipmentPopup", "CharacterTrainingPopup" });
    round.pages.clear();
    for (const std::string_view page : pages)
        if (std::ranges::find(round.pages, page) == round.pages.end())
            round.pages.push_back(page);
    round.sinceBegin = round.sincePage = 0;
    round.isDue = false;
    round.steps = 0;
}

static const GuideStep* FindOnPages()
{
    for (const std::string_view page : State<Round>().pages)
        if (const GuideStep* next = Ways::FindBest(page))
            return next;
    return nullptr;
}

// It doesn't end in the middle of a tab: he would raise a piece and leave it in the bag.
static bool IsEnough(const GuideStep& next)
{
    const Round& round = State<Round>();
    return round.steps >= fewSteps && !(round.present && round.present->popup == next.popup && round.present->tab == next.tab);
}

static const GuideStep* FindStepOfRound()
{
    const GuideStep* next = FindOnPages();
    return next && !IsEnough(*next) && State<Round>().sincePage < patience ? next : nullptr;
}

// No touch serves the present quest: it asks for a stronger hero, or for time.
static bool IsWaiting()
{
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    return quest && !GuideQuestUtils::CanReceiveGuideQuestReward(quest) && !Ways::CanServe(*quest) && PlayerUtils::IsOnRoad();
}

static void CountSteps()
{
    Round& round = State<Round>();
    const GuideStep* next = FindOnPages();
    round.pages.erase(round.pages.begin(), next ? std::ranges::find(round.pages, next->popup) : round.pages.end()); // he is done there
    if (next && IsEnough(*next))
        next = nullptr;
    round.steps += next && next != round.present;
    round.present = next;
}

void Advice::RememberDefeat(const MetaContentsInfo* dungeon)
{
    if (!Defeats::Remember(dungeon) || dungeon)
        return;
    State<Round>().isDue = true;
    if (State<Round>().unseenFight <= 0)
        BeginRound();
}

static bool IsBeforeBoss()
{
    const EnemyGenerator* enemies = StageManager::Instance()->CurEnemyGenerator();
    return enemies && enemies->Boss();
}

void Advice::CountTime(double seconds)
{
    Round& round = State<Round>();
    if (const int stage = StageUtils::GetCurrentStageHighLevel(); stage != std::exchange(round.stage, stage))
        round.atLastStage = std::exchange(round.atStage, 0);
    round.atStage += seconds;
    round.sinceBegin += seconds;
    const bool isPageOpen = PopupManager::Instance()->IsPageOpen();
    round.sincePage = isPageOpen ? 0 : round.sincePage + seconds;
    round.unseenFight = std::clamp(round.unseenFight + (isPageOpen ? fightForPages : -1) * seconds, 0.0, silence); // he may have looked about by himself
    const double purse = ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_DIA);
    round.kept = purse < fullPurse ? 0 : std::min(round.kept, purse);

    if (!IsWaiting())
        return;
    const bool isRested = round.sinceBegin > silence, isSlow = isRested && std::max(round.atLastStage, round.atStage) > slowStage;
    const bool isTime = ((round.isDue || isSlow) && round.unseenFight <= 0) || (isRested && IsPurseFull()); // that is rare enough not to wait for the fight
    if (isTime && !IsBeforeBoss())
        BeginRound();
    CountSteps();
}

// --- the next step ----------------------------------------------------------------------------------------------------

// Where no touch serves the quest. Who gets on is left alone.
static std::optional<GuideStep> FindWayOn()
{
    if (!PlayerUtils::IsOnRoad())
        return {};
    if (const GuideStep* big = Ways::FindBig()) // three taps, and he sees it in the next fight: that doesn't wait for a round
        return *big;
    if (const GuideStep* step = FindStepOfRound())
        return *step;
    if (GlobalValueUtils::IsStageBreak() || !Defeats::IsReadyAgain(nullptr))
        return {};
    return GuideStep{ .quest = GuideQuestType::clickOvercome, .title = "guideQuest_clickOvercome" };
}

std::optional<GuideStep> Advice::FindNextStep()
{
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    if (!quest || !quest->isFocus || GuideQuestUtils::CanReceiveGuideQuestReward(quest) || (quest->isDungeon && !PlayerUtils::IsOnRoad()))
        return {};
    if (!Ways::CanServe(*quest))
        return FindWayOn();
    if (const GuideStep* way = Ways::FindFor(quest->questType)) // it knows the tab: there are more of them than links
        return *way;
    const GuideQuestLinkInfo& link = GuideQuestUtils::GetLink(*quest);
    return GuideStep{ link.popup, link.tab, link.subTab, quest->questType };
}

std::optional<GuideStep> Advice::FindBest()
{
    if (const auto next = FindNextStep(); next && *next->title)
        return next;
    const GuideStep* big = Ways::FindBig(); // beaten in a dungeon, he hasn't heard of it yet
    const GuideStep* best = big ? big : Ways::FindBest();
    return best ? std::optional(*best) : std::nullopt;
}
