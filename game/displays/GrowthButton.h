#pragma once
#include "data/MissionTables.h"
#include "engine/GameObject.h"
#include "engine/Handler.h"
#include "framework/ToastPlace.h"
#include "framework/UITabGroup.h"
#include <functional>
#include <optional>
#include <string>

class Label;
class PriceDisplay;

// How a thing stands that is raised step by step: a trained stat, a skill, an altar.
struct Growth {
    double level = 0, maxLevel = 0; // 0: without end
    Name priceId;
    std::string lock; // what opens it, as a finished text; empty: it is open

    // What an entry shows besides.
    Name picture, name, tooltip; // the last two are text ids
    std::string worth, next;     // finished texts, now and after the next step; `next` may stay empty
    std::string aim;             // what its level is for, as a finished text; may stay empty
    bool isFaint = false;        // its worth isn't the player's doing yet
    bool hasRedDot = false;      // while the next step can be paid

    bool IsFull() const { return maxLevel > 0 && level >= maxLevel; }
};

// What sets one system apart from the others. Everything else is the same for all of them.
struct GrowthRules {
    std::function<Growth()> read;
    std::function<double(double steps)> price;     // of so many steps from here on
    std::function<bool(double steps)> buy;         // pays and raises; false: its own rules refuse
    std::function<void(double steps)> finish = {}; // the hold is over and brought so many steps: time to save, unless the screen does it
    std::string fullMessage = "ThisIsMaxLevel";
    Name verb = "ui_levelUp"; // what a single step is called
    Name sound = "Sfx_UI_LevelUp";
    ToastPlace toastPlace = ToastPlace::overGrowth; // where a refusal is told
    std::optional<GuideQuestType> quest = {};       // asks for such a step
};

// The button that raises something, and goes on while it is held. It takes as many steps at once as the GrowthSteps around it say,
// near the maximum those that are left, and says only once what is missing. A hold ends by release, by a refusal, when the button
// is hidden, and when it gets another thing to raise: each time `finish` runs once.
//
//     button->SetInfo(row, { .read = [row] { return GrowthOf(row); },
//                            .price = [row](double steps) { return CharacterUtils::ComputeRequirePrice(row, steps); },
//                            .buy = [row](double steps) { return CharacterUtils::BuyStatLevel(row, steps); } });
class GrowthButton : public Component {
public:
    Event<double> onRaised; // so many steps
    Event<> onChange;       // what it shows is new: also the price, what the player holds, and the end of a hold

    void SetInfo(const void* thing, GrowthRules rules); // the same thing again: a hold goes on
    void SetQuest(std::optional<GuideQuestType> quest); // alone, also during a hold, which ends once nothing asks for it any more
    Growth Read() const { return rules.read(); }
    bool HasInfo() const { return static_cast<bool>(rules.read); }
    bool IsHeld() const { return isHeld; }
    bool CanPay() const; // all the steps that a press would take
    void Refresh();
    void Press(); // as the finger does: it raises, or says why not
    void EndHold();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(Component, stepsText, price, steps, takesWhatItCan)

private:
    void Finish();
    void RefreshPrice(Name itemId);
    double StepsFrom(const Growth& growth) const;
    std::string StepsText(double count) const;
    bool Refuses(const Growth& growth, double cost) const; // and says why

    Needed<Label> stepsText;
    Needed<PriceDisplay> price;
    double steps = 0;            // at once; 0: as chosen on the screen, and told
    bool takesWhatItCan = false; // fewer steps, if the player can't pay all
    const void* thing = nullptr;
    GrowthRules rules;
    bool isHeld = false, isLed = false; // isLed: the pointer stood there as the hold began
    int asked = 0;                      // then: by so many, as a quest and the next rank
    double raised = 0;                  // in this hold
};

// 1, 10 or 100 steps at once, for all the GrowthButtons inside it: the tabs' keys are the numbers. The choice is remembered.
class GrowthSteps : public Component {
public:
    void Init(const std::string& system); // selects what the player chose there the last time
    void ClickMultiplyTab(const std::string& key);
    int Steps() const { return steps; }
    // The quest's pointer leads to the choice for which `canPay` speaks, if that isn't the present one: then it answers false.
    bool IsBestChoice(GuideQuestType quest, const std::function<bool(int steps)>& canPay) const;

    FIELDS(Component, tabGroupMultiply)
    OPERATIONS(GrowthSteps, Component, ClickMultiplyTab)

private:
    Needed<UITabGroupBase> tabGroupMultiply;
    std::string preference;
    int steps = 1;
};
