#include "framework/RankBadge.h"
#include <array>

COMPONENT(RankBadge)

void RankBadge::SetRank(int rank)
{
    constexpr std::array medals{ "First", "Second", "Third" };
    const auto place = static_cast<std::size_t>(rank) - 1;
    SetCase(place < medals.size() ? medals[place] : "Other");
}
