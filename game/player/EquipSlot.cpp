#include "player/EquipSlot.h"
#include "framework/UIButton.h"

COMPONENT(EquipSlot)

void EquipSlot::Show(const Collected* worn, bool isLocked)
{
    skillSlot->Object().SetActive(worn);
    unEquipButton->Object().SetActive(worn);
    lockObj->SetActive(isLocked);
    emptyObject->SetActive(!worn && !isLocked);
    if (worn)
        skillSlot->Show(*worn);
}

void EquipSlot::SetChoosing(bool isOn) { choosingObject->SetActive(isOn); }
