#pragma once
#include "framework/PopupManager.h"

class CountSelector;
class Label;
class SlotGenerator;
class UITabGroupBase;

// What the maker's levels bring: the chance of each tier, and how its artifacts look.
class ArtifactRatePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/equipment/ArtifactRatePopup" };
    static Task<Ref<ArtifactRatePopup>> CreatePopup() { return PopupManager::ShowPopup<ArtifactRatePopup>(); }

    void SetInfo(); // at the player's own level

    void OnCreated() override;
    FIELDS(CommonPopup, currLevelText, levelSelector, _tabGroup, _equipSlotGenerator, _ratioTextList)

private:
    void Refresh(double level);
    void OnClickTab(const std::string& key);

    Needed<Label> currLevelText;
    Needed<CountSelector> levelSelector;
    Needed<UITabGroupBase> _tabGroup; // keys are the tiers
    Needed<SlotGenerator> _equipSlotGenerator;
    std::vector<Ref<Label>> _ratioTextList; // of each tier
};
