#pragma once
#include "framework/SpriteChanger.h"
#include "engine/Label.h"
#include "framework/ItemDisplayBase.h"
class ItemDisplay : public ItemDisplayBase {
public:
    void SetInfo(Name itemId, double amount) override;
    void OnFrame() override;
    FIELDS(ItemDisplayBase, itemSpriteChanger, itemAmountText)
private:
    Ref<SpriteChanger> itemSpriteChanger;
    Ref<Label> itemAmountText;
    Name itemId;
    double shown = -1;
};
