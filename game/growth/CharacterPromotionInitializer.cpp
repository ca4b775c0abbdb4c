#include "growth/CharacterPromotionInitializer.h"
#include "battle/StatKeyUtils.h"
#include "displays/HeroDisplay.h"
#include "displays/MissionDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/PromotionMissionUtils.h"

COMPONENT(PromotionCharacterSlot)
COMPONENT(CharacterPromotionInitializer)
TAB_PAGE(GrowthPages, CharacterTrainingType::Promotion, CharacterPromotionInitializer, "templates/growth/PromotionPage")

void PromotionCharacterSlot::SetInfo(const MetaPromotionInfo* row, bool isSelected, Handler<const MetaPromotionInfo*> next)
{
    const int held = PromotionUtils::GetMaxPromotionId();
    const bool isInReach = row->id <= held + 1;
    metaPromotionInfo = row;
    onSelect = std::move(next);
    _nameText->SetText(Text(row->localId));
    _nameText->color = isSelected ? Color32{ 251, 227, 160 } : Color32{ 246, 238, 220 };
    _nameText->SetFontSize(isSelected ? 42 : 30);
    look->ShowPromotion(row->id);
    if (isSelected)
        look->SetLight(isInReach ? HeroLight::Chosen : HeroLight::ChosenOutOfReach);
    else
        look->SetLight(isInReach ? HeroLight::Usual : HeroLight::OutOfReach);
    look->SetStill(!isSelected || !isInReach);
    const float scale = isSelected ? 0.95f : 0.72f;
    look->Object().SetLocalScale({ scale, scale, 1 });
    reached->SetActive(row->id <= held);
    arrow->SetActive(row->id < 1);
    arrowEffect->SetActive(held < 1);
}

void CharacterPromotionInitializer::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshPromotion, { this, &CharacterPromotionInitializer::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshMission, { this, &CharacterPromotionInitializer::RefreshMissions });
}

void CharacterPromotionInitializer::Init(std::string)
{
    if (PromotionMissionUtils::UpdatePromotionCheck())
        PromotionMissionUtils::Promote(); // one that was missed
    Refresh();
}

// Also when he has just been promoted: he sees the rank that he has reached.
void CharacterPromotionInitializer::Refresh()
{
    selectedMetaPromotionInfo = PromotionUtils::FindMetaPromotionInfo(std::max(PromotionUtils::GetMaxPromotionId(), 1));
    RefreshRanks();
    RefreshMissions();
    ScrollRectUtils::ScrollToStart(*missionSlots); // those of the next rank come first
}

void CharacterPromotionInitializer::OnSelectSlot(const MetaPromotionInfo* row)
{
    selectedMetaPromotionInfo = row;
    RefreshRanks();
}

void CharacterPromotionInitializer::RefreshRanks()
{
    const MetaPromotionInfo* selected = selectedMetaPromotionInfo;
    promotionStatText->SetText(!selected || selected->id < 1 ? Text("empty") : StatKeyUtils::GetDescList(selected->statIds, selected->statValues));
    ranks->Show<PromotionCharacterSlot>(MetaInfoManager::metaPromotionInfos.Rows(), [&](PromotionCharacterSlot& slot, const MetaPromotionInfo* row) {
        slot.SetInfo(row, row == selected, { this, &CharacterPromotionInitializer::OnSelectSlot });
    });
    if (selected)
        ScrollRectUtils::ScrollToCenter_Horizontal(*rankView, *ranks->GetSlots()[static_cast<std::size_t>(selected->id)]->Rect());
}

static Mission MissionOf(const MetaPromotionMissionInfo& row)
{
    return { .picture = row.imgPath,
        .text = Format(Text(row.localId), FormatNumber(row.clearAmount, "N0")),
        .progress = PromotionMissionUtils::GetPromotionMissionProgress(row.missionType),
        .required = row.clearAmount,
        .rewards = JoinAmounts(row.rewardItemIds, row.rewardItemAmounts),
        .isClaimed = PromotionMissionUtils::GetPromotionReceiveMissionCount(row.id) != 0,
        .isRepeating = row.type == PromotionMissionUtils::Repeating };
}

void CharacterPromotionInitializer::RefreshMissions()
{
    const MetaPromotionInfo* next = PromotionUtils::FindMetaPromotionInfo(PromotionUtils::GetMaxPromotionId() + 1);
    howText->SetText(next ? Format(Text("promotion_how"), Text(next->localId)) : "");
    missionSlots->Show<MissionDisplay>(PromotionMissionUtils::GetDisplayMissions(), [this](MissionDisplay& slot, const MetaPromotionMissionInfo* row) {
        slot.SetInfo(MissionOf(*row), [this, row] {
            if (PromotionMissionUtils::CanReceive(row))
                PromotionMissionUtils::ReceiveMissionReward(*row);
            RefreshMissions();
        });
    });
}
