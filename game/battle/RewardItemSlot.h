#pragma once
#include "engine/GameObject.h"
#include "engine/Slots.h"
#include <vector>

class Image;
class Label;

// Shows the player what he has just got: the reward popup.
inline Slot<void(std::vector<Name> itemIds, std::vector<double> amounts)> showGainedItems{ "GainItemPopup::CreatePopup" };

// An item in a list of rewards, with how much of it comes and how likely.
class RewardItemSlot : public Component {
public:
    void SetInfo(Name itemId, double amount, float ratio = 0); // a ratio of 0 or 1 isn't shown
    FIELDS(Component, icon, amount, ratioText)

private:
    Ref<Image> icon;
    Ref<Label> amount, ratioText;
};
