#pragma once
#include "displays/CollectSlot.h"

// A place for something worn, in an EquipBar: a skill, a passive, a pet. The features' own slots derive from it.
class EquipSlot : public Component {
public:
    void Show(const Collected* worn, bool isLocked); // null: nothing is worn there
    void SetChoosing(bool isOn);                     // the next tap on it puts something there
    Event<> onClick, onClickUnEquip;

    void OnCreated() override;

    FIELDS(Component, skillSlot, button, unEquipButton, lockObj, emptyObject, choosingObject)

protected:
    Needed<CollectSlot> skillSlot;
    Needed<UIButton> button, unEquipButton;
    Needed<GameObject> lockObj, emptyObject, choosingObject;
};
