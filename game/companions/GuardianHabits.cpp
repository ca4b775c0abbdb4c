#include "companions/GuardianUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"

// A plain player raises those who serve him so far, binds the next one then, and takes him along once he is as far: rarer ones strike harder.
// After the last one has come, he raises whom he takes along.
constexpr int enough = 10;

static const Habits::Fill guardians{ Habit::Guardians,
    +[] {
        if (!ContentsLockUtils::CanEnterContents("Tactics_Guardian"))
            return;
        const int preset = PlayerUtils::GetCurrentStagePresetId();
        const MetaRows guardians = MetaInfoManager::metaGuardianInfos1.Rows();
        const auto next = std::ranges::find_if(guardians, [](const auto* row) { return !GuardianUtils::IsContracted(row->id); });
        const bool isSaving = next != guardians.end();
        if (isSaving && std::all_of(guardians.begin(), next, [](const auto* row) { return GuardianUtils::GetLevel(row) >= enough; }))
            GuardianUtils::Contract(*next);
        for (const MetaGuardianInfo* row : guardians) {
            if (!GuardianUtils::IsContracted(row->id))
                continue;
            const int worn = GuardianUtils::GetEquipGuardianId(preset);
            if (GuardianUtils::GetLevel(row) < enough || (!isSaving && row->id == worn))
                GuardianUtils::AddLevel(row);
            if (worn < 0 || (row->id > worn && GuardianUtils::GetLevel(row) >= enough))
                GuardianUtils::Equip(row, preset);
            for (const MetaGuardianStatInfo* line : GuardianStatUtils::FindMetaInfos(row->dataId))
                if (!isSaving || GuardianStatUtils::GetStatLevel(*line) < enough)
                    GuardianStatUtils::BuyStatLevel(*line);
            if (!ContentsLockUtils::CanEnterContents("Tactics_Guardian_Option"))
                continue;
            for (const int slot : GuardianOptionUtils::GetSlots(row->dataId)) // a blessing for each slot; he isn't choosy
                if (GuardianOptionUtils::IsSlotUnlocked(row->dataId, slot)
                    && !GuardianOptionUtils::FindMetaInfo(GuardianOptionUtils::FindSlotOption(row->dataId, slot))
                    && GuardianOptionUtils::RollSlot(row->dataId, slot))
                    GuardianOptionUtils::ApplyAndSaveChangedOptions();
        }
    } };
