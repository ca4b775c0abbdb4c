#pragma once
#include "data/ItemTables.h"
#include "displays/BuyItemSlot.h"
#include "framework/PopupManager.h"

class SwitchComponent;

// One choice of a select box.
class InventoryTacticsSelectSlot : public BuyItemSlot {
public:
    void SetInfo(Name dataId, Handler<Name> onClickSlot);
    void SetSelect(Name selectDataId);

    void OnCreated() override;
    FIELDS(BuyItemSlot, steleTypeSprite, focusObject, level, seal)

private:
    void ClickSlot();
    void ShowOwned();

    Needed<SpriteChanger> steleTypeSprite;
    Needed<GameObject> focusObject, seal;
    Needed<Label> level;
    Handler<Name> onClickSlot;
};

// Turns a select box into one skill, passive skill or pet of the player's choice.
class InventoryTacticsSelectPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/InventoryTacticsSelectPopup" };
    static Task<Ref<InventoryTacticsSelectPopup>> CreatePopup(const MetaItemInfo* metaItemInfo); // empty without one
    static Task<> OpenSample();

    void SetInfo(const MetaItemInfo* metaItemInfo);
    void ClickSlot(Name dataId); // a second tap tells what it is
    void ClickSelectBtn();
    FIELDS(CommonPopup, titleText, itemSlotGenerator, choiceSwitch, selectSlot, nameText, elementText, descText, selectButton)
    OPERATIONS(InventoryTacticsSelectPopup, CommonPopup, ClickSelectBtn)

private:
    void ShowChoice(Name dataId);

    Needed<Label> titleText;
    Needed<SlotGenerator> itemSlotGenerator;
    Needed<SwitchComponent> choiceSwitch; // "noSelect" or "select"
    Needed<BuyItemSlot> selectSlot;
    Needed<Label> nameText, elementText, descText;
    Needed<UIButton> selectButton;
    const MetaItemInfo* metaItemInfo = nullptr;
    Name selectDataId;
};
