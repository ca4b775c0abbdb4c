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
    bool operator==(const GuideStep&) const = default;
};

// The ways to a stronger hero, each with the rule that says when it is worth a tap.
namespace Ways {
// Of those that help now; none: none does.
std::optional<GuideStep> FindBest();
std::optional<GuideStep> FindBig();                        // where he can fill a free place or else gets a tenth stronger at once
std::optional<GuideStep> FindMostUnused();                 // it has lain ready for longest
std::optional<GuideStep> FindHere();                       // on the open page
std::optional<GuideStep> FindOnTab(const GuideStep& step); // where that one is done
bool HasKeysHere();                                        // for a dungeon on the open page, be it one that had been too strong for him
void CountTime(double seconds);                            // for which they have lain ready

void RefuseGuardian();                                  // he said no to the first one: nothing leads there until the game ends
std::optional<GuideStep> FindFor(GuideQuestType quest); // none: it is done elsewhere
bool CanServe(const MetaGuideQuestInfo& quest);         // a touch there brings it on now
bool IsFight(const GuideStep& step);                    // in a dungeon
const MetaCharacterStatInfo* FindToTemper();            // what his next level points bring most in
const MetaCharacterStatInfo* FindToRaise(int statType); // or his next gold, by CharacterUtils::StatType
const MetaContentsInfo* FindOtherDungeon();             // that he can fight in now, of those no quest asks for; null: none
}
