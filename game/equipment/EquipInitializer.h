#pragma once
#include "data/EquipmentTables.h"
#include "framework/SwitchComponent.h"

class EquipmentInfoPanel;
class EquipmentMasteryPanel;
class ItemDisplay;
class SlotGenerator;
class UIButton;

// The page of one kind of equipment: all its pieces, the chosen one, and its mastery. The pages of all kinds are this one.
class EquipInitializer : public CaseInitializer {
public:
    void Init(std::string key) override; // the name of an EquipType
    void ClickEquipmentSlot(const MetaEquipmentInfo& row);
    void RefreshSlots();
    void ClickAutoEquip();
    void ClickSummonButton();
    void ClickAllAwakeButton();
    void ClickAllMergeButton();
    void ClickMastery(); // folds it out and in

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, equipSlotGenerator, _equipmentMasteryPanel, masteryButton, autoEquipButton, allAwakeButton, allMergeButton, canAutoEquipRedDot,
        canMergeRedDot, enhanceStoneDisplay)
    OPERATIONS(EquipInitializer, CaseInitializer, ClickAutoEquip, ClickAllAwakeButton, ClickAllMergeButton, ClickMastery, ClickSummonButton)

private:
    void ShowPieces();
    void ShowChosen(); // in the middle of the list
    void RefreshPiece(int id);
    void RefreshButtons();
    EquipmentInfoPanel& Panel() const;

    Needed<SlotGenerator> equipSlotGenerator;
    Needed<EquipmentMasteryPanel> _equipmentMasteryPanel;
    Needed<UIButton> masteryButton, autoEquipButton, allAwakeButton, allMergeButton;
    Needed<GameObject> canAutoEquipRedDot, canMergeRedDot;
    Needed<ItemDisplay> enhanceStoneDisplay; // pays for the chosen piece's levels
    EquipType selectedEquipType{};
};
