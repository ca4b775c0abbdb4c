#include "tactics/TacticsAlchemyPopup.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Tween.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SpriteChanger.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "quests/TutorialEffect.h"
#include "tactics/SkillUtils.h"
#include <algorithm>
#include <cmath>

COMPONENT(TacticsMaterialSlot)
POPUP(TacticsAlchemyPopup)

using Row = MetaTacticsInfo;

static Collected LookOf(const Row& row, bool isOwned)
{
    return { .picture = row.imgPath,
        .rarityGroup = RarityGroup::Basic,
        .rarity = static_cast<RarityType>(row.rarityType),
        .elements = row.elementTypes,
        .isOwned = isOwned,
        .name = row.localId,
        .desc = row.descId };
}

// --- a material -------------------------------------------------------------------------------------------------------

void TacticsMaterialSlot::OnCreated()
{
    CollectSlot::OnCreated();
    selectBtn->AddPointerDownEvent({ this, &TacticsMaterialSlot::Select });
}

void TacticsMaterialSlot::SetInfo(const TacticsRules& rules, const Row& next)
{
    row = &next;
    held = std::trunc(rules.GetAmount(next.id));
    isEligible = rules.IsAwakeMaxLevel(&next);
    Collected look = LookOf(next, isEligible); // a cover lies over the others
    if (!isEligible)
        look.desc = "require_awake_level_warning"; // what a tap on it tells
    Show(look);
    selectBtn->Get<UIButton>()->SetEnable(isEligible && held > 0);
    addAmountText->SetText(FormatNumber(TacticsRules::GetAlchemyAddAmount(next.rarityType), "F0") + "P");
    SetSelectAmount(0);
}

void TacticsMaterialSlot::SetSelectAmount(double copies)
{
    selected = copies;
    selectGbj->SetActive(copies > 0);
    selectText->SetText("+" + FormatNumber(copies, "N0"));
    haveAmountText->SetText(FormatNumber(held - copies, "N0"));
}

void TacticsMaterialSlot::Select()
{
    if (!isEligible || held <= selected)
        return selectBtn->SetPointerDownEvent(false);
    SetSelectAmount(selected + 1);
    onSelect();
}

// --- the fusion -------------------------------------------------------------------------------------------------------

Task<> TacticsAlchemyPopup::OpenSample() { co_await CreatePopup(SkillUtils, *SkillUtils.FindMetaInfo(103)); }

void TacticsAlchemyPopup::OnCreated()
{
    CommonPopup::OnCreated();
    targetMythSkillSlot->onClick.Add([this] { ShowTacticsInfo(*rules, *target); });
}

void TacticsAlchemyPopup::SetInfo(const TacticsRules* nextRules, const Row* nextTarget)
{
    rules = nextRules;
    target = nextTarget;
    targetMythSkillName->SetText(Text(target->localId));
    RefreshMaterialSlots();
}

void TacticsAlchemyPopup::RefreshMaterialSlots()
{
    Collected made = LookOf(*target, rules->IsOwn(target->id));
    made.awakening = rules->GetAwakenLevel(target);
    made.copies = rules->GetAmount(target->id);
    made.needed = rules->GetAwakenPriceAmount(target);
    targetMythSkillSlot->Show(made);
    TacticsRules::Rows rows = rules->All();
    std::erase_if(rows, [this](const Row* row) { return row->rarityType == static_cast<int>(RarityType::Myth) || !rules->IsMaterialFor(*target, *row); });
    std::ranges::sort(rows, {}, [](const Row* row) { return std::pair(row->rarityType, row->id); });
    materialSlotGenerator->Show<TacticsMaterialSlot>(rows, [this](TacticsMaterialSlot& slot, const Row* row) {
        slot.SetInfo(*rules, *row);
        slot.onSelect.Clear();
        slot.onSelect.Add({ this, &TacticsAlchemyPopup::RefreshGauge });
    });
    const auto hasAnyFrom = [this](RarityType least) {
        return std::ranges::any_of(Slots(),
            [least](const TacticsMaterialSlot* slot) { return slot->IsEligible() && slot->Held() > 0 && slot->Piece().rarityType >= static_cast<int>(least); });
    };
    allSelectBtn->SetRefusing(!hasAnyFrom(RarityType::Common));
    eleteOrAboveSelectBtn->SetRefusing(!hasAnyFrom(RarityType::Elite));
    RefreshGauge();
}

std::vector<TacticsMaterialSlot*> TacticsAlchemyPopup::Slots() const
{
    std::vector<TacticsMaterialSlot*> slots;
    for (const auto& slot : materialSlotGenerator->GetSlots())
        slots.push_back(slot->Get<TacticsMaterialSlot>());
    return slots;
}

TacticsRules::Materials TacticsAlchemyPopup::Selected() const
{
    TacticsRules::Materials selected;
    for (const TacticsMaterialSlot* slot : Slots())
        if (slot->SelectedAmount() > 0)
            selected.push_back({ &slot->Piece(), slot->SelectedAmount() });
    return selected;
}

void TacticsAlchemyPopup::RefreshGauge()
{
    const auto gathered = static_cast<double>(rules->GetAlchemyAmount(target->id));
    const double all = gathered + static_cast<double>(TacticsRules::ComputeAlchemyResultAmount(Selected())), cost = rules->Kind().makeCost();
    currentGaugeImg->fillAmount = cost < 1 ? 1 : static_cast<float>(std::min(gathered / cost, 1.0));
    previewGaugeImg->fillAmount = cost < 1 ? 0 : static_cast<float>(std::min(all / cost, 1.0));
    Tween::KillAll(*ring);
    Tween::Start(Shown()).Append(To::Rotation(*ring, -120 * previewGaugeImg->fillAmount, 0.4f));
    previewGaugeText->SetText(FormatNumber(all, "N0") + " / " + FormatNumber(cost, "N0"));
    alchemyBtn->SetRefusing(cost < 1 || all < cost);
    const bool isNext = rules->FindToFuse() == target;
    allSelectBtn->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, isNext && all < cost);
    alchemyBtn->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, isNext);
}

// From the rarest on. Of those that count little only as many as are still missing.
void TacticsAlchemyPopup::SelectSlots(bool isContainsLowRarity)
{
    auto slots = Slots();
    std::ranges::stable_sort(slots, std::greater(), [](const TacticsMaterialSlot* slot) { return slot->Piece().rarityType; });
    const double cost = rules->Kind().makeCost();
    auto total = static_cast<double>(rules->GetAlchemyAmount(target->id));
    for (TacticsMaterialSlot* slot : slots) {
        const double points = TacticsRules::GetAlchemyAddAmount(slot->Piece().rarityType);
        double copies = slot->IsEligible() ? slot->Held() : 0;
        if (slot->Piece().rarityType < static_cast<int>(RarityType::Elite))
            copies = isContainsLowRarity ? std::min(copies, std::max(std::floor((cost - total) / points), 0.0)) : 0;
        slot->SetSelectAmount(copies);
        total += copies * points;
    }
    RefreshGauge();
    if (Selected().empty())
        return ToastPopup::CreatePopup("skill_alchemy_gauge_lack").Forget();
    SoundManager::PlayUI("Sfx_UI_LevelUp");
}

void TacticsAlchemyPopup::OnClickAlchemyBtn()
{
    const TacticsRules::Materials selected = Selected();
    if (selected.empty() || rules->CanAlchemy(target, selected) == AlchemyCheck::TooFewPoints)
        return ToastPopup::CreatePopup("skill_alchemy_gauge_lack").Forget();
    if (rules->Alchemy(target, selected))
        RefreshMaterialSlots();
}
