#include "player/InventoryPopup.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/CountSelector.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/OneAtATime.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/SwitchComponent.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "network/NetworkAPI.h"
#include "player/AutoPlay.h"
#include "player/BoxUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/InventoryTacticsSelectPopup.h"
#include "player/ItemUtils.h"
#include "player/RewardUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/TutorialEffect.h"

COMPONENT(InventorySlot)
COMPONENT(InventoryItemUse)
POPUP(InventoryPopup)

static const RightMenu::Fill menuButton{ RightMenuButton::Inventory, +[] { InventoryPopup::CreatePopup().Forget(); } };

// --- opening ----------------------------------------------------------------------------------------------------------

namespace {
constexpr const char* saveReason = "ItemUsePopup";

void Open(const MetaBoxInfo& box, double count, ItemAmounts& found)
{
    ItemUtils::AddItemWithEvent(box.dataId, -count);
    for (const ItemAmount& item : BoxUtils::OpenBox(&box, count))
        AddAmount(found, item);
}

// All but those that grow with the hero's way and those with a choice.
bool IsOpenedWithAll(const MetaItemInfo* row)
{
    const MetaBoxInfo* box = row->itemUseType == ItemUseType::Box ? BoxUtils::FindBoxInfo(row->dataId) : nullptr;
    return box && box->boxType != BoxType::StageBox && box->boxType != BoxType::SelectBox && ItemUtils::HasItem(row->dataId);
}
}

// The first of what he may choose.
static Task<> Choose(const MetaBoxInfo* box)
{
    const auto popup = co_await InventoryTacticsSelectPopup::CreatePopup(ItemUtils::FindItemInfo(box->dataId));
    popup->ClickSlot(box->itemIds.front());
    popup->ClickSelectBtn();
}

// A plain player opens what he finds, and then chooses.
static const Habits::Fill opening{ Habit::Boxes,
    +[] {
        ItemAmounts found;
        const MetaBoxInfo* choice = nullptr;
        for (const MetaBoxInfo* box : MetaInfoManager::metaBoxInfos)
            if (const double count = ItemUtils::GetItemAmount(box->dataId); count > 0) {
                if (box->boxType == BoxType::SelectBox)
                    choice = box;
                else
                    Open(*box, std::min(count, InventoryItemUse::ITEM_ONCE_MAX_COUNT), found);
            }
        if (!found.empty())
            RewardUtils::Give(found, saveReason);
        else if (choice)
            Choose(choice).Forget();
    } };

// --- an item ----------------------------------------------------------------------------------------------------------

void InventorySlot::OnCreated()
{
    if (button)
        button->onClick.Add({ this, &InventorySlot::ClickSlot });
    EventUtils::Listen(Alive(), EventName::RefreshItemAmount, { this, &InventorySlot::Refresh });
}

void InventorySlot::SetInfo(const MetaItemInfo* row, Handler<const MetaItemInfo*> onClick)
{
    metaItemInfo = row;
    onClickSlot = std::move(onClick);
    itemId = {};
    thing->SetActive(row);
    if (row)
        Refresh(row->dataId);
}

void InventorySlot::Refresh(Name id)
{
    if (metaItemInfo && metaItemInfo->dataId == id)
        BuyItemSlot::SetInfo(id, ItemUtils::GetItemAmount(id));
}

void InventorySlot::SetSelect(const MetaItemInfo* selected)
{
    const bool isChosen = selected && selected == metaItemInfo;
    focusObject->SetActive(isChosen);
    const MetaBoxInfo* box = metaItemInfo ? BoxUtils::FindBoxInfo(metaItemInfo->dataId) : nullptr;
    Get<TutorialEffectGenerator>()->SetLeads(makesStronger, box && !isChosen && BoxUtils::IsToOpen(*box));
}

void InventorySlot::ClickSlot()
{
    if (onClickSlot && metaItemInfo)
        onClickSlot(metaItemInfo);
}

// --- using it ---------------------------------------------------------------------------------------------------------

void InventoryItemUse::SetInfo(const MetaItemInfo* row)
{
    if (!row)
        return;
    metaItemInfo = row;
    const bool isChoice = row->itemUseType == ItemUseType::SelectBox;
    useSwitch->SetCase(isChoice ? "SelectBox" : "Box");
    if (!isChoice)
        countSelector->SetInfo(GetMaxValue(), 1, GetMaxValue());
}

void InventoryItemUse::FollowAmount() { countSelector->SetInfo(std::min(countSelector->Value(), GetMaxValue()), 1, GetMaxValue()); }
double InventoryItemUse::GetMaxValue() const { return metaItemInfo ? std::min(ItemUtils::GetItemAmount(metaItemInfo->dataId), ITEM_ONCE_MAX_COUNT) : 0; }
void InventoryItemUse::ClickMinButton() { countSelector->SetValue(1); }
void InventoryItemUse::ClickMaxButton() { countSelector->SetValue(GetMaxValue()); }

LifeTask InventoryItemUse::Use()
{
    const MetaItemInfo* row = metaItemInfo;
    const OneAtATime<struct Using> turn;
    if (!row || !turn)
        co_return;
    if (row->itemUseType == ItemUseType::SelectBox) {
        InventoryTacticsSelectPopup::CreatePopup(row).Forget();
        co_return;
    }
    const MetaBoxInfo* box = BoxUtils::FindBoxInfo(row->dataId);
    const double count = countSelector->Value();
    if (count <= 0 || (row->itemUseType == ItemUseType::Box && !box))
        co_return;
    const auto isEnough = [row, count] {
        if (ItemUtils::HasItem(row->dataId, count))
            return true;
        ToastPopupWithImage::CreatePopupWithLackMsg(row).Forget();
        return false;
    };
    if (!isEnough())
        co_return;
    const bool isConnected = co_await NetworkAPI::CanReachServer();
    if (!isConnected)
        ToastPopup::CreatePopup(LocalString::connectingCheck).Forget();
    if (!isConnected || !isEnough()) // some may have gone meanwhile
        co_return;

    if (row->itemUseType == ItemUseType::Box) {
        ItemAmounts found;
        Open(*box, count, found);
        RewardUtils::Give(found, saveReason);
    } else {
        ItemUtils::AddItemWithEvent(row->dataId, -count);
        ServerSaveUtils::UpdateServerInfos(saveReason);
    }
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshInventory);
    BoxUtils::CheckOffers(row->dataId);
}

// --- the bag ----------------------------------------------------------------------------------------------------------

Task<> InventoryPopup::OpenSample()
{
    for (const auto& [id, amount] : std::initializer_list<std::pair<const char*, double>>{ { "item_goldBox", 250 }, { "item_guildRadeDiceBox", 20 },
             { "item_stageBox", 3 }, { "item_skillTicketEpic", 2 }, { "item_petSelectTicket", 1 }, { "item_enhanceStone", 1234 }, { "item_masteryBook", 70 },
             { "item_ticket_weapon", 12 } })
        if (!ItemUtils::HasItem(id))
            ItemUtils::AddItemWithEvent(id, amount);
    const Ref<InventoryPopup> popup = co_await CreatePopup();
    if (popup)
        popup->ClickSlot(ItemUtils::FindItemInfo("item_goldBox"));
}

void InventoryPopup::OnCreated()
{
    CommonPopup::OnCreated();
    categoryTabGroup->SetOnSetTab({ this, &InventoryPopup::ClickCategoryTab });
}

void InventoryPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshInventory, [this] { RefreshItemSlots(category); });
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, { this, &InventoryPopup::FollowAmount });
}

void InventoryPopup::Show()
{
    CommonPopup::Show();
    categoryTabGroup->Init({ .needFirstKeyInit = true });
}

static const char* const consumable = "Consumable";
static bool IsShownIn(const std::string& category, const MetaItemInfo& row)
{
    return (row.itemUseType == ItemUseType::None) == (category != consumable) && ItemUtils::IsShowItem(&row);
}

void InventoryPopup::ClickCategoryTab(const std::string& key)
{
    allReceiveStageBoxButton->SetActive(key == consumable);
    _inventoryItemUse->Object().SetActive(key == consumable);
    selectItemInfo = nullptr;
    RefreshItemSlots(key);
    ScrollRectUtils::ScrollToStart(*itemSlotGenerator);
}

void InventoryPopup::RefreshItemSlots(const std::string& key)
{
    category = key;
    if (selectItemInfo && !ItemUtils::HasItem(selectItemInfo->dataId))
        selectItemInfo = nullptr;
    itemInfos.clear();
    for (const MetaItemInfo* row : MetaInfoManager::metaItemInfos)
        if (IsShownIn(key, *row))
            itemInfos.push_back(row);
    // A bag has room: the rows are full, and there are as many as one sees.
    constexpr std::size_t columns = 5, fewest = 4 * columns;
    std::vector<const MetaItemInfo*> places = itemInfos;
    places.resize(std::max(fewest, (places.size() + columns - 1) / columns * columns));
    itemSlotGenerator->Show<InventorySlot>(
        places, [this](InventorySlot& slot, const MetaItemInfo* row) { slot.SetInfo(row, { this, &InventoryPopup::ClickSlot }); });
    inventoySwitchComponent->SetCase(itemInfos.empty() ? "have_no_items" : "have_items");
    switchComponent->Object().SetActive(!itemInfos.empty());
    const bool isAnyKept = key == consumable && !std::ranges::all_of(itemInfos, &IsOpenedWithAll);
    claimAllButton->SetRefusing(std::ranges::none_of(itemInfos, &IsOpenedWithAll));
    hintText->SetText(Text(isAnyKept ? "inventory_keptChests" : "inventory_choose"));
    constexpr float commonHeight = 260, consumableHeight = 460; // room for what is done with the chosen item
    for (const auto& panel : { noSelectRectTransform, itmeSlotRectTransform })
        panel->SetSize({ panel->Size().x, key == consumable ? consumableHeight : commonHeight });
    Refresh();
}

void InventoryPopup::ClickSlot(const MetaItemInfo* row)
{
    if (row == selectItemInfo) // the amount that he has set stays
        return;
    selectItemInfo = row;
    _inventoryItemUse->SetInfo(row);
    Refresh();
}

void InventoryPopup::Refresh()
{
    if (selectItemInfo && !ItemUtils::HasItem(selectItemInfo->dataId))
        return RefreshItemSlots(category);
    for (const auto& slot : itemSlotGenerator->GetSlots())
        slot->Get<InventorySlot>()->SetSelect(selectItemInfo);
    switchComponent->SetCase(selectItemInfo ? "select" : "noSelect");
    if (!selectItemInfo)
        return;
    selectItemSlot->SetInfo(selectItemInfo);
    nameText->SetText(Text(selectItemInfo->localId));
    ShowAmount(selectItemInfo->dataId);
    descText->SetText(ContentsTimerUtils::TellSupply(Text(selectItemInfo->descId), selectItemInfo->dataId));
    UIUtils::Refresh(*contentSizeFitter);
}

// He gets things and spends them while he looks.
void InventoryPopup::FollowAmount(Name itemId)
{
    const MetaItemInfo* row = ItemUtils::FindItemInfo(itemId);
    if (row && IsShownIn(category, *row) != (std::ranges::find(itemInfos, row) != itemInfos.end()))
        RefreshItemSlots(category);
    else
        ShowAmount(itemId);
}

void InventoryPopup::ShowAmount(Name itemId)
{
    if (!selectItemInfo || selectItemInfo->dataId != itemId)
        return;
    countText->SetText(Format(Text("inventory_item_count"), NumberUtils::ComputeNumberString(ItemUtils::GetItemAmount(itemId), 2)));
    _inventoryItemUse->FollowAmount();
}

void InventoryPopup::ClickAllReceiveStageBoxButton()
{
    ItemAmounts found;
    std::vector<Name> opened;
    for (const MetaItemInfo* row : itemInfos) {
        if (!IsOpenedWithAll(row))
            continue;
        Open(*BoxUtils::FindBoxInfo(row->dataId), std::min(ItemUtils::GetItemAmount(row->dataId), InventoryItemUse::ITEM_ONCE_MAX_COUNT), found);
        opened.push_back(row->dataId);
    }
    if (found.empty()) {
        ToastPopup::CreatePopup("cant_receive_stage_box").Forget();
        return;
    }
    RewardUtils::Give(found, saveReason);
    std::ranges::for_each(opened, &BoxUtils::CheckOffers);
    selectItemInfo = nullptr;
    RefreshItemSlots(category);
}
