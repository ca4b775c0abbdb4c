#include "missions/AttendanceCalendar.h"
#include "displays/BuyItemSlot.h"
#include "displays/GainItemPopup.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "missions/AttendancePopup.h"
#include "player/ItemUtils.h"
#include <algorithm>

COMPONENT(AttendanceSlot)
COMPONENT(AttendanceCalendar)

void AttendanceSlot::SetInfo(const AttendanceDay& day, ClaimState state, Handler<> onClaim)
{
    callbackClaim = std::move(onClaim);
    dayText->SetText(Format(LocalUtils::GetLocalText(dayFormat), day.day));
    nameText->SetText((state == ClaimState::Claimable && !hasRoomForName) || day.rewards.empty() ? "" : ItemUtils::GetItemName(day.rewards.front().itemId));
    seventh->SetActive(day.isHighlight && state == ClaimState::UnderWay);
    const bool isTakenByPicture = state == ClaimState::Claimable && day.rewards.size() == 1; // several tell what they are
    const auto cells = Object().GetAllInChildren<BuyItemSlot>(GameObject::Hidden::Include);
    for (std::size_t i = 0; i < cells.size(); i++) {
        cells[i]->Object().SetActive(i < day.rewards.size());
        if (i < day.rewards.size())
            cells[i]->SetInfo(day.rewards[i].itemId, day.rewards[i].amount);
        if (const UIButton* picture = cells[i]->Get<UIButton>())
            picture->GetImage()->catchesTouches = !isTakenByPicture;
    }
    Get<ClaimDisplay>()->SetState(state);
}

void AttendanceSlot::ClickSlot()
{
    if (callbackClaim)
        callbackClaim();
    else if (BuyItemSlot* cell = Object().GetInChildren<BuyItemSlot>())
        cell->ClickItemButton();
}

Task<> AttendanceSlot::Reveal(Ref<AttendanceSlot> slot, ItemAmounts rewards)
{
    constexpr float seconds = 0.5f;
    if (slot) {
        slot->Get<ClaimDisplay>()->ShowClaimed();
        if (auto* gifts = slot->Object().GetInParents<AttendancePopup>())
            gifts->SetClaimed(*slot);
        co_await GameTime::DelayReal(seconds);
    }
    co_await GainItemPopup::CreatePopup(std::move(rewards));
}

// Its red dot follows whatever changes it, also midnight.
void AttendanceCalendar::SetInfo(const AttendanceRules& shown, Handler<> onChange)
{
    rules = &shown;
    this->onChange = std::move(onChange);
    rules->RefreshRedDots();
    redDot = RedDotUtils::Find(rules->RedDot())->Subscribe([this](bool) { Refresh(); });
}

void AttendanceCalendar::Refresh()
{
    const bool canReceive = rules->CanReceiveReward();
    const int next = rules->GetNextDay(), claimed = canReceive && next == 1 ? 0 : rules->GetDay(); // after the last one all are open again
    slots->Show<AttendanceSlot>(rules->Days(), [&](AttendanceSlot& slot, const AttendanceDay& day) {
        const bool isNext = day.day == next && (canReceive || rules->NeedsPurchase()); // without the purchase a touch says that it is needed
        slot.SetInfo(day, ClaimStateOf(day.day <= claimed, canReceive && isNext), isNext ? Handler<>(this, &AttendanceCalendar::ClickReceive) : Handler<>());
    });
    if (onChange)
        onChange();
}

void AttendanceCalendar::ClickReceive()
{
    const ItemAmounts rewards = rules->ReceiveNextDayReward();
    if (rewards.empty()) {
        auto* gifts = Object().GetInParents<AttendancePopup>();
        if (!gifts || !gifts->ShowNextGift()) // that of another page he may have meant
            ToastPopup::CreatePopup(rules->WhyNot()).Forget();
        return;
    }
    const auto days = rules->Days();
    const auto place = std::ranges::find(days, rules->GetDay(), &AttendanceDay::day) - days.begin();
    AttendanceSlot::Reveal(slots->GetSlots()[static_cast<std::size_t>(place)]->Get<AttendanceSlot>(), rewards).Forget();
}
