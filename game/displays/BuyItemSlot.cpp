#include "displays/BuyItemSlot.h"
#include "data/SkillTables.h"
#include "engine/Label.h"
#include "equipment/EquipUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"
#include "tactics/ElementSlot.h"

COMPONENT(BuyItemSlot)

void BuyItemSlot::OnSetUp()
{
    GameObject* icon = Object().FindChild("icon");
    if (!icon)
        return;
    GameObject& slot = *icon->Parent();
    if (!itemSprite)
        itemSprite = icon->GetOrAdd<SpriteChanger>();
    if (!backSprite)
        backSprite = slot.GetOrAdd<SpriteChanger>();
    if (!button)
        button = slot.Get<UIButton>();
    if (GameObject* amount = slot.FindChild("amount"); amount && !amountText)
        amountText = amount->Get<Label>();
}

void BuyItemSlot::OnCreated()
{
    if (button)
        button->onClick.Add({ this, &BuyItemSlot::ClickItemButton });
}

void BuyItemSlot::ClickItemButton() { ItemUtils::ShowInfo(itemId, button ? button->Object() : Object(), itemToolTipDepth); }

static std::string Word(const std::string& localId) { return localId.empty() ? "" : LocalUtils::GetLocalText(localId); }

void BuyItemSlot::SetInfo(Name id, double amount)
{
    itemId = id;
    amountText->Object().SetActive(amount != 0);
    amountText->SetText(Word(preFixId) + (amount == -1 ? "?" : NumberUtils::ComputeNumberString(amount, displayGroupCount)) + Word(postFixId));
    const MetaImageInfo* row = ItemUtils::FindImageInfo(id);
    row ? itemSprite->ChangeSprite(row) : itemSprite->SetEmpty(); // a slot is used for many things, one after the other
    const auto hide = [](const auto& part) {
        if (part)
            part->Object().SetActive(false);
    };
    hide(rarityText), hide(propertyText), hide(propertySlotGenerator);

    const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, ItemUtils::GetItemRarityType(id));
    if (!rarity)
        return;
    if (tierSlotImage)
        tierSlotImage->color = rarity->raritySlotColor;
    if (backSprite)
        backSprite->ChangeSprite(rarity->rarityBackImgPath);
    if (frameSprite)
        frameSprite->ChangeSprite(rarity->rarityFrameImgPath);

    const MetaEquipmentInfo* equipment = EquipUtils::FindEquipmentInfo(id);
    if (equipment && rarityText) {
        rarityText->Object().SetActive(true);
        rarityText->SetText(EquipUtils::GetRarityName(*equipment));
        rarityText->color = rarity->rarityTextColor;
    }
    if (const MetaTacticsInfo* tactics = ItemUtils::FindTacticsInfo(id); tactics && propertySlotGenerator) {
        constexpr std::size_t all = 7;
        const std::size_t count = tactics->elementTypes.size() == all ? 0 : tactics->elementTypes.size();
        propertySlotGenerator->Object().SetActive(true);
        const auto slots = propertySlotGenerator->CreateSlots<ElementSlot>(count);
        for (std::size_t i = 0; i < slots.size(); i++)
            slots[i]->SetInfo(tactics->elementTypes[i]);
    }
}

void BuyItemSlot::ShowAll(SlotGenerator& slots, const ItemAmounts& goods)
{
    slots.Show<BuyItemSlot>(goods, [](BuyItemSlot& slot, const ItemAmount& item) { slot.SetInfo(item.itemId, item.amount); });
}
