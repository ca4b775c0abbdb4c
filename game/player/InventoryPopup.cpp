#include "player/InventoryPopup.h"
#include "battle/ElementUtils.h"
#include "data/SkillTables.h"
#include "data/TextUtils.h"
#include "displays/GainItemPopup.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/CountSelector.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/OneAtATime.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/SwitchComponent.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "network/NetworkAPI.h"
#include "player/AutoPlay.h"
#include "player/BoxUtils.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/SpecialShopUtils.h"

COMPONENT(InventorySlot)
COMPONENT(InventoryItemUse)
COMPONENT(InventoryTacticsSelectSlot)
POPUP(InventoryPopup)
POPUP(InventoryTacticsSelectPopup)

static const RightMenu::Fill menuButton{ RightMenuButton::Inventory, +[] { InventoryPopup::CreatePopup().Forget(); } };

// --- opening ----------------------------------------------------------------------------------------------------------

namespace {
struct Ticket {
    Name id;
    SpecialShopCondition condition; // offers that the first of its kind brings
    const char* help = "";          // the question of a select box
};
const Ticket* FindTicket(Name dataId)
{
    using enum SpecialShopCondition;
    static const Ticket tickets[] = {
        { BoxUtils::BOX_ID_SKILL, OnFirstActiveSkillAcquired },
        { BoxUtils::BOX_ID_PASSIVE, OnFirstPassiveSkillAcquired },
        { BoxUtils::BOX_ID_PET, OnFirstPetAcquired },
        { BoxUtils::BOX_ID_STELE, OnFirstSteleAcquired },
        { ItemUtils::ITEM_ID_SKILL_SELECT_TICKET, OnFirstActiveSkillAcquired, "item_skillSelectTicket_help" },
        { ItemUtils::ITEM_ID_PASSIVE_SKILL_SELECT_TICKET, OnFirstPassiveSkillAcquired, "item_passiveSkillSelectTicket_help" },
        { ItemUtils::ITEM_ID_PET_SELECT_TICKET, OnFirstPetAcquired, "item_petSelectTicket_help" },
    };
    const auto found = std::ranges::find(tickets, dataId, &Ticket::id);
    return found == std::end(tickets) ? nullptr : found;
}

void CheckOffers(Name boxId)
{
    if (const Ticket* ticket = FindTicket(boxId))
        SpecialShopUtils::CheckConditionInfo(ticket->condition);
}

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

void Give(const ItemAmounts& found)
{
    GainItemPopup::CreatePopup(found).Forget();
    ItemUtils::AddItems(found);
}
}

// The first of what he may choose.
static Task<> Choose(const MetaBoxInfo* box)
{
    const auto popup = co_await InventoryTacticsSelectPopup::CreatePopup(ItemUtils::FindItemInfo(box->dataId));
    popup->ClickSlot(box->itemIds.front());
    popup->ClickSelectBtn();
}

// A plain player opens what he finds.
static const Habits::Fill opening{ Habit::Boxes, +[] {
    ItemAmounts found;
    for (const MetaBoxInfo* box : MetaInfoManager::metaBoxInfos)
        if (const double count = ItemUtils::GetItemAmount(box->dataId); count > 0 && box->boxType == BoxType::SelectBox)
            return Choose(box).Forget();
        else if (count > 0)
            Open(*box, std::min(count, InventoryItemUse::ITEM_ONCE_MAX_COUNT), found);
    if (found.empty())
        return;
    Give(found);
    ServerSaveUtils::UpdateServerInfos("ItemUsePopup");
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
    Get<TutorialEffectGenerator>()->SetLeads(makesStronger, box && !isChosen && BoxUtils::IsWorthOpening(*box));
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
    const bool isConnected = co_await NetworkAPI::IsConnectNetwork();
    if (!isConnected)
        ToastPopup::CreatePopup(LocalString::connectingCheck).Forget();
    if (!isConnected || !isEnough()) // some may have gone meanwhile
        co_return;

    if (row->itemUseType == ItemUseType::Box) {
        ItemAmounts found;
        Open(*box, count, found);
        Give(found);
    } else
        ItemUtils::AddItemWithEvent(row->dataId, -count);
    ServerSaveUtils::UpdateServerInfos("ItemUsePopup");
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshInventory);
    CheckOffers(row->dataId);
}

// --- the bag ----------------------------------------------------------------------------------------------------------

Task<> InventoryPopup::OpenSample()
{
    for (const auto& [id, amount] : std::initializer_list<std::pair<const char*, double>>{ { "item_goldBox", 250 }, { "item_guildRadeDiceBox", 20 }, { "item_stageBox", 3 },
             { "item_skillTicketEpic", 2 }, { "item_petSelectTicket", 1 }, { "item_enhanceStone", 1234 }, { "item_masteryBook", 70 }, { "item_ticket_weapon", 12 } })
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
    EventUtils::Listen(Shown(), EventName::RefreshInventory, { this, &InventoryPopup::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, { this, &InventoryPopup::ShowAmount });
}

void InventoryPopup::Show()
{
    CommonPopup::Show();
    selectItemInfo = nullptr;
    categoryTabGroup->Init({ .needFirstKeyInit = true });
}

static const char* const consumable = "Consumable";

void InventoryPopup::ClickCategoryTab(const std::string& key)
{
    allReceiveStageBoxButton->SetActive(key == consumable);
    _inventoryItemUse->Object().SetActive(key == consumable);
    RefreshItemSlots(key);
}

void InventoryPopup::RefreshItemSlots(const std::string& key)
{
    category = key;
    selectItemInfo = nullptr;
    itemInfos.clear();
    for (const MetaItemInfo* row : MetaInfoManager::metaItemInfos)
        if ((row->itemUseType == ItemUseType::None) == (key != consumable) && ItemUtils::IsShowItem(row))
            itemInfos.push_back(row);
    // A bag has room: the rows are full, and there are as many as one sees.
    constexpr std::size_t columns = 5, fewest = 4 * columns;
    std::vector<const MetaItemInfo*> places = itemInfos;
    places.resize(std::max(fewest, (places.size() + columns - 1) / columns * columns));
    itemSlotGenerator->Show<InventorySlot>(places, [this](InventorySlot& slot, const MetaItemInfo* row) { slot.SetInfo(row, { this, &InventoryPopup::ClickSlot }); });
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
    selectItemInfo = row;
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
    descText->SetText(Text(selectItemInfo->descId));
    UIUtils::Refresh(*contentSizeFitter);
    _inventoryItemUse->SetInfo(selectItemInfo);
}

void InventoryPopup::ShowAmount(Name itemId)
{
    if (selectItemInfo && selectItemInfo->dataId == itemId)
        countText->SetText(Format(Text("inventory_item_count"), NumberUtils::ComputeNumberString(ItemUtils::GetItemAmount(itemId), 2)));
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
    Give(found);
    std::ranges::for_each(opened, &CheckOffers);
    ServerSaveUtils::UpdateServerInfos("ItemUsePopup");
    RefreshItemSlots(category);
}

// --- a choice ---------------------------------------------------------------------------------------------------------

void InventoryTacticsSelectSlot::OnCreated()
{
    if (button)
        button->onClick.Add({ this, &InventoryTacticsSelectSlot::ClickSlot });
}

void InventoryTacticsSelectSlot::SetInfo(Name dataId, Handler<Name> onClick)
{
    onClickSlot = std::move(onClick);
    BuyItemSlot::SetInfo(dataId);
    const MetaSteleInfo* stele = MetaInfoManager::metaSteleInfos2.Find(dataId);
    steleTypeSprite->Object().SetActive(stele && stele->steleTypeImgPath);
    steleTypeSprite->ChangeSprite(stele ? stele->steleTypeImgPath : Name());
}

void InventoryTacticsSelectSlot::SetSelect(Name selectDataId)
{
    focusObject->SetActive(selectDataId && selectDataId == itemId);
}

void InventoryTacticsSelectSlot::ClickSlot()
{
    if (onClickSlot)
        onClickSlot(itemId);
}

Task<Ref<InventoryTacticsSelectPopup>> InventoryTacticsSelectPopup::CreatePopup(const MetaItemInfo* row)
{
    if (!row)
        co_return nullptr;
    const Ref<InventoryTacticsSelectPopup> popup = co_await PopupManager::CreatePopup<InventoryTacticsSelectPopup>();
    if (popup)
        popup->SetInfo(row);
    co_return popup;
}

Task<> InventoryTacticsSelectPopup::OpenSample()
{
    if (!ItemUtils::HasItem(ItemUtils::ITEM_ID_SKILL_SELECT_TICKET))
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_SKILL_SELECT_TICKET, 1);
    co_await CreatePopup(ItemUtils::FindItemInfo(ItemUtils::ITEM_ID_SKILL_SELECT_TICKET));
}

void InventoryTacticsSelectPopup::SetInfo(const MetaItemInfo* row)
{
    metaItemInfo = row;
    if (const Ticket* ticket = FindTicket(row->dataId); ticket && *ticket->help)
        titleText->SetText(LocalUtils::GetLocalText(ticket->help));
    ShowChoice({});
    const MetaBoxInfo* box = BoxUtils::FindBoxInfo(row->dataId);
    if (!box)
        return;
    const std::size_t count = std::min(box->itemIds.size(), box->itemAmounts.size());
    const auto slots = itemSlotGenerator->CreateSlots<InventoryTacticsSelectSlot>(count);
    for (std::size_t i = 0; i < slots.size(); i++) {
        slots[i]->SetInfo(box->itemIds[i], { this, &InventoryTacticsSelectPopup::ClickSlot });
        slots[i]->SetSelect({});
    }
}

void InventoryTacticsSelectPopup::ClickSlot(Name dataId)
{
    for (const auto& slot : itemSlotGenerator->GetSlots()) {
        if (dataId == selectDataId && slot->Get<InventoryTacticsSelectSlot>()->ItemId() == dataId)
            return ItemUtils::ShowInfo(dataId, *slot);
        slot->Get<InventoryTacticsSelectSlot>()->SetSelect(dataId);
    }
    ShowChoice(dataId);
}

// What it is, before the choice is final.
void InventoryTacticsSelectPopup::ShowChoice(Name dataId)
{
    selectDataId = dataId;
    const MetaTacticsInfo* row = ItemUtils::FindTacticsInfo(dataId);
    choiceSwitch->SetCase(row ? "select" : "noSelect");
    selectButton->SetRefusing(!row);
    if (!row)
        return;
    selectSlot->SetInfo(dataId);
    nameText->SetText(Text(row->localId));
    std::string elements;
    for (const ElementType type : row->elementTypes)
        if (const MetaElementInfo* element = ElementUtils::FindElementalInfo(type))
            elements += (elements.empty() ? "" : ", ") + Text(element->localId);
    elementText->SetText(elements);
    descText->SetText(TextUtils::GetParamDesc(Text(row->descId), row->levelParams, 1));
}

void InventoryTacticsSelectPopup::ClickSelectBtn()
{
    if (!metaItemInfo)
        return;
    const Name boxId = metaItemInfo->dataId;
    if (!selectDataId) {
        if (const Ticket* ticket = FindTicket(boxId); ticket && *ticket->help)
            ToastPopup::CreatePopup(ticket->help).Forget();
        return;
    }
    if (!ItemUtils::HasItem(boxId)) {
        ToastPopupWithImage::CreatePopupWithLackMsg(metaItemInfo).Forget();
        return;
    }
    if (!ItemUtils::FindTacticsInfo(selectDataId))
        return;
    ItemUtils::AddItemWithEvent(boxId, -1);
    Give({ { selectDataId, 1 } });
    CheckOffers(boxId);
    ServerSaveUtils::UpdateServerInfos("ItemUsePopup" + boxId.Text());
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshInventory);
    PopupManager::Instance()->HidePopup(this);
}
