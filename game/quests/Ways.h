#pragma once
#include "data/MissionTables.h"
#include <initializer_list>
#include <optional>
#include <string_view>

// Something to do: the screen where it is done, and its button. The pointer leads there.
struct GuideStep {
    std::string_view popup{}, tab{}, subTab{}; // its class; none: on the main screen
    GuideQuestType quest{};                    // that the button serves
    const char* title = "";                    // the text id of what the player will see there
    bool isWayBack = false;                    // nothing more on this page: to the fight
    bool operator==(const GuideStep&) const = default;
    bool IsSameTab(const GuideStep& other) const { return popup == other.popup && tab == other.tab && subTab == other.subTab; }
};

// One of the ways to a stronger hero, and how many times stronger he would be after using it.
struct Advised {
    GuideStep step;
    double gain = 1; // nothing helps
    bool bringsGoods = false;
    bool isSummon = false; // which takes a while
    bool isReady = false;  // comes first: it helps much and costs him only a touch, as a piece for a free place
};

// All of them. What only brings goods counts for little, what he can't pay for nothing.
namespace Ways {
inline constexpr double any = 1.01;  // who is stuck is glad of that, too: for less nobody is kept
inline constexpr double leap = 1.5;  // what costs nothing and brings so much, as a new rank
inline constexpr double never = 1e9; // no gain is worth that
inline constexpr double clearly = 2; // stronger by all that he has yet to use: quests and dungeons wait
enum class Order {
    OfRound,  // first goods that help much, and dungeons after all that takes only some touches
    OfDay,    // of who comes back: what lies ready, goods, daily dungeons, then the rest by what all tabs of a page bring
    OfDefeat, // the same, but what makes him much stronger comes before all that
    GoodsLast // what helps most, by page, too
};
void LookAnew();                                                                                      // he may have changed since the last question
Advised FindBest(std::string_view popup = {}, Order order = Order::OfRound, double least = any);      // on that page; empty: of all
std::optional<GuideStep> FindFree(double least, std::initializer_list<std::string_view> popups = {}); // what costs nothing, the best first; empty: on any page
double GainOfUsing();                                                                                 // all that he has
double GetGainOfAll();                                                                                // also small things are worth a round once they are many
// On this tab, to take for nothing, or what helps much at a touch, or to go on drawing; what costs him something, or is on the page's other
// tabs, only for so much.
std::optional<GuideStep> FindGift(double spending = never);
// On this page: he finishes where he is. Expected at the fight: on this tab, without dungeons.
std::optional<GuideStep> FindRest(bool isExpected);
bool IsOn(const GuideStep& step);                         // its tab is open
std::string_view FindPage();                              // of theirs that is open; empty: none
bool IsCovered(std::string_view popup);                   // by another of them, as by what greets him
double GainOfHaving(ItemAmounts goods, double times = 1); // by what he could do with them, beside what he can do already
void EndVisit();                                          // he looks at the fight again
void FollowVisit();                                       // as long as he is on pages

std::optional<GuideStep> FindFor(GuideQuestType quest);        // none: it is done elsewhere
bool CanServe(const MetaGuideQuestInfo& quest);                // a touch there brings it on now
bool IsFight(const GuideStep& step);                           // in a dungeon
bool IsAfterRoad(const Advised& one);                          // a tower, which can wait while he beats one boss after the other
std::optional<GuideStep> FindBeforeFight(double least = leap); // what he has yet to use makes him so many times stronger: the best of it
double PreparedFor(std::string_view dungeons);                 // so much he may have yet to use when he goes on there
bool IsOfUse(const GuideStep& step);                           // something is left to do on its tab
const char* FindReason(const GuideStep& step);                 // the text id of why it comes first; empty: the quest asks for it, or it is the boss
}
