#pragma once
#include "framework/ItemDisplayBase.h"

class Label;
class SpriteChanger;

// Money and materials: the picture of an item and how much of it the player has, at any time.
class ItemDisplay : public ItemDisplayBase {
public:
    void SetInfo(Name itemId, double nextAmount = 0) override; // above 0, it stands behind: "1.2K/30"
    void Refresh(Name itemId); // of this one only

    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(ItemDisplayBase, itemSpriteChanger, itemAmountText, itemId, displayGroupCount)

private:
    Ref<SpriteChanger> itemSpriteChanger;
    Ref<Label> itemAmountText;
    Name itemId;
    double nextAmount = 0;
    int displayGroupCount = 2; // units of the amount that are shown
};
