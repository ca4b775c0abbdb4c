#pragma once
#include "data/GrowthTables.h"
#include "engine/Tween.h"
#include "framework/SwitchComponent.h"

class GaugeDisplay;
class GrowthButton;
class ItemDisplay;
class Label;
class SuccessMotion;
class UITabGroupBase;

// One of the three gifts. The chosen one burns in the middle, the others wait at its sides.
class OfferingBurner : public Component {
public:
    Event<> onChoose;
    void SetInfo(int grade, int place); // 0 is the middle, -1 and 1 are the sides
    void ShowLevel();
    void Flare(); // a new grade
    void Choose() { onChoose(); }
    FIELDS(Component, gradeText, fire, success)
    OPERATIONS(OfferingBurner, Component, Choose)

private:
    Needed<Label> gradeText;
    Needed<GameObject> fire;
    Needed<SuccessMotion> success;
    Tween moving, flaring;
    double nextSpark = 0; // real seconds
};

class OfferingCaseInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void Refresh();
    void OnClickTab(const std::string& key);

    void OnCreated() override;
    FIELDS(CaseInitializer, nameText, burners, purse, gradeText, gradeStatText, typeTabs, levelStatText, nextStatText, levelGauge, button, levelUpRedDot)

private:
    bool LevelUp();

    Needed<Label> nameText, gradeText, gradeStatText, levelStatText, nextStatText;
    std::vector<Ref<OfferingBurner>> burners; // by type, from AtkRate on
    Needed<ItemDisplay> purse;
    Needed<UITabGroupBase> typeTabs;
    Needed<GaugeDisplay> levelGauge;
    Needed<GrowthButton> button;
    Needed<GameObject> levelUpRedDot;
    OfferingType offeringType = OfferingType::AtkRate;
};
