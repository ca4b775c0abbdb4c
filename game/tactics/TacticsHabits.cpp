#include "player/AutoPlay.h"
#include "tactics/TacticsRules.h"

// A plain player awakens what he can, wears the best, and spends what he has on that.
static const Habits::Fill collecting{ Habit::Tactics, +[] {
    const int preset = PlayerUtils::GetCurrentStagePresetId();
    TacticsKinds::ForEach([preset](TacticsType, auto kind) {
        const TacticsRules& rules = *kind();
        if (rules.CanAnyAwakeLevelUp())
            rules.AddAwakenAllLevel();
        if (rules.IsBetterWaiting(preset))
            rules.AutoEquip(preset);
        for (int place = 0; place < rules.Kind().places; place++)
            rules.AddLevel(rules.FindMetaInfo(rules.GetEquipDataId(place, preset)));
    });
} };
