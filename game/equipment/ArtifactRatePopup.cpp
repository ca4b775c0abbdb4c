/*
 * Shows what a chosen maker level yields. The selector's level drives Refresh, which fills one
 * percentage per tier, while the tab's key drives OnClickTab, which lists the artifacts at that
 * tier. OnCreated has to connect both callbacks before SetInfo sets the first values.
 */
#include "equipment/ArtifactRatePopup.h"
#include "data/EquipmentTables.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "equipment/ArtifactSlot.h"
#include "equipment/ArtifactUtils.h"
#include "framework/CountSelector.h"
#include "framework/SlotGenerator.h"
#include "framework/UITabGroup.h"
#include <algorithm>
#include <numeric>

POPUP(ArtifactRatePopup)

static int HighestLevel()
{
    int highest = 1;
    for (const MetaArtifactLevelInfo* row : MetaInfoManager::metaArtifactLevelInfos)
        highest = std::max(highest, row->level);
    return highest;
}

void ArtifactRatePopup::OnCreated()
{
    CommonPopup::OnCreated();
    levelSelector->SetInfo(1, 1, HighestLevel(), { this, &ArtifactRatePopup::Refresh });
    _tabGroup->SetOnSetTab({ this, &ArtifactRatePopup::OnClickTab });
}

void ArtifactRatePopup::SetInfo()
{
    // The value is set without telling the selector's listener, so the texts are filled by the
    // direct call to Refresh.
    levelSelector->SetValueWithoutNotify(ArtifactUtils::ComputeCurrentMakeLevel());
    Refresh(levelSelector->Value());
    _tabGroup->Init({ .needFirstKeyInit = true });
}

void ArtifactRatePopup::Refresh(double level)
{
    const int chosen = static_cast<int>(level);
    currLevelText->SetText(chosen < HighestLevel() ? "Lv." + std::to_string(chosen) : "Lv.Max");
    const MetaArtifactLevelInfo* row = ArtifactUtils::FindMetaArtifactLevelInfo(chosen);
    for (std::size_t tier = 0; tier < _ratioTextList.size(); tier++) {
        constexpr std::size_t grades = 4;
        // The ratios lie flat, four grades to a tier: tier 2 is the sum of entries 8 to 11. A
        // missing row or one too short for the tier shows 0%.
        const bool isThere = row && row->tierRatioMap.size() >= (tier + 1) * grades;
        const auto first = isThere ? row->tierRatioMap.begin() + tier * grades : decltype(row->tierRatioMap.begin()){};
        _ratioTextList[tier]->SetText(FormatNumber(isThere ? std::accumulate(first, first + grades, 0.0) * 100 : 0, "0.###") + "%");
    }
}

void ArtifactRatePopup::OnClickTab(const std::string& key)
{
    int tier = 0;
    ReadNumber(key, tier);
    _equipSlotGenerator->Show<ArtifactSlot>(
        MetaInfoManager::metaArtifactInfos, [tier](ArtifactSlot& slot, const MetaArtifactInfo* row) { slot.SetInfo(row->id, { 4 * tier }, 1); });
}
