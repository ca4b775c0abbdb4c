#include "framework/EventUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "quests/GuideQuestUtils.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsBuildUtils.h"
#include "tactics/TacticsMasteryUtils.h"
#include <algorithm>
#include <cmath>
#include <limits>

// First what he wears. The rest helps a little, too, as long as it costs little.
static void Raise(const CollectedPieces& pieces, int preset)
{
    constexpr double little = 0.3; // of what the cheapest worn one costs
    double price = std::numeric_limits<double>::max();
    for (const MetaTacticsInfo* worn : pieces.WorthRaising(preset)) {
        pieces.AddLevel(worn);
        if (!pieces.IsMaxLevel(worn))
            price = std::min(price, pieces.GetLevelUpPriceAmount(worn));
    }
    for (const MetaTacticsInfo* row : pieces.All())
        if (!pieces.IsEquipped(row, preset) && pieces.GetLevelUpPriceAmount(row) <= price * little)
            pieces.AddLevel(row);
}

// A plain player awakens what he can, wears the best, and spends what he has on that.
static const Habits::Fill collecting{ Habit::Tactics,
    +[] {
        const int preset = PlayerUtils::GetCurrentStagePresetId();
        TacticsKinds::ForEach([preset](TacticsType type, auto kind) {
            const TacticsRules& rules = *kind();
            if (rules.CanAnyAwakeLevelUp())
                rules.AddAwakenAllLevel();
            if (rules.IsBetterWaiting(preset) || GuideQuestUtils::IsAskedFor(rules.Kind().equipQuest))
                rules.AutoEquip(preset);
            Raise(rules, preset);
            if (const MetaTacticsInfo* myth = rules.FindToFuse())
                rules.Alchemy(myth, rules.FindMaterials(*myth));
            if (TacticsMasteryUtils::CanReinforce(type) && TacticsMasteryUtils::BuyReinforceLevel(type))
                EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
        });
        if (ContentsLockUtils::CanEnterContents("Tactics_Stele")) {
            if (SteleUtils.CanAnyAwakeLevelUp())
                SteleUtils.AddAwakenAllLevel();
            if (SteleUtils.IsBetterWaiting(preset))
                SteleUtils.AutoEquip(preset);
            Raise(SteleUtils, preset);
        }
        for (const MetaTacticsBuildInfo* row : MetaInfoManager::metaTacticsBuildInfos)
            if (TacticsBuildUtils::CanBuildLevelUp(*row))
                TacticsBuildUtils::BuildLevelUp(*row);
    } };
