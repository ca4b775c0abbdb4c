#include "equipment/ArtifactInventoryPopup.h"
#include "engine/Label.h"
#include "equipment/ArtifactEquipPopup.h"
#include "equipment/ArtifactSlot.h"
#include "equipment/ArtifactUtils.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotRows.h"
#include "framework/UIButton.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

POPUP(ArtifactInventoryPopup)

using namespace ArtifactUtils;

void ArtifactInventoryPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshArtifact, { this, &ArtifactInventoryPopup::RefreshSlots });
    EventUtils::Listen(Shown(), EventName::ArtifactLevelUpEnd, { this, &ArtifactInventoryPopup::SetInfo });
}

void ArtifactInventoryPopup::SetInfo()
{
    RefreshCombatPoints();
    RefreshSlots();
}

void ArtifactInventoryPopup::RefreshSlots()
{
    const ArtifactList better = GetBoostArtifacts();
    const bool isAnyBetter = !better.empty();
    ArtifactList list = GetUnwornArtifacts();
    for (ServerArtifactInfo* artifact : list)
        artifact->isShowArrow = std::ranges::count(better, artifact);
    std::ranges::stable_sort(list, [](const ServerArtifactInfo* a, const ServerArtifactInfo* b) {
        return std::pair(a->isShowArrow, a->cachedCombatPoint) > std::pair(b->isShowArrow, b->cachedCombatPoint);
    });
    emptyGbj->SetActive(list.empty());
    arrow->SetActive(isAnyBetter);
    betterText->SetText(Text(isAnyBetter ? "artifact_better_desc" : "artifact_auto_fail"));
    autoEquipBtn->SetRefusing(!isAnyBetter);
    allDisassembleBtn->SetRefusing(list.empty());
    const auto lead = [](UIButton& button, bool isNext) { // the better ones are worth keeping
        button.Get<TutorialEffectGenerator>()->SetLeads(GuideQuestType::disassemble_artifact, isNext);
    };
    lead(*autoEquipBtn, isAnyBetter);
    autoEquipBtn->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, isAnyBetter);
    lead(*allDisassembleBtn, !isAnyBetter && !list.empty());
    const std::size_t fewestRows = list.empty() ? 0 : 6;
    SlotRows::Show<ArtifactSlot>(
        *scroller, std::move(list), COL_CNT,
        [](ArtifactSlot& slot, ServerArtifactInfo* artifact) {
            slot.SetInfo(*artifact);
            slot.onClick.Clear();
            slot.onClick.Add([artifact = Ref<ServerArtifactInfo>(artifact)] { ArtifactEquipPopup::CreatePopup(artifact).Forget(); });
        },
        {}, fewestRows);
}

void ArtifactInventoryPopup::OnClickAutoEquip() { RequestEquipArtifacts(GetBoostArtifacts()).Forget(); }
void ArtifactInventoryPopup::OnClickAllDisassemble() { RequestDisassembleArtifacts(GetUnwornArtifacts()); }
