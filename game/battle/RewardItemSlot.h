#pragma once
#include "displays/BuyItemSlot.h"

// An item in a list of rewards, with how much of it comes and how likely.
class RewardItemSlot : public BuyItemSlot {
public:
    using BuyItemSlot::SetInfo;
    void SetInfo(Name itemId, double amount, float ratio); // a ratio of 0 or 1 isn't shown
    FIELDS(BuyItemSlot, ratioText)

private:
    Ref<Label> ratioText;
};
