#pragma once
#include <algorithm>
#include <optional>

// The first pointer of a list that fits; null: none does.
//     FirstOf(MetaInfoManager::metaProductInfos, productKey, &MetaProductInfo::productKey)
//     FirstOf(MetaInfoManager::metaMissionInfos, [](const Row* row) { return CanReceiveReward(*row); })
template<class List, class Fits>
auto FirstOf(const List& list, Fits fits)
{
    const auto found = std::ranges::find_if(list, fits);
    return found == list.end() ? nullptr : *found;
}
template<class List, class Value, class Field>
auto FirstOf(const List& list, const Value& value, Field field)
{
    const auto found = std::ranges::find(list, value, field);
    return found == list.end() ? nullptr : *found;
}

// The entry with the highest value above zero; none: no entry has any.
template<class List, class Value>
auto BestOf(const List& list, Value value)
{
    std::optional<std::ranges::range_value_t<List>> best;
    double most = 0;
    for (const auto& entry : list)
        if (const double one = value(entry); one > most) {
            best = entry;
            most = one;
        }
    return best;
}
