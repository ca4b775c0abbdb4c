#pragma once
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/ItemDisplayBase.h"
class ItemDisplay : public ItemDisplayBase {
public:
    void SetInfo(Name itemId, double amount) override;
    void OnFrame() override;
    FIELDS(ItemDisplayBase, itemSprite, amountText)
private:
    Ref<Image> itemSprite;
    Ref<Label> amountText;
    Name itemId;
    double shown = -1;
};
