#pragma once
#include "data/MasteryTables.h"
#include "engine/GameObject.h"
#include "engine/Task.h"

class GaugeDisplay;
class Label;
class PriceDisplay;
class RemainTimer;
class SwitchComponent;
class UIButton;

// How a building rises, in its window: what the next level costs and takes, the time that is left and the price of finishing at once,
// which falls with it, and the last tap.
class AjitoLevelUp : public Component {
public:
    void SetInfo(BuildType buildType);
    void Refresh();

    void OnClickLevelUpStartButton();
    void OnClickLevelUpButton();
    void OnClickImmidtlyLevelUpButton();

    void OnEnabled() override;
    FIELDS(Component, stateSwitch, nextLevelTexts, startButton, startText, startPrice, durationText, conditionText, remainTimer, gauge, fastButton, fastPrice,
        fastTimer)
    OPERATIONS(AjitoLevelUp, Component, OnClickLevelUpStartButton, OnClickLevelUpButton, OnClickImmidtlyLevelUpButton)

private:
    void ShowStart(const MetaAjitoBuildInfo& row);
    void ShowRest();
    LifeTask EachSecond();

    BuildType buildType{};
    Needed<SwitchComponent> stateSwitch; // its cases are the states of a building
    std::vector<Ref<Label>> nextLevelTexts;
    Needed<UIButton> startButton, fastButton;
    Needed<Label> startText, durationText;
    Ref<Label> conditionText; // why it can't begin
    Needed<PriceDisplay> startPrice, fastPrice;
    Needed<RemainTimer> remainTimer, fastTimer; // until finishing at once gets cheaper
    Needed<GaugeDisplay> gauge;
};
