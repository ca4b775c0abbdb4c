/*
 * Turns parallel lists of a table row into items with amounts, and sums amounts by item.
 */
#include "data/MetaImageInfo.h"
#include <algorithm>

ItemAmounts JoinAmounts(const std::vector<Name>& ids, const std::vector<double>& amounts, const std::vector<double>& levelAddAmounts)
{
    // Two ids with amounts 5 and 7 and one level amount 2 give {5, 2} and {7, 0}.
    ItemAmounts joined;
    for (std::size_t i = 0; i < std::min(ids.size(), amounts.size()); i++)
        joined.push_back({ ids[i], amounts[i], i < levelAddAmounts.size() ? levelAddAmounts[i] : 0 });
    return joined;
}

void AddAmount(ItemAmounts& items, const ItemAmount& more)
{
    const auto same = std::ranges::find(items, more.itemId, &ItemAmount::itemId);
    if (same == items.end())
        items.push_back(more);
    else
        same->amount += more.amount;
}
