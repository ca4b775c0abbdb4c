#include "player/InventoryTacticsSelectPopup.h"
#include "battle/ElementUtils.h"
#include "data/SkillTables.h"
#include "data/TextUtils.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/SwitchComponent.h"
#include "framework/UIButton.h"
#include "player/BoxUtils.h"
#include "player/ItemUtils.h"
#include "player/RewardUtils.h"
#include "quests/TutorialEffect.h"
#include "tactics/TacticsRules.h"
#include <algorithm>
#include <tuple>

COMPONENT(InventoryTacticsSelectSlot)
POPUP(InventoryTacticsSelectPopup)

// What he doesn't have yet comes first, then what he wears and can still awaken, then what this copy would awaken.
static std::tuple<bool, bool, bool, double> WorthOf(Name dataId)
{
    std::tuple<bool, bool, bool, double> worth;
    TacticsKinds::ForEach([&](TacticsType, auto kind) {
        if (const MetaTacticsInfo* row = kind()->FindMetaInfo(dataId)) {
            const bool canAwaken = !kind()->IsAwakeMaxLevel(row);
            worth = { !kind()->IsOwn(row->id), canAwaken && kind()->IsEquipped(row, PlayerUtils::GetCurrentStagePresetId()),
                canAwaken && kind()->GetAmount(row->id) + 1 >= kind()->GetAwakenPriceAmount(row), kind()->GetWorth(*row) };
        }
    });
    return worth;
}

static std::string QuestionOf(Name boxId) { return boxId.Text() + "_help"; } // "Choose a skill"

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
    ShowOwned();
}

// As on the page of such pieces: its level, and a seal on what is worn.
void InventoryTacticsSelectSlot::ShowOwned()
{
    level->SetText("");
    seal->SetActive(false);
    TacticsKinds::ForEach([this](TacticsType, auto kind) {
        const MetaTacticsInfo* row = kind()->FindMetaInfo(itemId);
        if (!row || !kind()->IsOwn(row->id))
            return;
        level->SetText("Lv." + std::to_string(kind()->GetLevel(row->id)));
        seal->SetActive(kind()->IsEquipped(row, PlayerUtils::GetCurrentStagePresetId()));
    });
}

void InventoryTacticsSelectSlot::SetSelect(Name selectDataId) { focusObject->SetActive(selectDataId && selectDataId == itemId); }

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
    titleText->SetText(Text(QuestionOf(row->dataId)));
    ShowChoice({});
    const MetaBoxInfo* box = BoxUtils::FindBoxInfo(row->dataId);
    if (!box)
        return;
    const std::size_t count = std::min(box->itemIds.size(), box->itemAmounts.size());
    const auto slots = itemSlotGenerator->CreateSlots<InventoryTacticsSelectSlot>(count);
    const auto best = std::ranges::max_element(box->itemIds, {}, &WorthOf);
    for (std::size_t i = 0; i < slots.size(); i++) {
        slots[i]->SetInfo(box->itemIds[i], { this, &InventoryTacticsSelectPopup::ClickSlot });
        slots[i]->SetSelect({});
        slots[i]->Get<TutorialEffectGenerator>()->SetLeads(comesFirst, box->itemIds[i] == *best);
    }
}

void InventoryTacticsSelectPopup::ClickSlot(Name dataId)
{
    for (const auto& slot : itemSlotGenerator->GetSlots()) {
        if (dataId == selectDataId && slot->Get<InventoryTacticsSelectSlot>()->ItemId() == dataId)
            return ItemUtils::ShowInfo(dataId, *slot);
        slot->Get<InventoryTacticsSelectSlot>()->SetSelect(dataId);
        slot->Get<TutorialEffectGenerator>()->SetLeads(comesFirst, false); // he has made up his mind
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
    if (!selectDataId)
        return ToastPopup::CreatePopup(QuestionOf(boxId)).Forget();
    if (!ItemUtils::HasItem(boxId))
        return ToastPopupWithImage::CreatePopupWithLackMsg(metaItemInfo).Forget();
    if (!ItemUtils::FindTacticsInfo(selectDataId))
        return;
    ItemUtils::AddItemWithEvent(boxId, -1);
    RewardUtils::Give({ { selectDataId, 1 } }, "ItemUsePopup" + boxId.Text());
    BoxUtils::CheckOffers(boxId);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshInventory);
    PopupManager::Instance()->HidePopup(this);
}
