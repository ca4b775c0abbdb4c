#include "summons/SummonSlot.h"
#include "displays/BuyItemSlot.h"
#include "displays/ItemDisplay.h"
#include "displays/LockCover.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SpriteChanger.h"
#include "quests/TutorialEffect.h"
#include "summons/SummonButton.h"
#include "summons/SummonProbPopup.h"

COMPONENT(SummonSlot)

void ShowSummonGauge(const SummonGauge& gauge, GameObject& levelTag, Label& level, GaugeDisplay& display, Label& amounts)
{
    display.Object().SetActive(!gauge.IsEmpty());
    levelTag.SetActive(gauge.level > 0);
    level.SetText("Lv." + std::to_string(gauge.level));
    display.SetInfo(gauge.current, gauge.maximum);
    amounts.SetText(gauge.IsEmpty() ? "" : gauge.maximum <= 0 ? "MAX" : FormatNumber(gauge.current, "N0") + " / " + FormatNumber(gauge.maximum, "N0"));
}

void SummonSlot::OnEnabled()
{
    for (const EventName change :
        { EventName::RefreshEquipmentSummon, EventName::RefreshTacticsSummon, EventName::RefreshAltar, EventName::RefreshContentLock })
        EventUtils::Listen(Shown(), change, { this, &SummonSlot::Refresh });
}

void SummonSlot::SetInfo(AnySummon next)
{
    summon = std::move(next);
    Refresh();
}

void SummonSlot::Refresh()
{
    if (!summon)
        return;
    ground->color = summon->kind.ground;
    _iconSpriteChanger->ChangeSprite(summon->Picture());
    _titleText->SetText(summon->Title());
    _summonTicketDisplay->SetInfo(summon->TicketId());

    const SummonGauge gauge = summon->Gauge();
    ShowSummonGauge(gauge, *_levelTag, *_summonLevelText, *_expGaugeDisplay, *_expGaugeText);
    _expDescText->SetText(gauge.text);
    const ItemAmount gift = summon->Gift();
    _levelRewardGbj->SetActive(static_cast<bool>(gift.itemId));
    if (gift.itemId) {
        _levelRewardSlot->SetInfo(gift.itemId, gift.amount);
        _levelRewardGbj->GetInChildren<TutorialEffectGenerator>()->AddGuideQuestType(makesStronger);
    }

    _smallSummonButton->SetInfo(summon, summon->Counts()[0]);
    _largeSummonButton->SetInfo(summon, summon->Counts()[1]);
    const std::string refusal = summon->Refusal();
    allItemsCollectedText->SetText(refusal.empty() ? "" : LocalUtils::GetLocalText(refusal));
    if (*summon->kind.lockId)
        _lockGbj->SetLock(summon->kind.lockId);
    else
        _lockGbj->SetText("");
}

void SummonSlot::OnClickProbability() { SummonProbPopup::CreatePopup(summon).Forget(); }
void SummonSlot::OnClickLevelReward() { summon->ClaimGift(); }
