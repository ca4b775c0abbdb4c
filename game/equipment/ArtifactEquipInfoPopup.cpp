#include "equipment/ArtifactEquipInfoPopup.h"
#include "engine/FirstOf.h"
#include "engine/Label.h"
#include "equipment/ArtifactInfoPanel.h"
#include "equipment/ArtifactInventoryPopup.h"
#include "equipment/ArtifactSlot.h"
#include "equipment/ArtifactUtils.h"
#include "framework/EventUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/UIButton.h"
#include "quests/TutorialEffect.h"
#include <algorithm>
#include <ranges>

COMPONENT(EquipArtifactSlot)
COMPONENT(ArtifactLevelChangePanel)
POPUP(ArtifactEquipInfoPopup)

using namespace ArtifactUtils;

// --- a part -----------------------------------------------------------------------------------------------------------

void EquipArtifactSlot::OnCreated()
{
    button->onClick.Add([this] { onClick(); });
    artifactSlot->onClick.Add([this] { onClick(); });
}

void EquipArtifactSlot::SetInfo(int part)
{
    const ServerArtifactInfo* worn = GetEquipped(part);
    artifactSlot->Object().SetActive(worn);
    emptyObject->SetActive(!worn);
    if (worn)
        artifactSlot->SetInfo(*worn);
    if (levelText)
        levelText->SetText("Lv." + std::to_string(ComputeEquipLevel(part)));
    if (reddotObject)
        reddotObject->SetActive(worn && CanLevelUpArtifactPart(part));
}
void EquipArtifactSlot::SetSelect(bool isSelected) { artifactSlot->SetFocus(isSelected); }

// --- swapping levels --------------------------------------------------------------------------------------------------

void ArtifactLevelChangePanel::Show(int part)
{
    part_1 = part;
    Object().SetActive(true);
    const auto slots = equipEquipSlotBtns->CreateSlots<EquipArtifactSlot>(EQUIP_ARTIFACT_SLOT_COUNT);
    for (int i = 0; i < EQUIP_ARTIFACT_SLOT_COUNT; i++) {
        slots[i]->SetInfo(i);
        slots[i]->SetSelect(i == part);
        slots[i]->onClick.Clear();
        slots[i]->onClick.Add([this, i] { OnClickSlotEquipSlotBtn(i); });
    }
}

void ArtifactLevelChangePanel::OnClickSlotEquipSlotBtn(int part)
{
    ChangeArtifactPartLevel(part_1, part);
    Hide();
}

// --- all of them ------------------------------------------------------------------------------------------------------

void ArtifactEquipInfoPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshArtifact, { this, &ArtifactEquipInfoPopup::OnRefreshArtifact });
}

void ArtifactEquipInfoPopup::SetInfo()
{
    artifactLevelChangePanel->Hide();
    RefreshSlots();
    SelectArtifactEquipSlot(-1);
}

void ArtifactEquipInfoPopup::OnRefreshArtifact()
{
    RefreshSlots();
    SelectArtifactEquipSlot(selectedArtifactPart);
}

void ArtifactEquipInfoPopup::RefreshSlots()
{
    constexpr double bit = 1.5; // for so many times the price he stays with the chosen one
    const auto cheapness = [this](int part) {
        return GetEquipped(part) && CanLevelUpArtifactPart(part) ? (part == selectedArtifactPart ? bit : 1) / GetLevelUpPrice(part) : 0;
    };
    const int pointed = BestOf(std::views::iota(0, EQUIP_ARTIFACT_SLOT_COUNT), cheapness).value_or(0);
    const auto slots = equipSlotGenerator->CreateSlots<EquipArtifactSlot>(EQUIP_ARTIFACT_SLOT_COUNT);
    for (int part = 0; part < EQUIP_ARTIFACT_SLOT_COUNT; part++) {
        slots[part]->SetInfo(part);
        slots[part]->onClick.Clear();
        slots[part]->onClick.Add([this, part] { ClickSlot(part); });
        slots[part]->Get<TutorialEffectGenerator>()->SetLeads(GuideQuestType::levelUp_artifact, part == pointed);
    }
}

void ArtifactEquipInfoPopup::ClickSlot(int part)
{
    if (GetEquipped(part))
        SelectArtifactEquipSlot(part);
    else
        ArtifactInventoryPopup::CreatePopup().Forget(); // where something for it lies
}

void ArtifactEquipInfoPopup::SelectArtifactEquipSlot(int artifactPart)
{
    selectedArtifactPart = artifactPart;
    const auto& slots = equipSlotGenerator->GetSlots();
    for (int part = 0; part < static_cast<int>(slots.size()); part++) {
        slots[part]->Get<EquipArtifactSlot>()->SetSelect(part == artifactPart);
        slots[part]->Get<TutorialEffectGenerator>()->SetUsable(part != artifactPart); // once more, it would do nothing
    }
    ServerArtifactInfo* worn = GetEquipped(artifactPart);
    equipInfoPanel->Object().SetActive(worn);
    chooseHint->SetActive(!worn && std::ranges::any_of(std::views::iota(0, EQUIP_ARTIFACT_SLOT_COUNT), GetEquipped));
    if (worn)
        equipInfoPanel->SetInfo(*worn);
}

void ArtifactEquipInfoPopup::ShowLevelChange(int part) { artifactLevelChangePanel->Show(part); }
