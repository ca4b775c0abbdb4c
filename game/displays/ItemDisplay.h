#pragma once
#include "engine/Tween.h"
#include "framework/ItemDisplayBase.h"
#include <string>

class Label;
class SpriteChanger;
class UIButton;

// What a player has and what he pays, on any screen. They follow every change by themselves; with a button, which may stand in the same
// element, a tap tells what the item is.

// An item and how much of it the player has.
class ItemDisplay : public ItemDisplayBase {
public:
    void SetInfo(Name itemId, double nextAmount = 0) override; // above 0, it stands behind: "1.2K/30"
    void Refresh(Name itemId);                                 // of this one only
    void ClickItemButton();

    void OnSetUp() override;
    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(ItemDisplayBase, itemSpriteChanger, itemAmountText, button, itemId, displayGroupCount)

private:
    Needed<SpriteChanger> itemSpriteChanger;
    Needed<Label> itemAmountText;
    Ref<UIButton> button;
    Name itemId;
    double nextAmount = 0;
    int displayGroupCount = 2; // units of the amount that are shown
    double shownAmount = 0;    // a larger one jumps
    Tween jump;
};

// A price: white, or red while the player can't pay it; then the button that it stands on looks so, too.
class PriceDisplay : public Component {
public:
    void SetInfo(Name itemId, double itemAmount, double leastAmount = 0); // no item: free; least above 0: that is enough for the button to do a part
    void RefreshUI(Name itemId);                                          // of this one only
    void SetIsOwnAmountDisplay(bool isOn) { isOwnAmountDisplay = isOn; }  // from the next change on
    void SetColor(const std::string& hexCode);                            // in place of white: "#86EBBD"
    void ClickItemButton();

    void OnSetUp() override;
    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(Component, isColorChange, itemSpriteChanger, itemAmountText, isOwnAmountDisplay, ownAmountDisplayGroupCount, prefix, postfix, button, itemId,
        itemAmount)

private:
    bool isColorChange = false;
    Needed<SpriteChanger> itemSpriteChanger;
    Needed<Label> itemAmountText;
    bool isOwnAmountDisplay = false; // "1.2K/30"
    int ownAmountDisplayGroupCount = 2;
    std::string prefix, postfix;
    Ref<UIButton> button;
    Name itemId;
    double itemAmount = 0, leastAmount = 0;
};
