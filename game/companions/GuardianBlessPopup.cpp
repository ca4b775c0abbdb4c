#include "companions/GuardianBlessPopup.h"
#include "battle/StatKeyUtils.h"
#include "companions/GuardianUtils.h"
#include "displays/GrowthSlot.h"
#include "displays/ItemDisplay.h"
#include "displays/StatLine.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Figure.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "player/ContentsLockUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

COMPONENT(GuardianBlessOptionSlot)
POPUP(GuardianBlessInfoPopup)
POPUP(GuardianBlessOptionProbInfoPopup)

static constexpr ToastPlace overPopup{ 0.5f, 520 };
static constexpr const char* optionTab = "Option";
static constexpr const char* optionContents = "Tactics_Guardian_Option";
static const MetaGuardianInfo& Sample() { return **MetaInfoManager::metaGuardianInfos1.begin(); }
static std::string ValueOf(const MetaGuardianOptionInfo& row, RarityType rarity)
{
    return "+" + row.statValues[static_cast<std::size_t>(rarity)].GetDisplayValue(1);
}

// --- a rolled blessing ------------------------------------------------------------------------------------------------

void GuardianBlessOptionSlot::OnCreated()
{
    rerollButton->AddPointerDownEvent({ this, &GuardianBlessOptionSlot::Reroll });
    rerollButton->AddPointerUpEvent(&GuardianOptionUtils::ApplyAndSaveChangedOptions);
}

void GuardianBlessOptionSlot::SetInfo(const MetaGuardianInfo& nextGuardian, int nextSlot)
{
    if (guardian != &nextGuardian)
        rerollButton->OnPointerUpEvent(); // a hold was for the other one
    guardian = &nextGuardian;
    slot = nextSlot;
    Refresh();
}

void GuardianBlessOptionSlot::Refresh()
{
    const ContentsOptionGuardianInfo* option = GuardianOptionUtils::FindSlotOption(guardian->dataId, slot);
    const MetaGuardianOptionInfo* row = GuardianOptionUtils::FindMetaInfo(option);
    const MetaItemRarityInfo* rarity = row ? ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, option->optionRarity) : nullptr;
    const Color tint = rarity ? Color(rarity->rarityTextColor) : Color(0.56f, 0.6f, 0.63f);
    ground->color = tint;
    rarityText->Object().SetActive(rarity);
    rarityText->SetText(rarity ? Text(rarity->rarityNameId) : "");
    rarityText->color = tint;
    nameText->SetText(row ? StatKeyUtils::GetDescName(row->statId) : Text("empty"));
    valueText->SetText(row ? ValueOf(*row, option->optionRarity) : "");
    const bool isLocked = option && option->isLock;
    lockButton->SetActive(option);
    lockIcon->SetPicture(isLocked ? "icon/padlock#FFDF8C" : "icon/padlock-open#A9BBBC");
    rerollButton->Get<UIButton>()->SetRefusing(isLocked);
    if (const MetaGuardianOptionInfo* price = GuardianOptionUtils::GetSlotPriceMetaInfo(guardian->dataId, slot))
        rerollPriceDisplay->SetInfo(price->priceId, price->priceAmount);
    hideGbj->SetActive(!GuardianOptionUtils::IsSlotUnlocked(guardian->dataId, slot));
    const std::string opens = Format(Text("guardian_option_opens"), GuardianOptionUtils::GetSlotUnlockLevel(guardian->dataId, slot));
    hideDescText->SetText(GuardianUtils::IsContracted(guardian->id) ? opens : Text("guardian_contract_first"));
}

void GuardianBlessOptionSlot::Stop()
{
    rerollButton->SetPointerDownEvent(false);
    GuardianOptionUtils::ApplyAndSaveChangedOptions();
}

bool GuardianBlessOptionSlot::Roll()
{
    if (!GuardianOptionUtils::RollSlot(guardian->dataId, slot))
        return false;
    levelUpFx->Play();
    SoundManager::PlayUI("Sfx_UI_LevelUp");
    Refresh();
    return true;
}

// A hold ends with it, and the next press asks first.
static bool IsPrecious(const ContentsOptionGuardianInfo* option) { return option && option->optionRarity >= RarityType::Legend; }

void GuardianBlessOptionSlot::Reroll()
{
    const ContentsOptionGuardianInfo* option = GuardianOptionUtils::FindSlotOption(guardian->dataId, slot);
    const MetaGuardianOptionInfo* price = GuardianOptionUtils::GetSlotPriceMetaInfo(guardian->dataId, slot);
    if (option && option->isLock) {
        Stop();
        ToastPopup::CreatePopup("guardian_option_lock_msg", { overPopup }).Forget();
    } else if (price && !ItemUtils::HasItem(price->priceId, price->priceAmount)) {
        Stop();
        ToastPopupWithImage::CreatePopupWithLackMsg(price->priceId, { overPopup }).Forget();
    } else if (IsPrecious(option)) {
        Stop();
        YNPopup::CreatePopup("optionSOverAlert", [self = Ref(this)] {
            if (self && self->Roll())
                GuardianOptionUtils::ApplyAndSaveChangedOptions();
        }).Forget();
    } else if (!Roll() || IsPrecious(GuardianOptionUtils::FindSlotOption(guardian->dataId, slot)))
        Stop();
}

void GuardianBlessOptionSlot::OnClickLockButton()
{
    ContentsOptionGuardianInfo* option = GuardianOptionUtils::FindSlotOption(guardian->dataId, slot);
    if (!option)
        return;
    GuardianOptionUtils::ToggleSlotLock(*option);
    Refresh();
    ToastPopup::CreatePopup(option->isLock ? "guardian_option_lock_on" : "guardian_option_lock_off", { .place = overPopup, .isDone = true }).Forget();
}

// --- all of a guardian's ----------------------------------------------------------------------------------------------

Task<> GuardianBlessInfoPopup::OpenSample() { co_await CreatePopup(Sample()); }

void GuardianBlessInfoPopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabGroupBase->SetOnSetTab({ this, &GuardianBlessInfoPopup::OnClickTab });
    tabGroupBase->SetCallbackDisableTab(
        [](const std::string&) { ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(optionContents), { overPopup }).Forget(); });
}

void GuardianBlessInfoPopup::SetInfo(const MetaGuardianInfo* row)
{
    metaGuardianInfo = row;
    guardianNameText->SetText(Text(row->localId));
    figure->SetFigure(row->imgPathLarge);
    figure->Play("idle_01");
    figure->color = GuardianUtils::IsContracted(row->id) ? Color() : Color(0.1f, 0.13f, 0.2f);
    tabGroupBase->SetDisableKey(optionTab, !ContentsLockUtils::CanEnterContents(optionContents));
    tabGroupBase->Init(); // where the player was last
}

void GuardianBlessInfoPopup::Step(int by) { SetInfo(GuardianUtils::Neighbour(*metaGuardianInfo, by)); }
void GuardianBlessInfoPopup::OnClickOptionProbInfoBtn()
{
    if (const auto slots = GuardianOptionUtils::GetSlots(metaGuardianInfo->dataId); !slots.empty())
        GuardianBlessOptionProbInfoPopup::CreatePopup(*metaGuardianInfo, slots.front()).Forget();
}

void GuardianBlessInfoPopup::OnClickTab(const std::string& key)
{
    if (!metaGuardianInfo)
        return;
    const auto options = GuardianOptionUtils::GetSlots(metaGuardianInfo->dataId);
    const bool isOptions = key == optionTab;
    const Name guardian = metaGuardianInfo->dataId;
    itemDisplay->SetInfo(
        isOptions && !options.empty() ? GuardianOptionUtils::GetSlotPriceMetaInfo(guardian, options.front())->priceId : metaGuardianInfo->levelUpPriceId);
    reinforcePage->SetActive(!isOptions);
    optionPage->SetActive(isOptions);
    if (isOptions)
        optionSlotGenerator->Show<GuardianBlessOptionSlot>(
            options, [this](GuardianBlessOptionSlot& slot, int number) { slot.SetInfo(*metaGuardianInfo, number); });
    else
        ShowStats();
    LeadOn();
}

void GuardianBlessInfoPopup::ShowStats()
{
    const std::string lock = GuardianUtils::IsContracted(metaGuardianInfo->id) ? "" : Text("guardian_contract_first");
    const auto rows = GuardianStatUtils::FindMetaInfos(metaGuardianInfo->dataId);
    const bool canRise = !GuardianUtils::IsMaxLevel(metaGuardianInfo);
    limitText->SetText(!canRise ? "" : Format(Text("ui_blessingLimit"), rows.empty() ? 0 : rows.front()->maxLevelBonusPerGuardianLevel));
    reinforceSlotGenerator->Show<GrowthSlot>(rows, [&](GrowthSlot& slot, const MetaGuardianStatInfo* row) {
        const auto read = [row, lock] {
            const double level = GuardianStatUtils::GetStatLevel(*row);
            return Growth{ .level = level,
                .maxLevel = GuardianStatUtils::GetMaxLevel(*row),
                .priceId = row->priceId,
                .lock = lock,
                .picture = row->imgPath,
                .name = row->localId,
                .worth = "+" + row->statReinforceData.GetDisplayValue(level),
                .isFaint = level == 0 };
        };
        slot.SetInfo(row,
            { .read = read,
                .price = [row](double) { return GuardianStatUtils::GetLevelUpPriceAmount(*row); },
                .buy =
                    [row, this](double) {
                        const bool isRaised = GuardianStatUtils::BuyStatLevel(*row);
                        LeadOn();
                        return isRaised;
                    },
                .fullMessage = "max_level_msg",
                .sound = "Sfx_UI_Growth_Guardian",
                .toastPlace = overPopup });
    });
}

void GuardianBlessInfoPopup::LeadOn()
{
    const auto rows = GuardianStatUtils::FindMetaInfos(metaGuardianInfo->dataId);
    const MetaGuardianStatInfo* next = GuardianStatUtils::FindToBless();
    const bool isElsewhere = optionPage->IsActive();
    tabGroupBase->FindTab("Reinforce")
        ->Object()
        .GetOrAdd<TutorialEffectGenerator>()
        .SetLeads(makesStronger, isElsewhere && std::ranges::find(rows, next) != rows.end());
    for (std::size_t i = 0; i < rows.size() && !isElsewhere; i++)
        reinforceSlotGenerator->GetSlots()[i]->GetInChildren<GrowthButton>()->Get<TutorialEffectGenerator>()->LeadOnlyTo( // a hold goes on
            rows[i] == next ? std::optional(makesStronger) : std::nullopt);
}

// --- chances ----------------------------------------------------------------------------------------------------------

Task<> GuardianBlessOptionProbInfoPopup::OpenSample() { co_await CreatePopup(Sample(), 1); }

void GuardianBlessOptionProbInfoPopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabGroup->SetOnSetTab({ this, &GuardianBlessOptionProbInfoPopup::OnClickTab });
}

void GuardianBlessOptionProbInfoPopup::SetInfo(const MetaGuardianInfo* row, int nextSlot)
{
    guardian = row;
    slot = nextSlot;
    const auto slots = GuardianOptionUtils::GetSlots(row->dataId);
    titleText->SetText(Format(Text("guardian_option_prob_title"), slot));
    btnLeftArrow->SetActive(slot != slots.front());
    btnRightArrow->SetActive(slot != slots.back());
    for (std::size_t rarity = 0; rarity < _rarityRatioTexts.size(); rarity++)
        _rarityRatioTexts[rarity]->SetText(
            FormatNumber(GuardianOptionUtils::GetRarityRatio(row->dataId, slot, static_cast<RarityType>(rarity)) * 100, "0.###") + "%");
    tabGroup->InitAt(EnumName(RarityType::Common));
}

void GuardianBlessOptionProbInfoPopup::Step(int by)
{
    const auto slots = GuardianOptionUtils::GetSlots(guardian->dataId);
    const auto at = std::ranges::find(slots, slot) - slots.begin() + by;
    if (at >= 0 && at < std::ssize(slots))
        SetInfo(guardian, slots[static_cast<std::size_t>(at)]);
}

void GuardianBlessOptionProbInfoPopup::OnClickTab(const std::string& key)
{
    const auto rarity = EnumFromName<RarityType>(key);
    if (!guardian || !rarity)
        return;
    if (const MetaItemRarityInfo* row = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, *rarity))
        givesText->SetText(Format(Text("ui_withRarity"), Text(row->rarityNameId)));
    const auto& options = GuardianOptionUtils::FindMetaInfos(guardian->dataId, slot);
    slotGenerator->Show<StatLine>(options, [&](StatLine& line, const MetaGuardianOptionInfo* row) { line.SetInfo(row->statId, ValueOf(*row, *rarity)); });
}
