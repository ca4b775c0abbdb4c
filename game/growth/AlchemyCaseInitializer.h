#pragma once
#include "engine/Tween.h"
#include "framework/SwitchComponent.h"

class GaugeDisplay;
class GroupAlpha;
class GrowthButton;
class Image;
class ItemDisplay;
class Label;
class SlotGenerator;
class SuccessMotion;
struct MetaAlchemyInfo;

// One of the vessels. It shows by itself that it has got a drop.
class AlchemySlot : public Component {
public:
    void SetInfo(const MetaAlchemyInfo* row, Color liquidColor);
    void Refresh();

    void OnEnabled() override;
    FIELDS(Component, liquid, icon, levelText, statDescText, success)

private:
    Needed<Image> liquid, icon;
    Needed<Label> levelText, statDescText;
    Needed<SuccessMotion> success;
    const MetaAlchemyInfo* metaAlchemyInfo = nullptr;
    int _prevLevel = 0;
    Tween rising;
};

class AlchemyCaseInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void Refresh();
    void ClickReward();

    void OnEnabled() override;
    FIELDS(CaseInitializer, slots, liquids, purse, rewardButton, gradeStatDescText, _gaugeDisplay, levelUpButton1, levelUpButton100)
    OPERATIONS(AlchemyCaseInitializer, CaseInitializer, ClickReward)

private:
    void ShowWhetherRewarded();

    Needed<SlotGenerator> slots;
    std::vector<Color> liquids; // of the vessels, in turn
    Needed<ItemDisplay> purse;
    Needed<GroupAlpha> rewardButton;
    Needed<Label> gradeStatDescText;
    Needed<GaugeDisplay> _gaugeDisplay;
    Needed<GrowthButton> levelUpButton1, levelUpButton100;
};
