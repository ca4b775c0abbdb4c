#include "data/MetaImageInfo.h"

ItemAmounts JoinAmounts(const std::vector<Name>& ids, const std::vector<double>& amounts, const std::vector<double>& levelAddAmounts)
{
    ItemAmounts joined;
    for (std::size_t i = 0; i < std::min(ids.size(), amounts.size()); i++)
        joined.push_back({ ids[i], amounts[i], i < levelAddAmounts.size() ? levelAddAmounts[i] : 0 });
    return joined;
}
