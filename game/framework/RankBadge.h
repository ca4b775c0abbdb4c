#pragma once
#include "framework/SwitchComponent.h"

// The sign of a place in a ranking: medals and golden, silver and bronze ground for the first three, else the number that the row
// writes itself. Its cases are "First", "Second", "Third", "Other" and "Aggregating", while the score is still being counted.
class RankBadge : public SwitchComponent {
public:
    void SetRank(int rank);
    FIELDS(SwitchComponent)
};
