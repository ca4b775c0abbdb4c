#include "mastery/SpiritCaseInitializer.h"
#include "battle/StatKeyUtils.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Particles.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "growth/CharacterTrainingPopup.h"
#include "mastery/SpiritUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/TutorialEffect.h"

COMPONENT(SpiritStatSlot)
COMPONENT(SpiritCaseInitializer)
TAB_PAGE(GrowthPages, CharacterTrainingType::Spirit, SpiritCaseInitializer, "templates/mastery/SpiritPage")

using namespace SpiritUtils;

// --- a talisman -------------------------------------------------------------------------------------------------------

void SpiritStatSlot::SetInfo(const StatRow* row)
{
    const double value = GetSlotStatLevel(row->spiritType, row->slot), most = GetRandomSpiritProbMaxValue();
    const int rarity = GetSpiritGradeByProbValue(value);
    const double now = GetSlotStatNumericValue(row, value), least = GetSlotStatNumericValue(row, 0), highest = GetSlotStatNumericValue(row, most);
    textTitle->SetText(Format(Text("spirit_stat_slot_title"), GetSpiritGradeRarityText(rarity), StatKeyUtils::GetDescName(row->statId)));
    if (rarity >= 1 && static_cast<std::size_t>(rarity) <= rarityColors.size())
        textTitle->color = rarityColors[static_cast<std::size_t>(rarity) - 1];
    if (const MetaItemRarityInfo* look = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, static_cast<RarityType>(rarity - 1)))
        currStatGauge->SetFillColor(look->raritySlotColor);
    currStatGauge->SetInfo(most > 0 ? now - least : 0, most > 0 ? highest - least : 0);
    currStatGaugeText->SetText(Format(Text("spirit_stat_slot_gaude_desc"), FormatSlotStatValue(*row, now), FormatSlotStatValue(*row, highest)));
    const bool isLocked = IsLocked(row->spiritType, row->slot);
    lockedObject->SetActive(isLocked);
    unlockedObject->SetActive(!isLocked);
}

void SpiritStatSlot::TurnOver(float delay)
{
    turning.Kill();
    Object().SetLocalScale({ 0.05f, 1, 1 });
    turning = Tween::Start(Alive()) // hidden meanwhile, it mustn't stay folded
                  .Interval(delay)
                  .Append(To::Scale(Object(), 1, 0.18f, Ease::OutBack));
}

// --- the page ---------------------------------------------------------------------------------------------------------

void SpiritCaseInitializer::OnCreated()
{
    tabGroup->SetOnSetTab({ this, &SpiritCaseInitializer::OnClickTab });
    tabGroup->SetCallbackDisableTab([](const std::string&) {
        ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(GetLockId(SpiritType::DarkAltar)), { ToastPlace::overGrowth }).Forget();
    });
    _reSetupConsecutiveButton->AddPointerDownEvent({ this, &SpiritCaseInitializer::OnClickLevelUpConsecutive });
    _reSetupConsecutiveButton->AddPointerUpEvent({ this, &SpiritCaseInitializer::OnReleaseConsecutive });
}

void SpiritCaseInitializer::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshSpirit, { this, &SpiritCaseInitializer::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, Handler<Name>([this](Name item) {
        if (const LevelRow* row = FindMetaLevelInfo(spiritType, GetSpiritLevel(spiritType)); row && item == row->priceItemId)
            Refresh();
    }));
}

void SpiritCaseInitializer::Init(std::string)
{
    flash->SetAlpha(0);
    for (const auto& tab : tabGroup->Tabs()) {
        int type = 0;
        ReadNumber(tab->GetKey(), type);
        if (const LevelRow* row = FindFirstMetaLevelInfo(static_cast<SpiritType>(type)))
            tab->SetTitle(row->name.Text());
    }
    tabGroup->SetDisableKey("1", !ContentsLockUtils::CanEnterContents(GetLockId(SpiritType::DarkAltar)));
    tabGroup->InitAt("0");
}

void SpiritCaseInitializer::OnClickTab(const std::string& key)
{
    _reSetupConsecutiveButton->OnPointerUpEvent(); // a hold was for the other one
    int type = 0;
    ReadNumber(key, type);
    spiritType = static_cast<SpiritType>(type);
    GetOrCreateLevelInfo(spiritType);
    const std::size_t place = static_cast<std::size_t>(type);
    if (place < sceneSprites.size() && place < spiritSprites.size()) {
        scene->picture = sceneSprites[place];
        spirit->picture = spiritSprites[place];
    }
    const LevelRow* row = FindMetaLevelInfo(spiritType, 0);
    if (!row)
        row = FindFirstMetaLevelInfo(spiritType);
    if (row)
        _userItemDisplay->SetInfo(row->priceItemId);
    Refresh();
}

void SpiritCaseInitializer::Refresh()
{
    const int grade = GetSpiritLevel(spiritType);
    const LevelRow* row = FindMetaLevelInfo(spiritType, grade);
    const bool isLast = IsLastStatGrade(spiritType, grade), isMax = !row || (isLast && IsAllSlotsStatMax(spiritType, grade));
    gradeTitleText->SetText(Format(Text("spirit_level_title"), grade));
    gradeProbText->Object().SetActive(row && !isLast);
    gradeUpNote->SetActive(row && !isLast);
    gradeProbText->SetText(Format(Text("spirit_level_prob"), GetGradeUpChance(spiritType)));
    buttons->SetActive(!isMax);
    maxObject->SetActive(isMax);
    if (row) {
        const bool canTry = CanTry(spiritType) == TryCheck::Allowed;
        gradeSprite->SetPicture(row->imgPath);
        spiritPriceDisplay->SetInfo(row->priceItemId, row->priceValue);
        levelUpButton->SetRefusing(!canTry);
        _reSetupConsecutiveButton->Get<UIButton>()->SetRefusing(!canTry);
        spiritRedDot->SetActive(canTry);
    }
    if (CreateMissingSlots(spiritType)) { // each is worth something from the start
        Save();
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    }
    const std::optional<SpiritType> next = FindToRaise();
    for (const auto& tab : tabGroup->Tabs())
        tab->Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(
            makesStronger, next && next != spiritType && tab->GetKey() == std::to_string(static_cast<int>(*next)));
    levelUpButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, next == spiritType);
    _statSlotGenerator->Show<SpiritStatSlot>(GetStatRows(spiritType, grade), [this, next](SpiritStatSlot& slot, const StatRow* stat) {
        slot.SetInfo(stat);
        slot.Object().GetInChildren<TutorialEffectGenerator>()->SetLeads(
            makesStronger, next == spiritType && IsLocked(spiritType, stat->slot) != IsToKeep(spiritType, stat->slot));
        slot.onClickLock.Clear();
        slot.onClickLock.Add([this, place = stat->slot] { OnClickIsLock(place); });
    });
}

void SpiritCaseInitializer::Save() { ServerSaveUtils::UpdateServerInfos("SpiritLevelUp type_" + std::string(EnumName(spiritType))); }

void SpiritCaseInitializer::OnClickIsLock(int slot)
{
    SpiritStatInfo& record = GetOrCreateSlotInfo(slot, spiritType);
    record.is_lock = !record.is_lock.Get();
    Save();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshSpirit);
}

// --- tries ------------------------------------------------------------------------------------------------------------

// A legend that isn't locked may be gone with the next try. One question for each press; a yes is one try.
bool SpiritCaseInitializer::AsksForLegend()
{
    if (_isLegendConfirmPending)
        return true;
    if (!HasOpenLegend(spiritType) || CanTry(spiritType) != TryCheck::Allowed)
        return false;
    _isLegendConfirmPending = true;
    const auto confirm = [self = Ref<SpiritCaseInitializer>(*this)] {
        if (!self)
            return;
        self->_isLegendConfirmPending = false;
        self->TryOnce(Press::Once);
    };
    const auto cancel = [self = Ref<SpiritCaseInitializer>(*this)] {
        if (self)
            self->_isLegendConfirmPending = false;
    };
    YNPopup::CreatePopup("spirit_legend_warning_desc", confirm, cancel).Forget();
    return true;
}

bool SpiritCaseInitializer::TryOnce(Press press)
{
    switch (CanTry(spiritType)) {
    case TryCheck::Allowed: break;
    case TryCheck::NoRow: return false;
    case TryCheck::Full: return ToastPopup::CreatePopup("ThisIsMaxLevel", { ToastPlace::overGrowth }).Forget(), false;
    case TryCheck::AllLocked: return ToastPopup::CreatePopup("all_slots_are_locked", { ToastPlace::overGrowth }).Forget(), false;
    case TryCheck::TooDear: {
        const Name price = FindMetaLevelInfo(spiritType, GetSpiritLevel(spiritType))->priceItemId;
        ToastPopupWithImage::CreatePopupWithLackMsg(price, { ToastPlace::overGrowth }).Forget();
        return false;
    }
    }
    const TryResult result = Try(spiritType);
    if (result.isGradeUp) {
        _consecutiveDirty = false;
        ServerSaveUtils::UpdateServerInfos(
            Format("SpiritLevelUp type_{0} levelup_{1} failCount {2}", EnumName(spiritType), GetSpiritLevel(spiritType), result.failures));
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
        ShowNewGrade();
        return press == Press::Once; // a hold ends there
    }
    SoundManager::PlayUI("Sfx_UI_OptionChange");
    if (press == Press::Held) {
        _consecutiveDirty = true;
        return true;
    }
    Save();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    float delay = 0;
    for (SpiritStatSlot* slot : _statSlotGenerator->CreateSlots<SpiritStatSlot>(_statSlotGenerator->GetSlots().size()))
        slot->TurnOver(delay += 0.04f);
    return true;
}

void SpiritCaseInitializer::OnClickLevelUpOnce()
{
    if (!AsksForLegend())
        TryOnce(Press::Once);
}

void SpiritCaseInitializer::OnClickLevelUpConsecutive()
{
    if (AsksForLegend() || !TryOnce(Press::Held))
        _reSetupConsecutiveButton->OnPointerUpEvent();
}

// Also when a refusal, a question or another screen ends the hold.
void SpiritCaseInitializer::OnReleaseConsecutive()
{
    if (!std::exchange(_consecutiveDirty, false))
        return;
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshSpirit);
    Save();
}

void SpiritCaseInitializer::ShowNewGrade()
{
    SoundManager::PlayUI("Sfx_UI_SpiritGrade");
    growing.Kill();
    flash->SetAlpha(1);
    flash->Object().SetLocalScale({ 0.5f, 0.5f, 1 });
    spirit->Object().SetLocalScale({ 0.9f, 1.12f, 1 });
    growing =
        Tween::Start(Alive())
            .Append(To::Scale(flash->Object(), 1.8f, 0.7f))
            .Join(To::Alpha(*flash, 0, 0.7f, Ease::InQuad))
            .Join(To::Scale(spirit->Object(), 1, 0.5f, Ease::OutBack));
    sparks->Restart();
    UIUtils::Jump(*gradeplate);
    float delay = 0.2f; // all stats begin anew
    for (SpiritStatSlot* slot : _statSlotGenerator->CreateSlots<SpiritStatSlot>(_statSlotGenerator->GetSlots().size()))
        slot->TurnOver(delay += 0.04f);
}
