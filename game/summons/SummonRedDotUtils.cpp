#include "summons/SummonRedDotUtils.h"
#include "framework/RedDotUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "summons/Summon.h"
#include "summons/SummonEquipmentUtils.h"
#include "summons/SummonTacticsUtils.h"
#include <algorithm>

static const RedDotSources::Fill dots{ RedDotSource::Summons, &SummonRedDotUtils::RefreshRedDot };
static const ItemWatchers::Fill tickets{ ItemWatcher::Summons,
    +[](Name dataId, double) {
        if (dataId.Text().starts_with("item_ticket_"))
            SummonRedDotUtils::RefreshRedDot();
    } };

static bool IsOpen(Name lockId) { return !lockId || ContentsLockUtils::CanEnterContents(lockId); }

// On its card: a reward to claim, or tickets for the smallest number.
static bool HasRedDot(const Summon& summon)
{
    const int fewest = summon.Counts()[0];
    return summon.Gift().itemId || (summon.IsOffered(fewest) && ItemUtils::HasItem(summon.TicketId(), fewest));
}
static bool IsWaiting(const AnySummon& summon) { return IsOpen(summon->kind.lockId) && HasRedDot(*summon); }

static bool IsPickupWaiting(const SummonPickup& pickup) // without a summon he has yet to choose the piece
{
    const AnySummon summon = Summons::OfPickup(pickup.tacticsType, pickup.pickupItemId, pickup.recordKey);
    return IsOpen(SummonTacticsUtils::GetLockId(pickup)) && (!summon || HasRedDot(*summon) || SummonTacticsUtils::CanReceivePickupReward(pickup));
}

void SummonRedDotUtils::RefreshRedDot()
{
    SummonEquipmentUtils::PassEmptyLevelRewards();
    RedDotUtils::ChangeValue(RedDotUtils::SUMMON_COMMON_ANI, std::ranges::any_of(Summons::Common(), &IsWaiting));
    RedDotUtils::ChangeValue(RedDotUtils::SUMMON_TACTICS_ANI, std::ranges::any_of(Summons::Tactics(), &IsWaiting));
    RedDotUtils::ChangeValue(RedDotUtils::SUMMON_EVENT_ANI, std::ranges::any_of(SummonTacticsUtils::FindPickups(), &IsPickupWaiting));
}
