#pragma once
#include "data/EquipmentTables.h"
#include "data/MetaImageInfo.h"
#include "engine/GameObject.h"
#include "engine/Task.h"

class EquipmentSlot;
class GaugeDisplay;
class GrowthButton;
class HeroDisplay;
class Label;
class PriceDisplay;
class StatLine;
class SuccessMotion;
class UIButton;

// The chosen piece of equipment: what it is worth, and what can be done with it.
class EquipmentInfoPanel : public Component {
public:
    void SetInfo(const MetaEquipmentInfo& row);
    const MetaEquipmentInfo* Piece() const { return metaEquipmentInfo; }
    void Refresh();
    LifeTask TryNewPiece(); // the hero shows what he has just put on

    void OnClickEquipButton();
    void ClickMergeButton();
    void ClickMakeRarityMyth();
    void OnClickContentsOption();
    static void ShowMerged(const ItemAmounts& gained); // and saves them

    FIELDS(Component, equipmentSlot, look, nameText, rarityText, levelDisplay, awakeGainText, firstEquipStatSlot, secondEquipStatSlot, ownStatText, ownedObject,
        notOwnedText, equipButton, equipText, levelUpButton, awakeButton, btnContentsOption, mergeButton, mergeReddot, makeButton, makePrice, makeMoreButton,
        makeMorePrice, makeRarityMythReddot, levelUpFx)
    OPERATIONS(EquipmentInfoPanel, Component, OnClickEquipButton, ClickMergeButton, ClickMakeRarityMyth, OnClickContentsOption)

private:
    void ShowValues();
    void ShowButtons();
    bool AskAndAwaken(); // from Legend on it asks first
    bool Awaken();       // or says why not

    Needed<EquipmentSlot> equipmentSlot;
    Needed<HeroDisplay> look;
    Needed<Label> nameText, rarityText, awakeGainText, ownStatText, notOwnedText, equipText;
    Needed<GaugeDisplay> levelDisplay;
    Needed<StatLine> firstEquipStatSlot, secondEquipStatSlot;
    Needed<GameObject> ownedObject, mergeReddot;
    std::vector<Ref<GameObject>> makeRarityMythReddot;                                        // on both buttons that make it
    Needed<UIButton> equipButton, btnContentsOption, mergeButton, makeButton, makeMoreButton; // a myth that is owned can be made again
    Needed<GrowthButton> levelUpButton, awakeButton;
    Needed<PriceDisplay> makePrice, makeMorePrice;
    Needed<SuccessMotion> levelUpFx;
    const MetaEquipmentInfo* metaEquipmentInfo = nullptr;
};
