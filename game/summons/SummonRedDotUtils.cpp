#include "summons/SummonRedDotUtils.h"
#include "framework/RedDotUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "summons/Summon.h"
#include "summons/SummonEquipmentUtils.h"
#include "summons/SummonTacticsUtils.h"
#include <algorithm>

static const RedDotSources::Fill dots{ RedDotSource::Summons, &SummonRedDotUtils::RefreshRedDot };
static const ItemWatchers::Fill tickets{ ItemWatcher::Summons, +[](Name dataId, double) {
    if (dataId.Text().starts_with("item_ticket_"))
        SummonRedDotUtils::RefreshRedDot();
} };

static bool IsOpen(Name lockId) { return !lockId || ContentsLockUtils::CanEnterContents(lockId); }

// Enough tickets of a summon that is open, or a reward to claim.
static bool IsWaiting(const AnySummon& summon, int tickets)
{
    return IsOpen(summon->kind.lockId) && (summon->Gift().itemId || (summon->IsOffered(1) && ItemUtils::HasItem(summon->TicketId(), tickets)));
}

static bool IsPickupRewardWaiting()
{
    const struct { TacticsType type; Name ticketId; } kinds[] = { // steles ask for no ticket
        { TacticsType::Skill, ItemUtils::ITEM_ID_TICKET_ACTIVE_SKILL_PICKUP }, { TacticsType::PassiveSkill, ItemUtils::ITEM_ID_TICKET_PASSIVE_SKILL_PICKUP },
        { TacticsType::Pet, ItemUtils::ITEM_ID_TICKET_COMPANION_PICKUP }, { TacticsType::Stele, {} },
    };
    return IsOpen("Summon_Event") && std::ranges::any_of(kinds, [](const auto& kind) {
        const bool isOffered = kind.ticketId ? ItemUtils::HasItem(kind.ticketId) : IsOpen("Summon_Tactic_Stele");
        return isOffered && SummonTacticsUtils::CanReceiveOngoingPickupReward(kind.type);
    });
}

void SummonRedDotUtils::RefreshRedDot()
{
    SummonEquipmentUtils::PassEmptyLevelRewards();
    const bool isCommon = std::ranges::any_of(Summons::Common(), [](const AnySummon& summon) { return IsWaiting(summon, summon->Counts()[0]); });
    const bool isTactics = std::ranges::any_of(Summons::Tactics(), [](const AnySummon& summon) { return IsWaiting(summon, 1); });
    const bool isEvent = IsPickupRewardWaiting();
    RedDotUtils::ChangeValue(RedDotUtils::SUMMON_COMMON_ANI, isCommon);
    RedDotUtils::ChangeValue(RedDotUtils::SUMMON_TACTICS_ANI, isTactics);
    RedDotUtils::ChangeValue(RedDotUtils::SUMMON_EVENT_ANI, isEvent);
    RedDotUtils::ChangeValue(RedDotUtils::SUMMON_ANI, isCommon || isEvent);
}
