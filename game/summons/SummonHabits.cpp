#include "framework/RandomUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "summons/Summon.h"
#include "summons/SummonTacticsUtils.h"
#include <algorithm>

// A plain player summons for his tickets, the most at once that they pay, and takes what a level brings. Of his diamonds a third goes
// for the gear that lags behind, the rest where he feels like it.
static const Habits::Fill summoning{ Habit::Summons,
    +[] {
        std::vector<AnySummon> open;
        for (const auto& summons : { Summons::Common(), Summons::Tactics() })
            std::ranges::copy_if(summons, std::back_inserter(open),
                [](const AnySummon& summon) { return !*summon->kind.lockId || ContentsLockUtils::CanEnterContents(summon->kind.lockId); });
        if (ContentsLockUtils::CanEnterContents("Summon_Event"))
            for (const SummonPickup& pickup : SummonTacticsUtils::FindPickups()) {
                if (SummonTacticsUtils::CanReceivePickupReward(pickup))
                    SummonTacticsUtils::ReceivePickupRewards(pickup);
                const auto choice = SummonTacticsUtils::FindSelectablePickupMetaInfos(pickup.tacticsType);
                if (pickup.pickupItemId > 0)
                    open.push_back(Summons::OfPickup(pickup.tacticsType, pickup.pickupItemId, pickup.recordKey));
                else if (pickup.isSelectable && !choice.empty() && ContentsLockUtils::CanEnterContents("Tactics_Stele"))
                    SummonTacticsUtils::SelectStelePickup(pickup.eventKey, choice.front()->pickupItemId).Forget();
            }
        for (const AnySummon& summon : open) {
            summon->ClaimGift();
            const auto counts = summon->Counts();
            for (int size = 2; size >= 0 && !Summon::IsUnderWay(); size--)
                if (const int count = counts[static_cast<std::size_t>(size)]; summon->IsOffered(count) && ItemUtils::HasItem(summon->TicketId(), count))
                    Summon::Start(summon, count).Forget();
        }
        constexpr double purse = 300; // diamonds that he spends at once
        if (open.empty() || Summon::IsUnderWay() || !ItemUtils::HasItem(ItemUtils::ITEM_ID_DIA, purse))
            return;
        const AnySummon& lagging = *std::ranges::min_element(open, {}, [](const AnySummon& each) { return each->LevelCount() ? each->Gauge().level : 1000; });
        const AnySummon& summon = RandomUtils::Index(3) == 0 ? lagging : RandomUtils::PeekRandom(open);
        const auto counts = summon->Counts();
        const auto count =
            std::ranges::find_if(counts.rbegin(), counts.rend(), [&](int each) { return summon->IsOffered(each) && summon->Price(each).priceAmount <= purse; });
        if (count != counts.rend())
            Summon::Start(summon, *count).Forget();
    } };
