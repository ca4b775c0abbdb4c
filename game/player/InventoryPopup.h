#pragma once
#include "data/ItemTables.h"
#include "displays/BuyItemSlot.h"
#include "framework/PopupManager.h"

class CountSelector;
class SwitchComponent;
class UITabGroupBase;

// One item of the bag. It follows the amount held.
class InventorySlot : public BuyItemSlot {
public:
    void SetInfo(const MetaItemInfo* metaItemInfo, Handler<const MetaItemInfo*> onClickSlot = {});
    void Refresh(Name itemId); // of this one only
    void SetSelect(const MetaItemInfo* selected);
    void ClickSlot();

    void OnCreated() override;
    FIELDS(BuyItemSlot, focusObject, thing)

private:
    Needed<GameObject> focusObject;
    Needed<GameObject> thing; // hidden in an empty place
    const MetaItemInfo* metaItemInfo = nullptr;
    Handler<const MetaItemInfo*> onClickSlot;
};

// Opens boxes, up to a hundred at once, or leads to a choice.
class InventoryItemUse : public Component {
public:
    static constexpr double ITEM_ONCE_MAX_COUNT = 100;

    void SetInfo(const MetaItemInfo* metaItemInfo);
    void FollowAmount(); // the fight goes on and may bring more; what he has chosen stays
    double GetMaxValue() const;
    void ClickMinButton();
    void ClickMaxButton();
    void ClickUseButton() { Use(); }

    FIELDS(Component, useSwitch, countSelector)
    OPERATIONS(InventoryItemUse, Component, ClickMinButton, ClickMaxButton, ClickUseButton)

private:
    LifeTask Use();

    Needed<SwitchComponent> useSwitch; // "Box" or "SelectBox"
    Needed<CountSelector> countSelector;
    const MetaItemInfo* metaItemInfo = nullptr;
};

// The bag: boxes to open, and everything else that the player holds.
class InventoryPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/InventoryPopup" };
    static Task<Ref<InventoryPopup>> CreatePopup() { return PopupManager::CreatePopup<InventoryPopup>(); }
    static Task<> OpenSample();

    void ClickCategoryTab(const std::string& key); // "Consumable" or "Common"
    void ClickSlot(const MetaItemInfo* metaItemInfo);
    void ClickAllReceiveStageBoxButton(); // opens all boxes, but for those worth the more the further the hero has come

    void Show() override;
    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, itemSlotGenerator, switchComponent, inventoySwitchComponent, noSelectRectTransform, itmeSlotRectTransform, selectItemSlot, nameText,
        countText, descText, categoryTabGroup, contentSizeFitter, _inventoryItemUse, allReceiveStageBoxButton, claimAllButton, hintText)
    OPERATIONS(InventoryPopup, CommonPopup, ClickAllReceiveStageBoxButton)

private:
    void RefreshItemSlots(const std::string& key);
    void Refresh(); // what is chosen
    void FollowAmount(Name itemId);
    void ShowAmount(Name itemId); // of the chosen item only

    Needed<SlotGenerator> itemSlotGenerator;
    Needed<SwitchComponent> switchComponent;         // what is chosen: "noSelect" or "select"
    Needed<SwitchComponent> inventoySwitchComponent; // the list: "have_no_items" or "have_items"
    Needed<RectTransform> noSelectRectTransform, itmeSlotRectTransform;
    Needed<InventorySlot> selectItemSlot;
    Needed<Label> nameText, countText, descText, hintText;
    Needed<UITabGroupBase> categoryTabGroup;
    Needed<GameObject> contentSizeFitter;
    Needed<InventoryItemUse> _inventoryItemUse;
    Needed<GameObject> allReceiveStageBoxButton;
    Needed<UIButton> claimAllButton; // inside it
    std::string category;            // that is shown
    std::vector<const MetaItemInfo*> itemInfos;
    const MetaItemInfo* selectItemInfo = nullptr;
};
