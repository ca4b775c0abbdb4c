#include "displays/PresetPage.h"
#include "framework/EventUtils.h"
#include "player/PlayerUtils.h"

void PresetPage::SetInfo(int presetId)
{
    dungeonPreset = presetId;
    Open();
}

void PresetPage::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshStagePreset, { this, &PresetPage::Refresh }); }

int PresetPage::Preset() const { return IsRoads() ? PlayerUtils::GetCurrentStagePresetId() : dungeonPreset; }
