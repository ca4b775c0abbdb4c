#pragma once
#include "displays/PresetPage.h"

class CollectSlot;
class EquipSlot;
class LongList;
class UIButton;
class UIDropdownMenu;
struct MetaSteleInfo;
struct MetaTacticsInfo;

// The wall of steles: the niches of a preset, and below them all the stones there are.
class SteleCaseInitializer : public PresetPage {
public:
    void ClickSteleSlot(const MetaTacticsInfo& row);
    void ClickSteleEquip(const MetaTacticsInfo& row); // puts it on or takes it off; with all niches taken the player chooses one
    void ClickEquipSteleSlot(int place);
    void ClickBG() { Choose(nullptr); }
    void ClickAutoEquip();
    void ClickAllAwakeButton();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { selectedSteleInfo = nullptr; }
    FIELDS(CaseInitializer, slots, steleSelectBG, filters, autoEquipButton, allAwakeButton, summonButton, elementFilterDropdown, rarityFilterDropdown)
    OPERATIONS(SteleCaseInitializer, CaseInitializer, ClickBG, ClickAutoEquip, ClickAllAwakeButton)

private:
    void Open() override;
    void Refresh() override; // what is worn, and the marks on the wall
    void RefreshFilterDropdowns();
    void ShowSteles();
    void RefreshStele(int id);
    void ShowWorn();
    void RefreshButtons();
    void LeadToRaise(); // the pointer
    void Choose(const MetaTacticsInfo* row);
    void Equip(const MetaTacticsInfo& row, int place);

    Needed<LongList> slots;
    std::vector<const MetaSteleInfo*> steles; // in it: those that the filters leave
    std::vector<EquipSlot*> steleEquipSlots;
    Needed<GameObject> steleSelectBG; // over everything else while a niche is chosen
    Needed<GameObject> filters;
    Needed<UIButton> autoEquipButton, allAwakeButton;
    Needed<GameObject> summonButton;                                    // the way to the first stele, in place of that one
    Needed<UIDropdownMenu> elementFilterDropdown, rarityFilterDropdown; // keys are the names of ElementType and RarityType
    const MetaTacticsInfo* selectedSteleInfo = nullptr;                 // waits for its niche
    const MetaTacticsInfo* toRaise = nullptr;                           // on the wall; null: one in a niche comes first, or there is none
};
