#include "dungeons/ContentsSwitches.h"
#include "companions/GuardianUtils.h"
#include "dungeons/ContentsPresetPopup.h"
#include "dungeons/ContentsUtils.h"
#include "equipment/CostumeUtils.h"
#include "framework/UIToggle.h"
#include "tactics/PassiveSkillUtils.h"
#include "tactics/PetUtils.h"
#include "tactics/SkillUtils.h"

COMPONENT(ContentsPresetSwitch)
COMPONENT(AutoChallengeSwitch)

void ContentsPresetSwitch::OnCreated() { usePresetToggle->Init(0, { this, &ContentsPresetSwitch::OnClickPresetToggle }); }

void ContentsPresetSwitch::SetInfo(const MetaContentsInfo& row)
{
    metaInfo = &row;
    usePresetToggle->SetIsOn(ContentsUtils::GetIsUsePreset(metaInfo));
}

static bool IsEmpty(int preset, bool isGuardianEnough)
{
    return SkillUtils.IsUnequippedAllSlots(preset) && PassiveSkillUtils.IsUnequippedAllSlots(preset) && PetUtils.IsUnequippedAllSlots(preset)
        && !(isGuardianEnough && GuardianUtils::GetEquipGuardianId(preset) >= 0)
        && CostumeUtils::GetEquipCostumeId(CostumeType::ARMOR, preset) == -1 && CostumeUtils::GetEquipCostumeId(CostumeType::WEAPON, preset) == -1;
}

void ContentsPresetSwitch::OnClickPresetToggle(UIToggle& toggle)
{
    ContentsUtils::SetIsUsePreset(metaInfo, toggle.IsOn());
    if (toggle.IsOn() && IsEmpty(ContentsUtils::GetPresetIndex(metaInfo), isGuardianEnough))
        OnClickChangePreset();
}

void ContentsPresetSwitch::OnClickChangePreset() { ContentsPresetPopup::CreatePopup(metaInfo).Forget(); }

void AutoChallengeSwitch::OnCreated()
{
    _autoChallengeToggle->Init(0, [this](UIToggle& toggle) {
        ContentsUtils::SetIsAutoChallenge(*metaInfo, toggle.IsOn());
        onChange();
    });
}

void AutoChallengeSwitch::SetInfo(const MetaContentsInfo& row)
{
    metaInfo = &row;
    _autoChallengeToggle->SetIsOn(ContentsUtils::GetIsUseAutoChallenge(row));
}
