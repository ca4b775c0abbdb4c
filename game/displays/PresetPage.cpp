#include "displays/PresetPage.h"
#include "framework/EventUtils.h"
#include "player/PlayerUtils.h"
#include "tactics/TacticsPopup.h"

void PresetPage::SetInfo(int presetId)
{
    dungeonPreset = presetId;
    Object().GetInChildren<TacticsPresets>(GameObject::Hidden::Include)->SetVisible(IsRoads());
    Open();
}

void PresetPage::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshStagePreset, { this, &PresetPage::Refresh }); }

int PresetPage::Preset() const { return IsRoads() ? PlayerUtils::GetCurrentStagePresetId() : dungeonPreset; }
