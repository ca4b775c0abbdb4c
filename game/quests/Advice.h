#pragma once
#include "data/MissionTables.h"
#include <optional>
#include <string_view>

struct MetaCharacterStatInfo;

// Something to do: the screen where it is done, and its button. The pointer leads there.
struct GuideStep {
    std::string_view popup{}, tab{}, subTab{}; // its class; none: on the main screen
    GuideQuestType quest{};                    // that the button serves
    const char* title = "";                    // the text id of what the player will see there
};

// What comes next. Where a quest only asks for a stronger hero, who gets on is left alone. Who was beaten or has fallen behind is led
// through a few pages, to what he has and doesn't use, and then back to the boss. Lost fights are forgotten when the game ends.
namespace Advice {
std::optional<GuideStep> FindNextStep();                       // for the present quest; none: the road goes on by itself
std::optional<GuideStep> FindBest();                           // where that leads, else what makes him stronger
const MetaCharacterStatInfo* FindToTemper();                   // what his next level points bring most in
void RememberDefeat(std::optional<GuideQuestType> quest = {}); // in the fight that this quest asks for; none: on the road
void CountTime(double seconds); // of the fight, seen or behind a page
}
