/*
 * Sets rewards along a gauge and hands a tap on one of them back to the caller as its index in the
 * list. The gauge is filled by position, not by plain amount, so that its end meets a slot just
 * when that slot's need is reached.
 */
#include "displays/RewardTrackDisplay.h"
#include "displays/BuyItemSlot.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/GaugeDisplay.h"
#include "framework/SlotGenerator.h"

COMPONENT(RewardTrackDisplay)
COMPONENT(RewardTrackSlot)

// The slots stand in the middle of equal parts, however far apart what they need is.
static double ShareOf(double reached, const std::vector<RewardStep>& steps)
{
    // With needs of 10, 20 and 50, 10 gives 0.5 / 3, the middle of the first part, and 35 gives
    // (1.5 + 15 / 30) / 3 = 2/3. From the last need on, and for an empty list, the gauge is full.
    double before = 0;
    for (std::size_t i = 0; i < steps.size(); i++) {
        const double need = steps[i].need, way = i == 0 ? 0.5 : 1, begin = i == 0 ? 0 : static_cast<double>(i) - 0.5;
        if (reached < need)
            return (begin + way * (reached - before) / (need - before)) / static_cast<double>(steps.size());
        before = need;
    }
    return 1;
}

void RewardTrackDisplay::SetInfo(double reached, const std::vector<RewardStep>& list, std::function<void(int)> onClaim)
{
    gauge->SetInfo(ShareOf(reached, list), 1);
    int index = 0;
    steps->Show<RewardTrackSlot>(list, [&](RewardTrackSlot& slot, const RewardStep& step) {
        // The index is captured by value, since the counter moves on with each slot.
        slot.SetInfo(step, [onClaim, index] { onClaim(index); });
        index++;
    });
}

void RewardTrackDisplay::ShowClaimed(int step) { steps->GetSlots()[static_cast<std::size_t>(step)]->Get<RewardTrackSlot>()->ShowClaimed(); }

void RewardTrackSlot::SetInfo(const RewardStep& step, Handler<> claim)
{
    onClaim = std::move(claim);
    itemSlot->SetInfo(step.itemId, step.amount);
    needText->SetText(step.needText.empty() ? FormatNumber(step.need, "N0") : step.needText);
    Get<ClaimDisplay>()->SetState(step.state);
}
