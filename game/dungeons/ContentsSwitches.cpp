/*
 * Ties two toggles to the settings of a dungeon. SetInfo chooses the dungeon, a click writes the
 * setting through ContentsUtils, and Refresh reads it back when something else may have changed
 * it.
 */
#include "dungeons/ContentsSwitches.h"
#include "dungeons/ContentsPresetPopup.h"
#include "dungeons/ContentsUtils.h"
#include "framework/EventUtils.h"
#include "framework/UIToggle.h"

COMPONENT(ContentsPresetSwitch)
COMPONENT(AutoChallengeSwitch)

void ContentsPresetSwitch::OnCreated() { usePresetToggle->Init(0, { this, &ContentsPresetSwitch::OnClickPresetToggle }); }

void ContentsPresetSwitch::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshStagePreset, { this, &ContentsPresetSwitch::Refresh }); }

void ContentsPresetSwitch::SetInfo(const MetaContentsInfo& row)
{
    metaInfo = &row;
    Refresh();
}
void ContentsPresetSwitch::Refresh()
{
    // The event can arrive before SetInfo has given a row.
    if (metaInfo)
        usePresetToggle->SetIsOn(ContentsUtils::GetIsUsePreset(metaInfo));
}

void ContentsPresetSwitch::OnClickPresetToggle(UIToggle& toggle)
{
    // Stored before the check, so the setting is already on when the window for an empty preset
    // opens.
    ContentsUtils::SetIsUsePreset(metaInfo, toggle.IsOn());
    if (toggle.IsOn() && !ContentsPresetPopup::HasFighters(ContentsUtils::GetPresetIndex(metaInfo)))
        OnClickChangePreset();
}

void ContentsPresetSwitch::OnClickChangePreset() { ContentsPresetPopup::CreatePopup(metaInfo).Forget(); }

void AutoChallengeSwitch::OnCreated()
{
    // The row is looked up at the click, not here, so Init may run before SetInfo.
    _autoChallengeToggle->Init(0, [this](UIToggle& toggle) {
        ContentsUtils::SetIsAutoChallenge(*metaInfo, toggle.IsOn());
        // Raised after the setting is stored, so listeners already read the new value.
        onChange();
    });
}

// The window after a victory has the same switch, and lies over this one.
void AutoChallengeSwitch::OnEnabled() { EventUtils::Listen(Shown(), EventName::PopupHide, { this, &AutoChallengeSwitch::Refresh }); }

void AutoChallengeSwitch::SetInfo(const MetaContentsInfo& row)
{
    metaInfo = &row;
    Refresh();
}
void AutoChallengeSwitch::Refresh()
{
    if (metaInfo)
        _autoChallengeToggle->SetIsOn(ContentsUtils::GetIsUseAutoChallenge(*metaInfo));
}
