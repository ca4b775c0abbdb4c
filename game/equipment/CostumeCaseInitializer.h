#pragma once
#include "data/EquipmentTables.h"
#include "displays/PresetPage.h"
#include "engine/Handler.h"

class Graphic;
class HeroDisplay;
class Image;
class Label;
class LongList;
class SlotGenerator;
class UIButton;
class UITabGroupBase;

// A garment or a blade on its card.
class CostumeSlot : public Component {
public:
    void SetInfo(const MetaCostumeInfo& row, int presetIndex);
    void SetSelect(bool isSelected);
    void OnClickSlot() { onClick(); }
    Event<> onClick;
    FIELDS(Component, costumeSkeleton, costumeSprite, costumeName, backSprite, equipObject, focusObject, hideObject, awakeLevelText)
    OPERATIONS(CostumeSlot, Component, OnClickSlot)

private:
    Needed<HeroDisplay> costumeSkeleton; // a garment is worn
    Needed<Image> costumeSprite;         // a blade lies there
    Needed<Label> costumeName, awakeLevelText;
    Needed<Graphic> backSprite;
    Needed<GameObject> equipObject, focusObject, hideObject;
};

// The page of costumes: what a preset wears, and everything that could be worn.
class CostumeCaseInitializer : public PresetPage {
public:
    void ClickCostumeSlot(const MetaCostumeInfo& row); // the chosen one again: nothing is chosen any more
    void OnClickEquipButton();                         // puts it on or takes it off
    void OnClickAwakePopup();
    void OnClickChangeOption();
    void OnClickShortcut(); // to where one gets it

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, _tabGroupGostumeType, costumes, look, infoPanel, nameText, rarityText, awakeText, _ownDescText, optionObject,
        _optionDescSlotGenerator, _optionChangeButton, ownedObject, notOwnedObject, chooseHint, _equipButton, equipText, _awakePopupButton, shortcutText)
    OPERATIONS(CostumeCaseInitializer, CaseInitializer, OnClickEquipButton, OnClickAwakePopup, OnClickChangeOption, OnClickShortcut)

private:
    void Open() override;
    void Refresh() override;
    void RefreshCostumeSlots();
    void ShowChosen();
    void RefreshInfo(int) { Refresh(); }

    Needed<UITabGroupBase> _tabGroupGostumeType; // keys are the names of CostumeType
    Needed<LongList> costumes;
    Needed<HeroDisplay> look;
    Needed<GameObject> infoPanel, optionObject, ownedObject, notOwnedObject, chooseHint; // one of the last three stands above the list
    Needed<Label> nameText, rarityText, awakeText, _ownDescText, equipText, shortcutText;
    Needed<SlotGenerator> _optionDescSlotGenerator;
    Needed<UIButton> _optionChangeButton, _equipButton, _awakePopupButton;
    const MetaCostumeInfo* selected = nullptr;
};
