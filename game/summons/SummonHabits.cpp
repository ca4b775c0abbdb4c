#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "summons/Summon.h"

// A plain player summons for his tickets, the most at once that they pay, and takes what a level brings.
static const Habits::Fill summoning{ Habit::Summons, +[] {
    for (const auto& summons : { Summons::Common(), Summons::Tactics() })
        for (const AnySummon& summon : summons) {
            if (*summon->kind.lockId && !ContentsLockUtils::CanEnterContents(summon->kind.lockId))
                continue;
            summon->ClaimGift();
            const auto counts = summon->Counts();
            for (int size = 2; size >= 0 && !Summon::IsUnderWay(); size--)
                if (const int count = counts[static_cast<std::size_t>(size)]; summon->IsOffered(count) && ItemUtils::HasItem(summon->TicketId(), count))
                    Summon::Start(summon, count).Forget();
        }
} };
