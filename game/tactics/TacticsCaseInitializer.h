#pragma once
#include "displays/EquipSlot.h"
#include "displays/PresetPage.h"
#include "tactics/TacticsRules.h"

class PetDisplay;
class SlotGenerator;

// How a piece stands, for its slots.
Collected StateOf(const CollectedPieces& rules, const MetaTacticsInfo& row, int preset);

// A piece in the grid. The page tells it when something has changed.
class TacticsSlot : public CollectSlot {
public:
    void SetInfo(const TacticsRules& rules, const MetaTacticsInfo& row, int preset);
    const MetaTacticsInfo& Piece() const { return *row; }
    FIELDS(CollectSlot)

private:
    const MetaTacticsInfo* row = nullptr;
};

// A place of the preset, above the grid.
class TacticsEquipSlot : public EquipSlot {
public:
    void SetInfo(const TacticsRules& rules, int place, int preset, bool isChoosing);
    FIELDS(EquipSlot)
};

// The page of one kind of pieces: what is worn in the preset, and all there are.
//     <TacticsCaseInitializer pieces="Skill">
class TacticsCaseInitializer : public PresetPage {
public:
    void ClickSkillSlot(const MetaTacticsInfo& row);
    void ClickSkillEquip(const MetaTacticsInfo& row); // puts it on or takes it off; with all places taken the player chooses one
    void ClickEquipSkillSlot(int place);
    void ClickUnEquipSkillSlot(int place);
    void ClickBG() { Choose(nullptr); }
    void ClickAutoEquip();
    void ClickAllAwakeButton();
    void ClickDisassembleButton();
    void ClickMasteryPopup();
    void ClickSummonButton();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { selectedSkillInfo = nullptr; }
    FIELDS(CaseInitializer, pieces, slots, skillSelectBG, autoEquipButton, allAwakeButton, disassembleButton, masteryButton, summonButton, meadow)
    OPERATIONS(
        TacticsCaseInitializer, CaseInitializer, ClickBG, ClickAutoEquip, ClickAllAwakeButton, ClickDisassembleButton, ClickMasteryPopup, ClickSummonButton)

private:
    const TacticsRules& Rules() const { return *TacticsKinds::At(pieces)(); }
    void Open() override;
    void Refresh() override; // what is worn, and the marks in the grid
    void ShowPieces();
    void ShowWorn();
    void RefreshPiece(int id);
    void RefreshButtons();
    void Choose(const MetaTacticsInfo* row);

    TacticsType pieces{};
    Needed<SlotGenerator> slots;
    std::vector<TacticsEquipSlot*> equipSlots;
    Needed<GameObject> skillSelectBG; // over everything else while a place is chosen
    Needed<UIButton> autoEquipButton, allAwakeButton, disassembleButton, masteryButton;
    Needed<GameObject> summonButton;                    // the way to the first piece, in place of those two
    Ref<PetDisplay> meadow;                             // where those that come along can be seen
    const MetaTacticsInfo* selectedSkillInfo = nullptr; // waits for its place
};
