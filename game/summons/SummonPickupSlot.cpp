#include "summons/SummonPickupSlot.h"
#include "displays/BuyItemSlot.h"
#include "displays/ItemDisplay.h"
#include "displays/LockCover.h"
#include "displays/RewardTrackDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "summons/Summon.h"
#include "summons/SummonButton.h"
#include "summons/SummonPickupSelectPopup.h"
#include "summons/SummonProbPopup.h"
#include "summons/SummonRedDotUtils.h"
#include <algorithm>

COMPONENT(SummonPickupSlot)

static AnySummon SummonOf(const SummonPickup& pickup) { return Summons::OfPickup(pickup.tacticsType, pickup.pickupItemId, pickup.recordKey); }
static std::string PickupText(const char* pattern, TacticsType type) { return Text(Format(pattern, EnumName(type))); }

void SummonPickupSlot::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshTacticsSummon, { this, &SummonPickupSlot::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshContentLock, { this, &SummonPickupSlot::Refresh });
}

void SummonPickupSlot::Refresh()
{
    const auto running = SummonTacticsUtils::FindPickups();
    const auto present = std::ranges::find(running, pickup.eventKey, &SummonPickup::eventKey);
    SetInfo(present == running.end() ? pickup : *present); // an ended one stays while the page is open
}

void SummonPickupSlot::OnTimeOver()
{
    const auto running = SummonTacticsUtils::FindPickups();
    if (std::ranges::find(running, pickup.eventKey, &SummonPickup::eventKey) == running.end())
        ToastPopup::CreatePopup("pick_up_end_alert").Forget();
    Refresh();
    SummonRedDotUtils::RefreshRedDot();
}

void SummonPickupSlot::SetInfo(const SummonPickup& next)
{
    pickup = next;
    const AnySummon summon = SummonOf(pickup);
    choiceSwitch->SetCase(summon ? "chosen" : "open");
    RemainTimer& timer = summon ? *remainTimer : *selectTimer;
    timer.SetInfo(pickup.endTime.ticks, { this, &SummonPickupSlot::OnTimeOver });
    _lockGbj->SetLock(SummonTacticsUtils::GetLockId(pickup));
    if (!summon) {
        selectTitleText->SetText(PickupText("summon_{0}PickUp_local_id", pickup.tacticsType));
        _selectPickupText->SetText(PickupText("summon_{0}PickUp_select_button", pickup.tacticsType));
        return;
    }

    const MetaImageInfo& piece = *SummonRules::FindPiece(pickup.tacticsType, pickup.pickupItemId);
    ground->color = summon->kind.ground;
    _titleText->SetText(summon->Title());
    nameText->SetText(Text(piece.localId));
    itemSlot->SetInfo(piece.dataId);
    _summonTicketDisplay->SetInfo(summon->TicketId());
    _smallSummonButton->SetInfo(summon, summon->Counts()[0]);
    _largeSummonButton->SetInfo(summon, summon->Counts()[1]);

    const int exp = SummonTacticsUtils::GetSummonExp(pickup.tacticsType, pickup.recordKey),
              received = SummonTacticsUtils::GetReceiveCount(pickup.tacticsType, pickup.recordKey);
    std::vector<RewardStep> steps;
    for (const MetaSummonTacticsPickupInfo* row : SummonTacticsUtils::FindMetaPickupInfos(pickup.tacticsType))
        steps.push_back({ .need = static_cast<double>(row->requireExp),
            .itemId = piece.dataId,
            .amount = static_cast<double>(row->rewardItemAmount),
            .state = ClaimStateOf(received >= row->level, exp >= row->requireExp) });
    const SummonGauge gauge = summon->Gauge();
    invitationText->SetText(gauge.text);
    expText->SetText(
        gauge.maximum ? Format("{0:N0} / {1:N0}", gauge.current, gauge.maximum) : FormatNumber(gauge.current, "N0")); // the track only shows about how many
    rewardTrack->SetInfo(exp, steps, [this](int) { SummonTacticsUtils::ReceivePickupRewards(pickup); });
}

void SummonPickupSlot::OnClickProbability() { SummonProbPopup::CreatePopup(SummonOf(pickup)).Forget(); }

void SummonPickupSlot::OnClickSelectPickup()
{
    SummonPickupSelectPopup::CreatePopup(pickup.tacticsType, [key = pickup.eventKey](int piece) {
        SummonTacticsUtils::SelectStelePickup(key, piece).Forget();
    }).Forget();
}
