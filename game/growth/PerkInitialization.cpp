/*
 * Shows the perk tree of the preset in force and the sheet on which a perk is raised.
 * PerkInitialization fills one PerkSlot for each step, and a tapped PerkIconSlot comes back
 * through OnClickPerk, which marks it and opens PerkInfoPopup. Levels are changed in PerkUtils;
 * its RefreshPerkUI event makes the tree and the sheet read them anew, so neither keeps levels of
 * its own. RefreshStagePreset moves the page to another preset, and HidePerkInfoPopup closes the
 * sheet when the page leaves the perk.
 */
#include "growth/PerkInitialization.h"
#include "displays/Presets.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/PerkUtils.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/TutorialEffect.h"

COMPONENT(PerkIconSlot)
COMPONENT(PerkSlot)
COMPONENT(PerkInitialization)
POPUP(PerkInfoPopup)
TAB_PAGE(GrowthPages, CharacterTrainingType::Perk, PerkInitialization, "templates/growth/PerkPage")

static constexpr std::string_view PRESET_PREFIX = "preset_";

// --- one perk ---------------------------------------------------------------------------------------------------------

void PerkIconSlot::SetPerkInfo(const MetaPerkInfo* row, Handler<const MetaPerkInfo*> onClick)
{
    const Color full = Color32{ 255, 208, 74 }, begun = Color32{ 255, 240, 204 }, open = Color32{ 233, 217, 208 }, locked = Color32{ 110, 96, 112 };
    metaPerkInfo = row;
    callbackClick = std::move(onClick);
    // Levels and locks come from the preset in force, not from the chosen tab, so the tab has to
    // be brought in line first, as ShowPresetInForce does.
    const int level = PerkUtils::GetSkillLevel(PerkUtils::GetSelectPerkPreset(), row->id);
    const bool isLocked = PerkUtils::IsPerkLocked(*row);
    perkIconSprite->SetPicture(row->iconImgPath);
    perkIconSprite->Object().SetActive(!isLocked);
    // A lock outweighs the level. With a maxLevel of 5, level 0 is open, 1 to 4 are begun and 5 is
    // full.
    perkBackSprite->color = isLocked ? locked : level >= row->maxLevel ? full : level > 0 ? begun : open;
    fullLight->SetActive(!isLocked && level >= row->maxLevel);
    padlock->SetActive(isLocked);
    progressGaugeDisplay->Object().SetActive(!isLocked);
    progressGaugeDisplay->SetInfo(level, row->maxLevel);
    // Behind locked ones it says nothing: the words stand at the next that can open.
    const bool isFurther = PerkUtils::LacksParents(*row) && std::ranges::none_of(row->requireMaxLevelPerkIds, [](Name parent) {
        // Ids without a row are passed over. If A is open but below its top, B needs A and C needs
        // B, then B shows its condition and C stays silent, because B is itself locked.
        const MetaPerkInfo* before = PerkUtils::FindMetaPerkInfoByDataId(parent);
        return before && !PerkUtils::IsPerkLocked(*before);
    });
    textLockMsg->SetText(isFurther ? "" : PerkUtils::GetLockText(*row));
}

// To those that need this one, gold once it is at its top.
void PerkSlot::ShowCords(const MetaPerkInfo& row)
{
    const Color lit = Color32{ 255, 214, 89 }, dark = Color32{ 138, 106, 114 };
    for (const MetaPerkInfo* child : PerkUtils::GetChildren(row)) {
        // A child more than one place away counts as a neighbour. From slot 2 to slot 3 the side
        // is 2, so the cord is 3 * 1 + 2 = 5; from slot 1 to slot 3 it is cord 2.
        const int side = std::clamp(child->slotIndex - row.slotIndex, -1, 1) + 1;
        if (const auto place = static_cast<std::size_t>(3 * (row.slotIndex - 1) + side); place < cords.size()) {
            cords[place]->Object().SetActive(true);
            cords[place]->color = PerkUtils::IsMaxLevel(row) ? lit : dark;
        }
    }
}

// Hides all icons and cords first, since the same row is filled again at each refresh and would
// otherwise keep those of former perks.
void PerkSlot::SetInfo(const std::vector<const MetaPerkInfo*>& perks, const Handler<const MetaPerkInfo*>& onClick)
{
    for (const auto& icon : perkIconList)
        icon->Object().SetActive(false);
    for (const auto& cord : cords)
        cord->Object().SetActive(false);
    const MetaPerkInfo* next = PerkUtils::FindNext();
    for (const MetaPerkInfo* row : perks)
        if (row->slotIndex >= 1 && static_cast<std::size_t>(row->slotIndex) <= perkIconList.size()) {
            PerkIconSlot& icon = *perkIconList[static_cast<std::size_t>(row->slotIndex) - 1];
            icon.Object().SetActive(true);
            icon.SetPerkInfo(row, onClick);
            ShowCords(*row);
            // GetOrAdd, as this runs at each refresh and must not pile up generators. At most one
            // perk of the whole tree is `next`.
            icon.Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(makesStronger, row == next);
        }
}

// Comes after SetInfo. A hidden icon may have no row yet, so the active check has to stay in front
// of Row().
void PerkSlot::SetSelect(int perkId)
{
    for (const auto& icon : perkIconList)
        icon->SetSelect(icon->Object().IsActiveSelf() && icon->Row()->id == perkId);
}

// --- the tree ---------------------------------------------------------------------------------------------------------

void PerkInitialization::OnCreated() { perkUITab->SetOnSetTab({ this, &PerkInitialization::OnClickPreset }); }
void PerkInitialization::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshPerkUI, [this] {
        Refresh();
        if (PerkUtils::GetPresetPerkLevelSum(currentPresetId) == 0) // reset: further down there are only locks
            ScrollRectUtils::ScrollToStart(*steps);
    });
    EventUtils::Listen(Shown(), EventName::RefreshStagePreset, { this, &PerkInitialization::FollowPreset });
}
void PerkInitialization::OnDisabled() { EventUtils::TriggerEventListener(EventName::HidePerkInfoPopup); }

void PerkInitialization::Init(std::string) { ShowPresetInForce(); }

void PerkInitialization::ShowPresetInForce()
{
    // Set before the tab, so that OnClickPreset, if it were called for it, would find the same
    // preset and choose nothing. Preset 3 gives the key preset_03, which OnClickPreset reads back
    // as 3.
    currentPresetId = PerkUtils::GetSelectPerkPreset();
    perkUITab->SetTab(Format(std::string(PRESET_PREFIX) + "{0:D2}", currentPresetId), { .isForceRefresh = true, .isNotify = false });
    Refresh();
}

// The player has chosen another one, or he fights on meanwhile: a boss may have another one than the road, and points go into that in force.
void PerkInitialization::FollowPreset()
{
    // The event can come while the perk preset stays the same; the open sheet and the scroll
    // position are then left alone.
    if (currentPresetId == PerkUtils::GetSelectPerkPreset())
        return;
    // Before ShowPresetInForce, whose Refresh draws the mark from selectedPerkId.
    LeavePerk();
    ShowPresetInForce();
    ScrollRectUtils::ScrollToStart(*steps);
}

void PerkInitialization::LeavePerk()
{
    EventUtils::TriggerEventListener(EventName::HidePerkInfoPopup);
    selectedPerkId = -1;
}

void PerkInitialization::Refresh()
{
    perkPointIcon->SetPicture(ItemUtils::FindImageInfo(PerkUtils::ITEM_ID_PERK_POINT)->imgPath);
    perkPointText->SetText(FormatNumber(PerkUtils::GetRemainPerPoint(currentPresetId), "N0"));
    resetButton->alpha = PerkUtils::GetPresetPerkLevelSum(currentPresetId) > 0 ? 1 : 0.5f; // a tap says that there is nothing to reset
    steps->Show<PerkSlot>(PerkUtils::GetPerkInfosGroupedByStep(), [this](PerkSlot& slot, const auto& perks) {
        slot.SetInfo(perks, { this, &PerkInitialization::OnClickPerk });
        slot.SetSelect(selectedPerkId);
    });
}

// A key without the prefix stands for preset 1. If Choose refuses, ShowPresetInForce puts the tab
// back; if it agrees, nothing more is done here, and the page moves in FollowPreset once
// RefreshStagePreset comes.
void PerkInitialization::OnClickPreset(const std::string& key)
{
    int preset = 1;
    if (key.starts_with(PRESET_PREFIX))
        ReadNumber(key.substr(PRESET_PREFIX.size()), preset);
    if (preset != currentPresetId && !Presets::Choose(PresetKind::Perks, preset))
        ShowPresetInForce();
}

void PerkInitialization::OnClickPerk(const MetaPerkInfo* row)
{
    selectedPerkId = row->id;
    Refresh();
    // Step 4 is slot 3. This holds while the steps in the table run from 1 without a gap, because
    // GetPerkInfosGroupedByStep makes no row for a missing step.
    ScrollRectUtils::ScrollToCenter_Vertical(treeView.Get(), steps->GetSlots()[static_cast<std::size_t>(row->stepIndex) - 1]->Rect(), -140);
    PerkInfoPopup::CreatePopup(row).Forget();
    // Stays so until PerkInfoPopup::OnDisabled passes nullptr.
    TutorialEffectGenerator::KeepInPlace(treeView.Get());
}

void PerkInitialization::ClickPoints() { ItemUtils::ShowToolTip(PerkUtils::ITEM_ID_PERK_POINT, perkPointIcon->Object()); }
void PerkInitialization::ClickReset()
{
    LeavePerk();
    Refresh();
    PerkUtils::TryResetPreset();
}

// --- its sheet --------------------------------------------------------------------------------------------------------

void PerkInfoPopup::OnCreated()
{
    CommonPopup::OnCreated();
    levelUPButton->AddPointerDownEvent({ this, &PerkInfoPopup::LevelUp });
    levelUPButton->Object().Add<TutorialEffectGenerator>().AddGuideQuestType(makesStronger);
}

Task<> PerkInfoPopup::OpenSample() { co_await CreatePopup(MetaInfoManager::metaPerkInfos[0]); }

void PerkInfoPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshPerkUI, { this, &PerkInfoPopup::Refresh });
    EventUtils::Listen(Shown(), EventName::HidePerkInfoPopup, Handler<>([this] { PopupManager::Instance()->HidePopup(this); }));
}
void PerkInfoPopup::OnDisabled()
{
    TutorialEffectGenerator::KeepInPlace(nullptr);
    ServerSaveUtils::UpdateServerInfos("PerkLevelUp");
}

void PerkInfoPopup::SetInfo(const MetaPerkInfo* row)
{
    if (row != currMetaPerkInfo)
        levelUPButton->OnPointerUpEvent(); // a hold was for the other one
    currMetaPerkInfo = row;
    Refresh();
}

void PerkInfoPopup::Refresh()
{
    // There is no row until SetInfo, yet OnEnabled listens for RefreshPerkUI in any case.
    const MetaPerkInfo* row = currMetaPerkInfo;
    if (!row)
        return;
    const int preset = PerkUtils::GetSelectPerkPreset();
    const bool isTooDear = PerkUtils::GetRemainPerPoint(preset) < row->levelUpPrice, isFull = PerkUtils::IsMaxLevel(*row);
    // No handler is given, so a tap on this icon does nothing.
    perkIconSlot->SetPerkInfo(row);
    textPerkName->SetText(Text(row->nameId));
    textLevel->SetText("Lv." + std::to_string(PerkUtils::GetSkillLevel(preset, row->id)) + " / " + std::to_string(row->maxLevel));
    textStatDesc->SetText(PerkUtils::GetPerkDescText(preset, *row));
    perkPriceIcon->SetPicture(ItemUtils::FindImageInfo(row->levelUpPriceId)->imgPath);
    perkPriceText->SetText(FormatNumber(row->levelUpPrice, "N0"));
    perkPriceText->color = isTooDear ? Color32{ 0xFF, 0xB5, 0xA3 } : Color32{ 255, 255, 255 }; // as other prices
    price->SetActive(!isFull);
    levelUpText->SetText(Text(isFull ? "ui_max" : "ui_levelUp"));
    // The same three cases in which TryLevelUp turns a row down; the two have to stay in step.
    levelUPButton->Get<UIButton>()->SetRefusing(isFull || isTooDear || PerkUtils::IsPerkLocked(*row));
}

void PerkInfoPopup::LevelUp()
{
    // TryLevelUp has already told the player why. Without switching off the pointer-down, a button
    // still held could ask again and bring up one toast after another.
    if (!PerkUtils::TryLevelUp(currMetaPerkInfo))
        return levelUPButton->SetPointerDownEvent(false);
    levelUpFx->Play();
    SoundManager::PlayUI("Sfx_UI_LevelUp");
}
