/*
 * Splits the level-up time into tenths and prices the one that `now` lies in. At second 35 of 100
 * that is the fourth, so 70% is due until second 40; once all have passed there is no price.
 */
#include "data/HideoutRules.h"
#include <cmath>

std::optional<HideoutRules::FastPrice> HideoutRules::ComputeFastPrice(const MetaAjitoBuildInfo& row, DateTime start, DateTime now)
{
    for (int tenth = 1; tenth <= 10; tenth++) {
        const DateTime end = start + TimeSpan{ row.levelUpSeconds * tenth / 10 * TimeSpan::second };
        // At the very end of a tenth the next, cheaper one already holds.
        if (end > now)
            return FastPrice{ std::floor(row.fastLevelUpPriceAmount * (11 - tenth) / 10), end };
    }
    return {};
}
