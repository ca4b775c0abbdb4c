#pragma once
#include "engine/GameObject.h"
#include <string>
#include <vector>

class Graphic;
class Label;
class SlotGenerator;
class SpriteChanger;
class UIButton;
struct ItemAmount;

// The slot for any item in lists of rewards, prices and goods: its picture, rarity and amount; a tap tells what it is. Most
// templates take the building block ItemSlot.
class BuyItemSlot : public Component {
public:
    void SetInfo(Name itemId, double amount = 0);                                    // 0 isn't shown, and -1 as "?"
    static void ShowAll(SlotGenerator& slots, const std::vector<ItemAmount>& goods); // one for each
    void ClickItemButton();
    Name ItemId() const { return itemId; }

    void OnSetUp() override; // on a Slot, or around one, it takes the parts of that
    void OnCreated() override;
    FIELDS(Component, tierSlotImage, amountText, displayGroupCount, itemSprite, backSprite, frameSprite, button, rarityText, preFixId, postFixId, propertyText,
        propertySlotGenerator, itemToolTipDepth)

protected:
    Ref<Graphic> tierSlotImage; // tinted by rarity
    Needed<Label> amountText;
    int displayGroupCount = 2; // units of the amount that are shown
    Needed<SpriteChanger> itemSprite;
    Ref<SpriteChanger> backSprite, frameSprite;
    Ref<UIButton> button;
    Ref<Label> rarityText;           // rarity and grade of equipment
    std::string preFixId, postFixId; // text ids, around the amount
    Ref<Label> propertyText;
    Ref<SlotGenerator> propertySlotGenerator; // of an ElementSlot
    std::string itemToolTipDepth = "depth50";
    Name itemId;
};
