#include "events/RewardLadder.h"
#include "displays/BuyItemSlot.h"
#include "displays/LockCover.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "player/RewardUtils.h"
#include <algorithm>

COMPONENT(LadderLine)
COMPONENT(LadderSlot)

std::vector<LadderStep> RewardLadder::GetSteps() const
{
    std::vector<LadderStep> steps = kind.steps();
    std::ranges::stable_sort(steps, {}, &LadderStep::need);
    return steps;
}

bool RewardLadder::CanReceiveReward(const LadderStep& step) const
{
    return !IsReceivedReward(step) && (!kind.isOpen || kind.isOpen(step.id)) && kind.reached() >= step.need;
}
ClaimState RewardLadder::GetState(const LadderStep& step) const { return ClaimStateOf(IsReceivedReward(step), CanReceiveReward(step)); }
bool RewardLadder::CanReceiveAny() const
{
    return std::ranges::any_of(kind.steps(), [this](const LadderStep& step) { return CanReceiveReward(step); });
}
bool RewardLadder::IsAllReceived() const
{
    const auto steps = kind.steps();
    return !steps.empty() && std::ranges::all_of(steps, [this](const LadderStep& step) { return IsReceivedReward(step); });
}

void RewardLadder::Receive(const std::vector<LadderStep>& steps) const
{
    ItemAmounts goods;
    for (const LadderStep& step : steps)
        if (CanReceiveReward(step)) {
            kind.receive(step.id);
            for (const ItemAmount& reward : step.rewards)
                AddAmount(goods, reward);
        }
    if (goods.empty())
        return;
    RewardUtils::Give(goods, kind.saveReason, { .depthTag = UIUtils::DEPTH_40 });
    EventUtils::TriggerEventListenerEndOfFrame(kind.change);
}

RewardLadder::Progress RewardLadder::GetHolderProgressValue(std::size_t place) const
{
    const auto steps = GetSteps();
    const double reached = kind.reached(), need = steps[place].need;
    const auto share = [&](double from, double to) { return from < to ? std::clamp((reached - from) / (to - from), 0.0, 1.0) : 0; };
    const double previous = place > 0 ? steps[place - 1].need : 0;
    return { .before = share((previous + need) / 2, need), .after = place + 1 < steps.size() ? share(need, (need + steps[place + 1].need) / 2) : 0 };
}

// --- on the screen ----------------------------------------------------------------------------------------------------

void LadderLine::SetInfo(const RewardLadder& ladder, std::size_t place)
{
    const RewardLadder::Progress progress = ladder.GetHolderProgressValue(place);
    above->SetActive(place > 0);
    below->SetActive(place + 1 < ladder.GetSteps().size());
    before->fillAmount = static_cast<float>(progress.before);
    after->fillAmount = static_cast<float>(progress.after);
}

void LadderSlot::SetInfo(const RewardLadder& of, std::size_t place, const LadderStep& step, const Texts& texts)
{
    ladder = &of;
    line->SetInfo(of, place);
    needText->SetText(texts.need);
    amountText->SetText(texts.amount);
    for (std::size_t i = 0; i < itemSlots.size(); i++) {
        itemSlots[i]->Object().SetActive(i < step.rewards.size());
        if (i < step.rewards.size())
            itemSlots[i]->SetInfo(step.rewards[i].itemId, step.rewards[i].amount);
    }
    Get<ClaimDisplay>()->SetState(of.GetState(step));
    _lockGbj->SetText(texts.lock);
}

void LadderSlot::Claim()
{
    if (ladder)
        ladder->ReceiveAll();
}
