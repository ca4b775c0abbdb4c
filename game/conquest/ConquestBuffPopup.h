#pragma once
#include "data/ConquestTables.h"
#include "framework/PopupManager.h"

class Label;
class SlotGenerator;
class SpriteChanger;
class SwitchComponent;

// What a fort gives to whoever holds it.
class ConquestBuffSlot : public Component {
public:
    void SetInfo(const MetaContentsConquestInfo* node); // null: a place is free
    FIELDS(Component, buffSwitch, raritySprite, nodeNameText, buffDescText)

private:
    Needed<SwitchComponent> buffSwitch;
    Needed<SpriteChanger> raritySprite;
    Needed<Label> nodeNameText, buffDescText;
};

class ConquestBuffPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/ConquestBuffPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<ConquestBuffPopup>> CreatePopup() { return PopupManager::ShowPopup<ConquestBuffPopup>(); }

    void SetInfo();
    FIELDS(CommonPopup, buffSlotGenerator)

private:
    Needed<SlotGenerator> buffSlotGenerator;
};
