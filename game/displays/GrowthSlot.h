#pragma once
#include "displays/GrowthButton.h"

class GaugeDisplay;
class Image;
class SuccessMotion;

// An entry of a list that is raised step by step: the building block GrowthRow. It shows how the thing stands, and GrowthButton does
// the rest. A page fills its list like this:
//
//     slots->Show<GrowthSlot>(rows, [](GrowthSlot& slot, const Row* row) { slot.SetInfo(row, RulesOf(row)); });
class GrowthSlot : public Component {
public:
    void SetInfo(const void* thing, GrowthRules rules) { button->SetInfo(thing, std::move(rules)); }
    void SetQuest(std::optional<GuideQuestType> quest) { button->SetQuest(quest); }
    void ClickTooltip(); // explains it
    void ClickLock();    // says what opens it

    void OnCreated() override;
    FIELDS(Component, icon, title, note, levelGauge, worth, next, tooltipButton, redDotObject, button, success, _lockGbj, _lockName, _lockText)
    OPERATIONS(GrowthSlot, Component, ClickTooltip, ClickLock)

private:
    void Refresh();
    void ShowGain(double steps);

    Needed<Image> icon;
    Needed<Label> title, note, worth, next;
    Ref<GaugeDisplay> levelGauge; // where there is room for one
    Needed<GameObject> tooltipButton, redDotObject;
    Needed<GrowthButton> button;
    Needed<SuccessMotion> success;
    Needed<GameObject> _lockGbj;
    Needed<Label> _lockName, _lockText;
    Color worthColor;
    int presses = 0; // in this hold
};
