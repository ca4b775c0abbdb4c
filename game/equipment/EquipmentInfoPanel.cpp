#include "equipment/EquipmentInfoPanel.h"
#include "battle/StatKeyUtils.h"
#include "displays/GainItemPopup.h"
#include "displays/GrowthButton.h"
#include "displays/HeroDisplay.h"
#include "displays/ItemDisplay.h"
#include "displays/StatLine.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Graphic.h"
#include "engine/Label.h"
#include "equipment/ContentsOptionInfoPopup.h"
#include "equipment/EquipUtils.h"
#include "equipment/EquipmentSlot.h"
#include "framework/ConfirmPopup.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SpriteChanger.h"
#include "framework/SuccessMotion.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

COMPONENT(EquipmentSlot)
COMPONENT(EquipmentInfoPanel)

using Row = MetaEquipmentInfo;

static bool IsMyth(const Row& row) { return row.rarityType == static_cast<int>(RarityType::Myth); }

// So many copies of a piece make the next one, be it by merging or as a Myth. Where no piece follows, they awaken this one; 0: they are of no more use.
static double NeededCopies(const Row& row)
{
    if (EquipUtils::LeadsToMerge(row))
        return row.requirePromotionAmount;
    if (const Row* myth = EquipUtils::FindNextEquipmentInfo(row))
        return myth->makeItemAmount;
    return EquipUtils::IsMaxAwakeLevel(row) ? 0 : row.requireAwakeAmount;
}

void EquipmentSlot::SetInfo(const Row& next)
{
    row = &next;
    Show({ .picture = next.imgPath,
        .rarityGroup = RarityGroup::Basic,
        .rarity = static_cast<RarityType>(next.rarityType),
        .isOwned = EquipUtils::IsOwnEquipment(next),
        .level = EquipUtils::GetEquipmentLevel(next),
        .awakening = static_cast<int>(EquipUtils::GetEquipmentAwakeLevel(next)),
        .copies = EquipUtils::GetEquipmentAmount(next),
        .needed = NeededCopies(next),
        .canAwaken = EquipUtils::CanEquipMerge(next) || EquipUtils::CanMakeRarityMyth(next) == MythCheck::Allowed,
        .isUsed = EquipUtils::IsEquipped(next),
        .name = next.localId,
        .desc = next.descId });
}

// --- what it shows ----------------------------------------------------------------------------------------------------

static Growth GrowthOf(const MetaEquipmentInfo& row)
{
    return { .level = EquipUtils::GetEquipmentLevel(row), .maxLevel = EquipUtils::GetEquipmentMaxLevel(row), .priceId = row.upgradePriceId };
}

void EquipmentInfoPanel::SetInfo(const Row& row)
{
    metaEquipmentInfo = &row;
    levelUpButton->SetInfo(&row,
        { .read = [&row] { return GrowthOf(row); },
            .price = [&row](double) { return EquipUtils::GetEquipmentLevelUpPrice(row); },
            .buy =
                [this, &row](double) {
                    const bool isRaised = EquipUtils::BuyEquipmentLevel(row);
                    if (isRaised)
                        levelUpFx->Play();
                    return isRaised;
                },
            .toastPlace = ToastPlace::underTitle });
    awakeButton->SetInfo(&row,
        { .read = [&row] { return Growth{ .level = EquipUtils::GetEquipmentAwakeLevel(row), .maxLevel = row.awakeMaxLevel, .priceId = row.dataId }; },
            .price = [&row](double) { return row.requireAwakeAmount; },
            .buy = [this](double) { return AskAndAwaken(); },
            .verb = "ui_awaken",
            .toastPlace = ToastPlace::underTitle });
    Refresh();
}

void EquipmentInfoPanel::Refresh()
{
    if (!metaEquipmentInfo)
        return;
    ShowValues();
    ShowButtons();
}

void EquipmentInfoPanel::ShowValues()
{
    const Row& row = *metaEquipmentInfo;
    equipmentSlot->SetInfo(row);
    nameText->SetText(Text(row.localId));
    const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, static_cast<RarityType>(row.rarityType));
    if (rarity)
        nameText->color = rarityText->color = rarity->rarityTextColor;
    rarityText->SetText(EquipUtils::GetRarityName(row));

    const double level = std::max(EquipUtils::GetEquipmentLevel(row), 1.0); // of one that isn't owned, what it would bring
    const double maxLevel = EquipUtils::GetEquipmentMaxLevel(row);
    levelDisplay->SetInfo(level, maxLevel);
    const bool canAwaken = EquipUtils::IsOwnEquipment(row) && !EquipUtils::IsMaxAwakeLevel(row); // once he has the copies
    awakeGainText->Object().SetActive(canAwaken);
    awakeGainText->SetText(Format(Text("equipment_awakeGain"), maxLevel, maxLevel + row.maxLevelPerAwake));
    const auto show = [level](StatLine& line, StatId stat, const ReinforceData& value) {
        line.Object().SetActive(static_cast<bool>(stat));
        if (stat)
            line.SetInfo(stat, value.GetValue(level));
    };
    show(*firstEquipStatSlot, row.firstStatId, row.firstValueReinforceData);
    show(*secondEquipStatSlot, row.secondStatId, row.secondValueReinforceData);
    const StatId own[] = { row.ownStatId, row.ownStatId2 };
    const double values[] = { row.ownValueReinforceData.GetValue(level), row.ownValueReinforceData2.GetValue(level) };
    ownStatText->SetText(StatKeyUtils::GetDescList(std::span(own).first(row.ownStatId2 ? 2 : 1), values));
}

void EquipmentInfoPanel::ShowButtons()
{
    const Row& row = *metaEquipmentInfo;
    const bool isOwned = EquipUtils::IsOwnEquipment(row), isWorn = EquipUtils::IsEquipped(row), isMyth = IsMyth(row);
    ownedObject->SetActive(isOwned);
    notOwnedText->Object().SetActive(!isOwned && !isMyth);
    levelUpButton->Get<TutorialEffectGenerator>()->LeadOnlyTo(EquipUtils::StepToRaise(row));
    awakeButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, EquipUtils::FindToAwaken(row.type) == &row);
    equipButton->SetRefusing(isWorn);
    equipText->SetText(Text(isWorn ? "ui_equipped" : "ui_equip"));

    btnContentsOption->Object().SetActive(isOwned && row.optionCount > 0);
    btnContentsOption->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, EquipUtils::FindToRoll(row.type) == &row);
    mergeButton->Object().SetActive(isOwned && EquipUtils::LeadsToMerge(row));
    const bool canMerge = EquipUtils::CanEquipMerge(row);
    mergeReddot->SetActive(canMerge);
    const bool canMake = isMyth && EquipUtils::CanMakeRarityMyth(row) == MythCheck::Allowed;
    for (const auto& [button, isAllowed] : { std::pair(&*mergeButton, canMerge), { &*makeMoreButton, canMake } })
        button->Get<GroupAlpha>()->alpha = isAllowed ? 1 : 0.5f; // a tap says what is missing
    makeButton->Object().SetActive(isMyth && !isOwned);
    makeButton->SetRefusing(!canMake);
    makeMoreButton->Object().SetActive(isMyth && isOwned);
    for (const auto& dot : makeRarityMythReddot)
        dot->SetActive(canMake);
    if (isMyth)
        for (PriceDisplay* price : { makePrice.Get(), makeMorePrice.Get() })
            price->SetInfo(row.makeItemDataId, row.makeItemAmount);
}

// --- what the player does ---------------------------------------------------------------------------------------------

void EquipmentInfoPanel::OnClickEquipButton()
{
    if (EquipUtils::IsEquipped(*metaEquipmentInfo))
        return;
    EquipUtils::SetEquipInfo(*metaEquipmentInfo);
    TryNewPiece();
}

// He has it in his hand from the next frame on.
LifeTask EquipmentInfoPanel::TryNewPiece()
{
    co_await GameTime::NextFrame();
    look->Strike();
    levelUpFx->Play();
}

bool EquipmentInfoPanel::AskAndAwaken()
{
    if (metaEquipmentInfo->rarityType < static_cast<int>(RarityType::Legend))
        return Awaken();
    YNPopup::CreatePopup("equipment_awake_warning", [this] {
        if (Awaken())
            SoundManager::PlayUI("Sfx_UI_LevelUp");
    }).Forget();
    return false; // which ends the hold
}

bool EquipmentInfoPanel::Awaken()
{
    const Row& row = *metaEquipmentInfo;
    if (EquipUtils::AddEquipmentAwakeLevel(row))
        return levelUpFx->Play(), true;
    if (EquipUtils::IsMaxAwakeLevel(row))
        ToastPopup::CreatePopup(LocalString::ThisIsMaxLevel, { ToastPlace::underTitle }).Forget();
    else
        ToastPopupWithImage::CreatePopupWithLackMsg(&row, { ToastPlace::underTitle }).Forget();
    return false;
}

void EquipmentInfoPanel::ShowMerged(const ItemAmounts& gained)
{
    ServerSaveUtils::UpdateServerInfos("EquipMerge");
    GainItemPopup::CreatePopup(gained).Forget();
}

void EquipmentInfoPanel::ClickMergeButton()
{
    const Row& row = *metaEquipmentInfo;
    if (EquipUtils::GetEquipmentAmount(row) < row.requirePromotionAmount)
        return ToastPopupWithImage::CreatePopupWithLackMsg(&row, { ToastPlace::underTitle }).Forget();
    ItemAmounts gained;
    EquipUtils::MergeEquip(row, 1, gained);
    if (gained.empty())
        return ToastPopup::CreatePopup(LocalString::cantMerge, { ToastPlace::underTitle }).Forget();
    ShowMerged(gained);
}

void EquipmentInfoPanel::ClickMakeRarityMyth()
{
    const Row& row = *metaEquipmentInfo;
    switch (EquipUtils::CanMakeRarityMyth(row)) {
    case MythCheck::AwakenFirst: {
        const Row* before = EquipUtils::FindEquipmentInfo(row.type, row.id - 1);
        return ToastPopup::CreatePopup(Format(Text("cant_make_myth_awake"), before ? Text(before->localId) : ""), { ToastPlace::underTitle }).Forget();
    }
    case MythCheck::Lacking: return ToastPopupWithImage::CreatePopupWithLackMsg(row.makeItemDataId, { ToastPlace::underTitle }).Forget();
    case MythCheck::Allowed: break;
    }
    EquipUtils::MakeRarityMythEquip(row);
    ServerSaveUtils::UpdateServerInfos("EquipMakeMyth");
    GainItemPopup::CreatePopup({ { row.dataId, 1 } }).Forget();
}

void EquipmentInfoPanel::OnClickContentsOption() { ContentsOptionInfoPopup::CreatePopup(OptionOwner(*metaEquipmentInfo)).Forget(); }
