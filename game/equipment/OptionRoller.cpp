#include "equipment/OptionRoller.h"
#include "displays/ItemDisplay.h"
#include "displays/Presets.h"
#include "displays/RevealMotion.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Graphic.h"
#include "engine/Label.h"
#include "equipment/EquipUtils.h"
#include "equipment/OptionProbabilityInfoPopup.h"
#include "framework/ConfirmPopup.h"
#include "framework/CountSelector.h"
#include "framework/EventUtils.h"
#include "framework/HastyTaps.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

COMPONENT(OptionLine)
COMPONENT(ContentsOptionSlot)
COMPONENT(OptionRoller)

// What the pointer serves there: rolls of blood have quests of their own, which want one also where none is worth its price.
static std::optional<GuideQuestType> QuestOf(const OptionOwner& owner)
{
    if (owner.type == ContentsOptionType::Blood)
        return ContentsOptionUtils::FindBloodToRoll().value_or(owner) == owner ? std::optional(GuideQuestType::change_blood) : std::nullopt;
    const MetaEquipmentInfo* led = owner.type == ContentsOptionType::EquipOption ? EquipUtils::FindToRoll(static_cast<EquipType>(owner.Kind())) : nullptr;
    return led && OptionOwner(*led) == owner ? std::optional(makesStronger) : std::nullopt;
}

// --- the lines --------------------------------------------------------------------------------------------------------

static const MetaItemRarityInfo* RarityOf(const OptionOwner& owner, RarityType rarity)
{
    constexpr RarityGroup groups[] = { RarityGroup::Costume, RarityGroup::Basic, RarityGroup::EquipOption, RarityGroup::EquipOption }; // by ContentsOptionType
    return ItemRarityUtils::FindMetaItemRarity(groups[static_cast<std::size_t>(owner.type)], rarity);
}

void OptionLine::Show(const OptionOwner& owner, int optionId, RarityType rarity)
{
    const MetaContentsOptionInfo* option = ContentsOptionUtils::FindMetaContentsOptionInfo(owner, optionId);
    const MetaItemRarityInfo* look = RarityOf(owner, option ? rarity : RarityType::Common);
    if (look) {
        ground->color = look->raritySlotColor;
        _valueText->color = look->rarityTextColor;
    }
    if (_rarityText) {
        _rarityText->SetText(option && look ? Text(look->rarityNameId) : "");
        _rarityText->color = _valueText->color;
        _rarityText->Object().SetActive(option); // the word alone stands in the middle
    }
    _nameText->SetText(Text(option ? option->localId.Text() : "empty"));
    _valueText->SetText(option ? "+" + ContentsOptionUtils::GetContentsOptionValueString(*option, rarity) : "");
    if (worth) {
        worth->SetActive(option);
        _worthText->SetText(option ? "+" + FormatNumber(100 * ContentsOptionUtils::GetGain(*option, rarity), "0.#") + "%" : "");
    }
}

void ContentsOptionSlot::SetInfo(const OptionOwner& next, ContentsOptionInfo& slot)
{
    owner = next;
    _optionInfo = &slot;
    RefreshOption();
}

void ContentsOptionSlot::RefreshOption()
{
    Show(owner, _optionInfo->optionId, _optionInfo->Rarity());
    RefreshLock();
}

void ContentsOptionSlot::RefreshLock()
{
    lockedObject->SetActive(_optionInfo->isLocked);
    lockedRim->SetActive(_optionInfo->isLocked);
    unlockedObject->SetActive(!_optionInfo->isLocked);
}

void ContentsOptionSlot::TurnOver(float delay)
{
    constexpr float folded = 0.1f, seconds = 0.12f;
    turning.Kill();
    turning = Tween::Start(Alive());
    for (GameObject* each : { words.Get(), &_valueText->Object() }) {
        each->SetLocalScale({ 1, folded, 1 });
        turning.Insert(delay, To::Scale(*each, 1, seconds, Ease::OutBack));
    }
}

void ContentsOptionSlot::LeadToLock(std::optional<GuideQuestType> quest) { Object().GetInChildren<TutorialEffectGenerator>()->LeadOnlyTo(quest); }

static Color LightOf(RarityType rarity) { return rarity >= RarityType::Epic ? GreatMoment::ColorOf(rarity) : SuccessMotion::usualLight; }

void ContentsOptionSlot::Settle(float delay)
{
    TurnOver(delay);
    turning.OnComplete([this] { success->Play("", LightOf(_optionInfo->Rarity())); });
}

void ContentsOptionSlot::OnClickSlot()
{
    _optionInfo->isLocked = !_optionInfo->isLocked;
    _optionInfo->settledUntil = GameTime::RealSeconds() + ContentsOptionUtils::aVisit;
    RefreshLock();
    onClick();
}

// --- the roller -------------------------------------------------------------------------------------------------------

std::vector<ContentsOptionSlot*> OptionRoller::Lines() const
{
    std::vector<ContentsOptionSlot*> lines;
    for (const auto& slot : _slotGenerator->GetSlots())
        lines.push_back(slot->Get<ContentsOptionSlot>());
    return lines;
}

void OptionRoller::OnCreated()
{
    _changeCountSelector->SetInfo(1, 1, 1, [this](double) { RefreshPrice(); });
    tabGroupBase->SetOnSetTab({ this, &OptionRoller::OnClickPresetTab });
}

void OptionRoller::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshStagePreset, { this, &OptionRoller::FollowPreset });
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, Handler<Name>([this](Name) { RefreshPrice(); }));
    EventUtils::Listen(Shown(), EventName::RefreshContentsOption, { this, &OptionRoller::LeadOn }); // his strength counts the new lines by now
    BeginWithOneRoll();
}
void OptionRoller::BeginWithOneRoll() { _changeCountSelector->SetValue(1); }

void OptionRoller::SetInfo(const OptionOwner& next)
{
    EndShow();
    owner = next;
    if (!presetTitle.empty())
        for (const auto& tab : tabGroupBase->Tabs())
            tab->SetTitle(LocalUtils::GetLocalText(presetTitle) + " " + tab->GetKey().back());
    SelectPresetInForce();
    Refresh();
}

void OptionRoller::Refresh()
{
    const auto slots = ContentsOptionUtils::GetSlots(owner);
    _slotGenerator->Show<ContentsOptionSlot>(slots, [this](ContentsOptionSlot& line, ContentsOptionInfo* slot) {
        line.SetInfo(owner, *slot);
        line.onClick.Clear();
        line.onClick.Add({ this, &OptionRoller::RefreshPrice });
        line.onClick.Add({ this, &OptionRoller::LeadOn });
    });
    if (_checkboxArrowObj)
        _checkboxArrowObj->SetActive(isEffectOn);
    RefreshPrice();
    LeadOn();
}

std::vector<ContentsOptionInfo*> OptionRoller::OpenSlots() const
{
    std::vector<ContentsOptionInfo*> open = ContentsOptionUtils::GetSlots(owner);
    std::erase_if(open, [](const ContentsOptionInfo* slot) { return slot->isLocked.Get(); });
    return open;
}

void OptionRoller::RefreshPrice()
{
    const MetaContentsOptionPriceInfo* price = ContentsOptionUtils::FindMetaContentsOptionPriceInfo(owner);
    _changePriceDisplay->Object().SetActive(price);
    if (!price)
        return;
    const double each = ContentsOptionUtils::GetRollPrice(owner);
    _changeCountSelector->SetMost(std::min(std::floor(ItemUtils::GetItemAmount(price->itemId) / each), ContentsOptionUtils::mostRolls));
    _changePriceDisplay->SetInfo(price->itemId, each * _changeCountSelector->Value());
    auto* button = _changePriceDisplay->Object().GetInParents<UIButton>();
    button->SetRefusing(OpenSlots().empty());
    lockPriceText->SetText(Format(Text("ui_lockPrice"), price->lockPriceAmount));
}

// Not as soon as a roll is paid: that would give it away.
void OptionRoller::LeadOn()
{
    const auto quest = QuestOf(owner);
    _changePriceDisplay->Object().GetInParents<UIButton>()->Get<TutorialEffectGenerator>()->LeadOnlyTo(quest);
    const auto toTurn = ContentsOptionUtils::PlanRolls(owner).toTurn;
    for (ContentsOptionSlot* line : Lines())
        line->LeadToLock(!toTurn.empty() && line->Info() == toTurn.front() ? quest : std::nullopt); // whoever locks only one line keeps the finest
    onRefresh();
}

// --- presets ----------------------------------------------------------------------------------------------------------

static std::string KeyOfPreset(int preset) { return "preset_" + std::to_string(preset); }
void OptionRoller::SelectPresetInForce()
{
    tabGroupBase->SetTab(KeyOfPreset(PlayerUtils::GetContentsOptionPresetId()), { .isForceRefresh = true, .isNotify = false });
}

// He fights on meanwhile, and a boss may have another one than the road: a roll would change lines that he doesn't see.
void OptionRoller::FollowPreset()
{
    if (tabGroupBase->GetKey() != KeyOfPreset(PlayerUtils::GetContentsOptionPresetId()))
        SetInfo(owner);
}

void OptionRoller::OnClickPresetTab(const std::string& key)
{
    int preset = 1;
    while (preset < ContentsOptionUtils::presetCount && KeyOfPreset(preset) != key)
        preset++;
    if (_isRollAnimating) {
        skipping.Renew();
        return SelectPresetInForce();
    }
    if (preset == PlayerUtils::GetContentsOptionPresetId())
        return;
    if (!Presets::Choose(PresetKind::Options, preset))
        return SelectPresetInForce();
    Refresh();
    onChange();
}

// --- rolling ----------------------------------------------------------------------------------------------------------

void OptionRoller::OnClickChangeOption()
{
    if (_isRollAnimating)
        return skipping.Renew(); // he has yet to see what he paid for
    if (GameTime::RealSeconds() < seenAt)
        return; // he meant to end a show that has just ended
    if (ContentsOptionUtils::RefusesChange())
        return;
    const MetaContentsOptionPriceInfo* price = ContentsOptionUtils::FindMetaContentsOptionPriceInfo(owner);
    if (!price)
        return;
    const std::vector<ContentsOptionInfo*> open = OpenSlots();
    if (open.empty())
        return ToastPopup::CreatePopup("all_slots_are_locked").Forget();
    if (!ItemUtils::HasItem(price->itemId, ContentsOptionUtils::GetRollPrice(owner) * _changeCountSelector->Value()))
        return ToastPopupWithImage::CreatePopupWithLackMsg(price->itemId).Forget();
    if (std::ranges::any_of(open, [](const ContentsOptionInfo* slot) { return ContentsOptionUtils::IsPrecious(*slot); }))
        YNPopup::CreatePopup(warning, [self = LifeRef(this), preset = PlayerUtils::GetContentsOptionPresetId()] {
            // He has agreed to lose what he saw. Meanwhile a boss may have begun, or a dungeon ended and taken its preset and the page along.
            if (self && !ContentsOptionUtils::RefusesChange() && preset == PlayerUtils::GetContentsOptionPresetId())
                self->Roll();
        }).Forget();
    else
        Roll();
}

LifeTask OptionRoller::Roll()
{
    const int show = ++shows, preset = PlayerUtils::GetContentsOptionPresetId();
    co_await ContentsOptionUtils::ChangeContentsOption(owner, static_cast<int>(_changeCountSelector->Value()),
        [self = Ref<OptionRoller>(this), show, preset](const auto& rolled) { return ShowRoll(self, rolled, show, preset); });
    if (show != shows) // it was shown, or he looks at another owner by now
        co_return;
    EndShow(); // of the roll before
    Refresh();
}

Task<> OptionRoller::ShowRoll(Ref<OptionRoller> self, ContentsOptionUtils::Rolled rolled, int show, int preset)
{
    const auto isOver = [&] { return !self || show != self->shows; };
    if (isOver() || rolled.slots.empty() || preset != PlayerUtils::GetContentsOptionPresetId())
        co_return;
    self->SetRunning(true);
    const std::vector<ContentsOptionSlot*> lines = self->Lines();
    for (int step = 1; step < rolled.rolls; step++) {
        for (const int slot : rolled.slots) {
            const ContentsOptionUtils::Drawn drawn = ContentsOptionUtils::GetRandomOptionInfo(self->owner, RarityType::Hero);
            lines[static_cast<std::size_t>(slot)]->Show(self->owner, drawn.optionId, drawn.rarity);
            if (self->isEffectOn)
                lines[static_cast<std::size_t>(slot)]->TurnOver();
        }
        constexpr double secondsForEach = 0.2;
        const Wait wait = co_await GameTime::Delay(secondsForEach, self->skipping.Token());
        if (isOver())
            co_return;
        if (wait == Wait::Cancelled)
            break;
    }
    self->EndShow();
    self->ShowResult(rolled.slots);
    if (rolled.rolls > 1)
        self->seenAt = GameTime::RealSeconds() + secondsToSee;
}

void OptionRoller::ShowResult(const std::vector<int>& rolledSlots)
{
    Refresh();
    RarityType highest{};
    float delay = 0;
    const std::vector<ContentsOptionSlot*> lines = Lines();
    const auto slots = ContentsOptionUtils::GetSlots(owner);
    for (const int slot : rolledSlots) {
        highest = std::max(highest, slots[static_cast<std::size_t>(slot)]->Rarity());
        if (isEffectOn)
            lines[static_cast<std::size_t>(slot)]->Settle(delay += 0.05f); // from top to bottom
    }
    if (isEffectOn && _effParentRT && highest >= RarityType::Elite)
        _effParentRT->Play("", LightOf(highest));
    SoundManager::PlayUI("Sfx_UI_OptionChange");
}

void OptionRoller::SetRunning(bool isRunning)
{
    _isRollAnimating = isRunning;
    _controlLockGbj->SetActive(isRunning);
}

void OptionRoller::EndShow()
{
    shows++;
    skipping.Renew();
    SetRunning(false);
}

void OptionRoller::OnDisabled() { EndShow(); }

void OptionRoller::OnClickOptionProbability() { OptionProbabilityInfoPopup::CreatePopup(owner).Forget(); }
void OptionRoller::OnClickCheckBox()
{
    isEffectOn = !isEffectOn;
    _checkboxArrowObj->SetActive(isEffectOn);
}
