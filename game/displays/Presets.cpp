#include "displays/Presets.h"
#include "battle/StageManager.h"
#include "engine/Format.h"
#include "equipment/ContentsOptionUtils.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/ToastPopup.h"
#include "growth/PerkUtils.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "tactics/PassiveSkillUtils.h"
#include "tactics/PetUtils.h"
#include "tactics/SkillUtils.h"
#include "tactics/SteleUtils.h"
#include <algorithm>

namespace {
struct Kind {
    const char* name; // a text's id
    int count;
    int (*current)();
    void (*choose)(int preset);
    bool (*isEmpty)(int preset);
};
// What is taken along counts its presets from 0.
bool IsBuildEmpty(int preset)
{
    const CollectedPieces* const kinds[] = { &SkillUtils, &PassiveSkillUtils, &PetUtils, &SteleUtils };
    return std::ranges::all_of(kinds, [preset](const CollectedPieces* pieces) { return pieces->IsUnequippedAllSlots(preset - 1); });
}
constexpr Kind kinds[] = {
    { "ui_tactics", 6, +[] { return PlayerUtils::GetCurrentStagePresetId() + 1; }, +[](int preset) { PlayerUtils::SetCurrentStagePresetId(preset - 1); },
        &IsBuildEmpty },
    { "ui_option", ContentsOptionUtils::presetCount, &PlayerUtils::GetContentsOptionPresetId, &ContentsOptionUtils::ChoosePreset,
        +[](int preset) {
            return std::ranges::none_of(ContentsOptionInfoManager::Instance()->CurrServerInfos(),
                [preset](const auto& slot) { return slot.second->optionPresetId == preset && slot.second->optionId != 0; });
        } },
    { "ui_perk", 3, &PlayerUtils::GetPerkSelectPresetId,
        +[](int preset) {
            PlayerUtils::SetPerkCurrentPresetId(preset);
            ServerSaveUtils::UpdateServerInfos("PerkPresetSelect");
        },
        +[](int preset) { return PerkUtils::GetPresetPerkLevelSum(preset) == 0; } },
};
const Kind& RowOf(PresetKind kind) { return kinds[static_cast<int>(kind)]; }
}

int Presets::Current(PresetKind kind) { return RowOf(kind).current(); }
int Presets::Next(PresetKind kind)
{
    const Kind& row = RowOf(kind);
    int next = row.current();
    do
        next = next % row.count + 1;
    while (next != row.current() && row.isEmpty(next));
    return next;
}

bool Presets::Choose(PresetKind kind, int preset, ToastPlace place)
{
    if (!StageManager::Instance()->CanChangePreset()) {
        ToastPopup::CreatePopup("dont_change_preset_desc").Forget();
        return false;
    }
    if (preset != Current(kind)) { // which would start all cool times anew
        RowOf(kind).choose(preset);
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat); // he sees what that does to his strength
    }
    TellChosen(kind, preset, place);
    return true;
}

void Presets::TellChosen(PresetKind kind, int preset, ToastPlace place)
{
    const bool isEmpty = RowOf(kind).isEmpty(preset);
    ToastPopup::CreatePopup(Format(Text(isEmpty ? "preset_empty" : "preset_inUse"), Text(RowOf(kind).name), preset), { .place = place, .isDone = !isEmpty })
        .Forget();
}

void Presets::ChooseNext(PresetKind kind) { Choose(kind, Next(kind), ToastPlace::underStage); }
