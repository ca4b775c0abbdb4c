#include "displays/EquipSlot.h"
#include "framework/UIButton.h"

COMPONENT(EquipSlot)

void EquipSlot::OnCreated()
{
    button->onClick.Add([this] { onClick(); });
    skillSlot->onClick.Add([this] { onClick(); });
    unEquipButton->onClick.Add([this] { onClickUnEquip(); });
}

void EquipSlot::Show(const Collected* worn, bool isLocked)
{
    skillSlot->Object().SetActive(worn);
    unEquipButton->Object().SetActive(worn);
    lockObj->SetActive(isLocked);
    emptyObject->SetActive(!worn && !isLocked);
    if (worn)
        skillSlot->Show(*worn);
}

void EquipSlot::SetChoosing(bool isOn)
{
    choosingObject->SetActive(isOn);
    unEquipButton->Object().SetActive(!isOn && skillSlot->Object().IsActiveSelf()); // a thumb at its corner means the place
}
