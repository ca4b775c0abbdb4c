#include "equipment/CharacterBloodInitializer.h"
#include "displays/HeroDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "equipment/OptionRoller.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/PromotionUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

COMPONENT(BloodSlot)
COMPONENT(CharacterBloodInitializer)
TAB_PAGE(GrowthPages, CharacterTrainingType::Blood, CharacterBloodInitializer, "templates/equipment/BloodPage")

void BloodSlot::SetInfo(const MetaPromotionInfo& row, bool isSelected)
{
    constexpr Color chosen{ 0.984f, 0.89f, 0.627f }, other{ 0.663f, 0.733f, 0.737f };
    nameText->SetText(Text(row.localId));
    nameText->color = isSelected ? chosen : other;
    selectedOn->SetActive(isSelected);
    lockPanel->SetActive(row.id > PromotionUtils::GetMaxPromotionId());
}

// A new rank is no news any more once its lines are drawn, or while he can't pay for them.
void BloodSlot::RefreshDot(const MetaPromotionInfo& row)
{
    if (PromotionUtils::GetFirstPromotionOpen(row) && !ContentsOptionUtils::CanFillBlood(row.id))
        PromotionUtils::SetFirstPromotionOpenInfo(row, false);
    reddotObject->SetActive(PromotionUtils::GetFirstPromotionOpen(row));
}

void CharacterBloodInitializer::OnCreated()
{
    OptionRoller* roller = Get<OptionRoller>();
    roller->onChange.Add({ roller, &OptionRoller::BeginWithOneRoll });
    roller->onRefresh.Add({ this, &CharacterBloodInitializer::LeadOn });
}

void CharacterBloodInitializer::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshBloodInfo, { this, &CharacterBloodInitializer::Refresh }); }

void CharacterBloodInitializer::Init(std::string)
{
    Select(*MetaInfoManager::metaPromotionInfos[static_cast<std::size_t>(std::max(PromotionUtils::GetMaxPromotionId(), 0))]);
    look->ShowPromotion(selectedRank);
    Refresh();
    ScrollRectUtils::ScrollToCenter_Horizontal(*rankView, *ranks->GetSlots()[static_cast<std::size_t>(selectedRank)]->Rect());
}

void CharacterBloodInitializer::Refresh()
{
    ranks->Show<BloodSlot>(MetaInfoManager::metaPromotionInfos, [this](BloodSlot& slot, const MetaPromotionInfo* row) {
        slot.SetInfo(*row, row->id == selectedRank);
        slot.onClick.Clear();
        slot.onClick.Add([this, row] { ClickedSelect(*row); });
    });
    Get<OptionRoller>()->SetInfo(OptionOwner::Blood(selectedRank));
}

void CharacterBloodInitializer::LeadOn()
{
    const auto next = ContentsOptionUtils::FindBloodToRoll();
    for (int rank = 0; const auto& slot : ranks->GetSlots()) {
        slot->Get<TutorialEffectGenerator>()->SetLeads(GuideQuestType::change_blood, next == OptionOwner::Blood(rank) && rank != selectedRank);
        slot->Get<BloodSlot>()->RefreshDot(*MetaInfoManager::metaPromotionInfos[static_cast<std::size_t>(rank)]);
        rank++;
    }
}

// Its lines are new to him until he has seen them.
void CharacterBloodInitializer::Select(const MetaPromotionInfo& row)
{
    selectedRank = row.id;
    if (PromotionUtils::GetFirstPromotionOpen(row))
        PromotionUtils::SetFirstPromotionOpenInfo(row, false);
}

void CharacterBloodInitializer::ClickedSelect(const MetaPromotionInfo& row)
{
    if (row.id > std::max(PromotionUtils::GetMaxPromotionId(), 0))
        return ToastPopup::CreatePopup(Format(Text("mission_promotion"), Text(row.localId))).Forget();
    Select(row);
    Get<OptionRoller>()->BeginWithOneRoll();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshBloodInfo);
}
