#include "equipment/CostumeCaseInitializer.h"
#include "battle/PlayerSpawn.h"
#include "battle/StatKeyUtils.h"
#include "displays/HeroDisplay.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "equipment/ContentsOptionInfoPopup.h"
#include "equipment/CostumeAwakePopup.h"
#include "equipment/CostumeUtils.h"
#include "equipment/OptionRoller.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SlotRows.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "growth/CharacterTrainingPopup.h"
#include "player/ItemUtils.h"
#include "tactics/TacticsPopup.h"

COMPONENT(CostumeSlot)
COMPONENT(CostumeCaseInitializer)
TAB_PAGE(TacticsPages, TacticsTab::Costume, CostumeCaseInitializer, "templates/equipment/CostumePage")

using Row = MetaCostumeInfo;

static const MetaItemRarityInfo* RarityOf(const Row& row)
{
    return ItemRarityUtils::FindMetaItemRarity(RarityGroup::Costume, static_cast<RarityType>(row.rarityType));
}

// --- a card -----------------------------------------------------------------------------------------------------------

void CostumeSlot::SetInfo(const Row& row, int presetIndex)
{
    const bool isOwned = CostumeUtils::IsOwnCostume(row.id), isGarment = row.costumeType == CostumeType::ARMOR;
    costumeSkeleton->Object().SetActive(isGarment);
    costumeSprite->Object().SetActive(!isGarment);
    if (isGarment) {
        costumeSkeleton->ShowCostume(row.id, PlayerUtils::GetSwordSkinId(CostumeUtils::GetEquipCostumeId(CostumeType::WEAPON, presetIndex)));
        costumeSkeleton->SetLight(isOwned ? HeroLight::Usual : HeroLight::OutOfReach);
        costumeSkeleton->SetStill(true);
    } else
        costumeSprite->SetPicture(row.imgPath);
    costumeName->SetText(Text(row.localId));
    if (const MetaItemRarityInfo* rarity = RarityOf(row))
        backSprite->color = rarity->raritySlotColor;
    equipObject->SetActive(CostumeUtils::IsEquippedCostume(&row, presetIndex));
    hideObject->SetActive(!isOwned && !isGarment);
    const int awakening = CostumeUtils::GetAwakeLevel(row.id);
    awakeLevelText->SetText(awakening > 0 ? "+" + std::to_string(awakening) : "");
}

void CostumeSlot::SetSelect(bool isSelected) { focusObject->SetActive(isSelected); }

// --- the page ---------------------------------------------------------------------------------------------------------

void CostumeCaseInitializer::OnCreated()
{
    _tabGroupGostumeType->SetOnSetTab([this](const std::string&) { RefreshCostumeSlots(); });
}

void CostumeCaseInitializer::OnEnabled()
{
    PresetPage::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshContentsOption, { this, &CostumeCaseInitializer::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshCostumeAwakeInfo, { this, &CostumeCaseInitializer::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshCostumeInfo, Handler<int>(this, &CostumeCaseInitializer::RefreshInfo));
}

void CostumeCaseInitializer::Open()
{
    selected = nullptr;
    _tabGroupGostumeType->Init({ .needFirstKeyInit = true });
    ShowChosen();
}

void CostumeCaseInitializer::Refresh()
{
    RefreshCostumeSlots();
    ShowChosen();
}

void CostumeCaseInitializer::RefreshCostumeSlots()
{
    constexpr std::size_t inARow = 4;
    const CostumeType type = EnumFromName<CostumeType>(_tabGroupGostumeType->GetKey()).value_or(CostumeType::ARMOR);
    SlotRows::Show<CostumeSlot>(
        *costumes, CostumeUtils::GetInOrder(type), inARow,
        [this](CostumeSlot& slot, const Row* row) {
            slot.SetInfo(*row, Preset());
            slot.SetSelect(row == selected);
            slot.onClick.Clear();
            slot.onClick.Add([this, row] { ClickCostumeSlot(*row); });
        },
        EnumName(type));
}

void CostumeCaseInitializer::ClickCostumeSlot(const Row& row)
{
    selected = selected == &row ? nullptr : &row;
    Refresh();
}

void CostumeCaseInitializer::ShowChosen()
{
    const auto worn = [this](CostumeType type) {
        return selected && selected->costumeType == type ? selected->id : CostumeUtils::GetEquipCostumeId(type, Preset());
    };
    look->ShowCostume(worn(CostumeType::ARMOR), PlayerUtils::GetSwordSkinId(worn(CostumeType::WEAPON)));
    infoPanel->SetActive(selected);
    const bool isOwned = selected && CostumeUtils::IsOwnCostume(selected->id);
    ownedObject->SetActive(isOwned);
    notOwnedObject->SetActive(selected && !isOwned && selected->navigationType);
    chooseHint->SetActive(!selected);
    if (!selected)
        return;

    const Row& row = *selected;
    nameText->SetText(Text(row.localId));
    if (const MetaItemRarityInfo* rarity = RarityOf(row)) {
        rarityText->SetText(Text(rarity->rarityNameId));
        nameText->color = rarityText->color = rarity->rarityTextColor;
    }
    const int awakening = CostumeUtils::GetAwakeLevel(row.id);
    awakeText->SetText(awakening > 0 ? "+" + std::to_string(awakening) : "");
    _ownDescText->SetText(row.ownStatId ? StatKeyUtils::GetDescWithParam(row.ownStatId, row.ownStatValue) : Text("empty"));

    optionObject->SetActive(row.optionCount > 0);
    const OptionOwner owner(row);
    if (isOwned)
        _optionDescSlotGenerator->Show<OptionLine>(
            ContentsOptionUtils::GetSlots(owner), [&](OptionLine& line, const ContentsOptionInfo* slot) { line.Show(owner, slot->optionId, slot->Rarity()); });
    else
        for (OptionLine* line : _optionDescSlotGenerator->CreateSlots<OptionLine>(static_cast<std::size_t>(row.optionCount)))
            line->Show(owner, 0, RarityType::Common);
    _optionChangeButton->Object().SetActive(isOwned);

    equipText->SetText(Text(CostumeUtils::IsEquippedCostume(&row, Preset()) ? "ui_unequip" : "ui_equip"));
    _awakePopupButton->Object().SetActive(!CostumeUtils::IsNonAwake(row));
    shortcutText->SetText(Text(row.navigationType == "Shop" ? "ui_shop" : "ui_promotion"));
}

// --- what the player does ---------------------------------------------------------------------------------------------

void CostumeCaseInitializer::OnClickEquipButton()
{
    if (CostumeUtils::IsEquippedCostume(selected, Preset()))
        CostumeUtils::UnEquipCostume(selected, Preset());
    else
        CostumeUtils::EquipCostume(selected->id, Preset());
    Refresh();
}

void CostumeCaseInitializer::OnClickAwakePopup() { CostumeAwakePopup::CreatePopup(*selected).Forget(); }

void CostumeCaseInitializer::OnClickChangeOption()
{
    if (!ContentsOptionUtils::RefusesChange())
        ContentsOptionInfoPopup::CreatePopup(OptionOwner(*selected)).Forget();
}

void CostumeCaseInitializer::OnClickShortcut()
{
    if (selected->navigationType == "Shop")
        PopupManager::Instance()->LeadTo("ShopPopup", "Limited", "Costume");
    else
        PopupManager::Instance()->LeadTo("CharacterTrainingPopup", KeyOf(CharacterTrainingType::Promotion));
}
