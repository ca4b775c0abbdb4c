#pragma once
#include "data/MissionTables.h"
#include <optional>
#include <string_view>

struct MetaCharacterStatInfo;
struct MetaContentsInfo;

// Something to do: the screen where it is done, and its button. The pointer leads there.
struct GuideStep {
    std::string_view popup{}, tab{}, subTab{}; // its class; none: on the main screen
    GuideQuestType quest{};                    // that the button serves
    const char* title = "";                    // the text id of what the player will see there
};

// The ways to a stronger hero, each with the rule that says when it is worth a tap.
namespace Ways {
// Of those that help now; null: none does.
const GuideStep* FindBest();
const GuideStep* FindOnTab(const GuideStep& step);     // where that one is done
const GuideStep* FindHere();                           // on the open page

// For how long each has lain ready.
void CountTime(double seconds);
void ForgetTime();                                     // he has been shown them, and left them there
struct Unused { const GuideStep* step = nullptr; double seconds = 0; };
Unused FindMostUnused();                               // what has lain for longest; null: nothing helps

const GuideStep* FindBig();                            // what comes first where he can fill a free place or else gets a tenth stronger at once; null: nowhere
void RefuseGuardian();                                 // he said no to the first one: nothing leads there until the game ends
const GuideStep* FindFor(GuideQuestType quest);        // null: it is done elsewhere
bool CanServe(const MetaGuideQuestInfo& quest);        // a touch there brings it on now
bool IsFight(const GuideStep& step);                   // in a dungeon
const MetaCharacterStatInfo* FindToTemper();           // what his next level points bring most in
const MetaContentsInfo* FindOtherDungeon();            // that he can fight in now, of those no quest asks for; null: none
}
