#pragma once
#include "data/GrowthTables.h"
#include "engine/Handler.h"
#include "framework/SwitchComponent.h"

class HeroDisplay;
class Label;
class ScrollView;
class SlotGenerator;

// One rank in the strip above the blood's options.
class BloodSlot : public Component {
public:
    void SetInfo(const MetaPromotionInfo& row, bool isSelected);
    void RefreshDot(const MetaPromotionInfo& row);
    void ClickSelected() { onClick(); }
    Event<> onClick;
    FIELDS(Component, nameText, selectedOn, lockPanel, reddotObject)
    OPERATIONS(BloodSlot, Component, ClickSelected)

private:
    Needed<Label> nameText;
    Needed<GameObject> selectedOn, lockPanel, reddotObject;
};

// The page of bloodlines: each rank that the hero has reached brings eight options, which are rolled as all others.
class CharacterBloodInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void Refresh();
    void ClickedSelect(const MetaPromotionInfo& row);

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, ranks, rankView, look)

private:
    void Select(const MetaPromotionInfo& row);
    void LeadOn(); // to the rank whose lines should be drawn anew, and to those that are new

    Needed<SlotGenerator> ranks;
    Needed<ScrollView> rankView;
    Needed<HeroDisplay> look;
    int selectedRank = 0;
};
