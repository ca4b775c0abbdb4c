#include "framework/EventUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsBuildUtils.h"
#include "tactics/TacticsMasteryUtils.h"
#include <algorithm>
#include <cmath>

// Copies that nothing awakens any more become the first myth that he lacks.
static void MakeMyth(const TacticsRules& rules)
{
    const TacticsRules::Traits& kind = rules.Kind();
    if (!kind.makeCost || !ContentsLockUtils::CanEnterContents(kind.mythLock))
        return;
    const TacticsRules::Rows all = rules.All();
    const auto myth = std::ranges::find_if(all, [&](const auto* row) { return row->rarityType == static_cast<int>(RarityType::Myth) && !rules.IsOwn(row->id); });
    if (myth == all.end())
        return;
    TacticsRules::Materials spare;
    for (const MetaTacticsInfo* row : all)
        if (rules.CanDisassemble(row) && rules.IsMaterialFor(**myth, *row))
            spare.push_back({ row, std::trunc(rules.GetAmount(row->id)) });
    rules.Alchemy(*myth, spare);
}

// A plain player awakens what he can, wears the best, and spends what he has on that.
static const Habits::Fill collecting{ Habit::Tactics, +[] {
    const int preset = PlayerUtils::GetCurrentStagePresetId();
    TacticsKinds::ForEach([preset](TacticsType type, auto kind) {
        const TacticsRules& rules = *kind();
        if (rules.CanAnyAwakeLevelUp())
            rules.AddAwakenAllLevel();
        if (rules.IsBetterWaiting(preset))
            rules.AutoEquip(preset);
        for (int place = 0; place < rules.Kind().places; place++)
            rules.AddLevel(rules.GetEquipMetaInfo(place, preset));
        for (const MetaTacticsInfo* row : rules.All()) // what stays in the bag helps a little, too
            rules.AddLevel(row);
        MakeMyth(rules);
        if (ContentsLockUtils::CanEnterContents("Tactic_Mastery") && TacticsMasteryUtils::CanReinforce(type)) {
            ItemUtils::AddItemWithEvent(TacticsMasteryUtils::GetFirstMetaInfo(type)->priceItemId, -TacticsMasteryUtils::GetReinforcePriceAmount(type));
            TacticsMasteryUtils::AddReinforceLevel(type, 1);
            EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
        }
    });
    if (ContentsLockUtils::CanEnterContents("Tactics_Stele")) {
        if (SteleUtils.CanAnyAwakeLevelUp())
            SteleUtils.AddAwakenAllLevel();
        bool isAnyIdle = false;
        for (const MetaTacticsInfo* row : SteleUtils.All()) {
            SteleUtils.AddLevel(row);
            isAnyIdle |= SteleUtils.IsOwn(row->id) && !SteleUtils.IsEquipped(row, preset);
        }
        if (isAnyIdle && SteleUtils.GetCanEquipIndex(preset) >= 0)
            SteleUtils.AutoEquip(preset);
    }
    for (const MetaTacticsBuildInfo* row : MetaInfoManager::metaTacticsBuildInfos)
        if (TacticsBuildUtils::CanBuildLevelUp(*row))
            TacticsBuildUtils::BuildLevelUp(*row);
} };
