#include "missions/AttendancePopup.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/ClaimDisplay.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "missions/NewbieAttendanceUtils.h"
#include "player/BuyItemSlot.h"
#include "player/ContentsLockUtils.h"
#include "player/GainItemPopup.h"
#include "player/ItemUtils.h"
#include "player/LoadingLayer.h"
#include "quests/GuideQuestUtils.h"

COMPONENT(AttendanceSlot)
COMPONENT(AttendanceCaseInitializer)
COMPONENT(NewbieAttendanceCaseInitializer)
POPUP(AttendancePopup)

static constexpr const char* ATTENDANCE_CONTENTS_KEY = "MainUI_RightMenu_Attendance";
static const RightMenu::Fill button{ RightMenuButton::Attendance, +[] { AttendancePopup::CreatePopup().Forget(); } };
static const QuestRewardSteps::Fill opened{ QuestRewardStep::Attendance, +[](int receivedQuestId) -> Task<bool> {
    if (receivedQuestId == ContentsLockUtils::GetCondition(ATTENDANCE_CONTENTS_KEY))
        co_await AttendancePopup::CreatePopup();
    co_return true;
} };
static const WelcomeSteps::Fill welcome{ WelcomeStep::Attendance, +[]() -> Task<> {
    if (!ContentsLockUtils::CanEnterContents(ATTENDANCE_CONTENTS_KEY) || !(AttendanceUtils.CanReceiveReward() || EventAttendanceUtils.CanReceiveReward()))
        co_return;
    const Ref<AttendancePopup> popup = co_await AttendancePopup::CreatePopup();
    co_await GameTime::Until([popup] { return !popup || !popup->Object().IsActive(); });
} };

// --- a day ------------------------------------------------------------------------------------------------------------

static std::string NameOf(const ItemAmounts& rewards) { return rewards.empty() ? "" : ItemUtils::GetItemName(rewards.front().itemId); }

void AttendanceSlot::SetInfo(const AttendanceDay& day, bool isClaimed, bool today, Handler<> onClaim)
{
    const ClaimState state = isClaimed ? ClaimState::Claimed : today ? ClaimState::Claimable : ClaimState::UnderWay;
    isToday = today;
    callbackClaim = std::move(onClaim);
    dayText->SetText(Format(LocalUtils::GetLocalText(dayFormat), day.day));
    nameText->SetText(state == ClaimState::Claimable ? "" : NameOf(day.rewards));
    seventh->SetActive(day.isHighlight && state == ClaimState::UnderWay);
    if (!day.rewards.empty())
        Object().GetInChildren<BuyItemSlot>()->SetInfo(day.rewards.front().itemId, day.rewards.front().amount);
    Get<ClaimDisplay>()->SetState(state);
}

void AttendanceSlot::ClickSlot()
{
    if (isToday)
        callbackClaim();
    else
        Object().GetInChildren<BuyItemSlot>()->ClickItemButton();
}

Task<> AttendanceSlot::ShowClaimed()
{
    constexpr float seconds = 0.5f;
    Get<ClaimDisplay>()->ShowClaimed();
    co_await GameTime::DelayReal(seconds);
}

// --- calendars --------------------------------------------------------------------------------------------------------

void AttendanceCaseInitializer::Init(std::string) { RefreshAttendanceSlots(); }

void AttendanceCaseInitializer::RefreshAttendanceSlots()
{
    const auto days = Rules().Days();
    const int day = Rules().GetDay(), last = days.empty() ? 0 : days.back().day, next = day >= last ? 1 : day + 1;
    const bool canReceive = Rules().CanReceiveReward();
    const int claimed = canReceive && day >= last ? 0 : day; // the calendar begins anew with the next gift
    slots->Show<AttendanceSlot>(days, [&](AttendanceSlot& slot, const AttendanceDay& each) {
        slot.SetInfo(each, each.day <= claimed, canReceive && each.day == next, { this, &AttendanceCaseInitializer::ClickReceive });
    });
    for (const AttendanceDay& each : days)
        if (each.day == (canReceive ? next : day) && !each.rewards.empty()) {
            todaysItem->SetInfo(each.rewards.front().itemId, each.rewards.front().amount);
            todaysName->SetText(NameOf(each.rewards));
            dayOfText->SetText(Format(LocalUtils::GetLocalText("ui_dayOf"), each.day, last));
        }
    receiveButton->SetActive(canReceive);
    waitingText->SetActive(canReceive);
    remainTimer->Object().SetActive(!canReceive);
    remainTimer->SetInfo(GameUtils::GetKstNextDayTicks());
}

// The seal falls first, then the reward shows.
static Task<> Reveal(Ref<AttendanceSlot> slot, ItemAmounts rewards)
{
    if (slot)
        co_await slot->ShowClaimed();
    co_await GainItemPopup::CreatePopup(std::move(rewards));
}

void AttendanceCaseInitializer::ClickReceive()
{
    const ItemAmounts rewards = Rules().ReceiveNextDayReward();
    if (rewards.empty())
        return ToastPopup::CreatePopup("attendance_warning").Forget();
    RefreshAttendanceSlots();
    Reveal(slots->GetSlots()[static_cast<std::size_t>(Rules().GetDay()) - 1]->Get<AttendanceSlot>(), rewards).Forget();
}

void NewbieAttendanceCaseInitializer::Init(std::string)
{
    RefreshAttendanceSlots();
    InitFromServer();
}
LifeTask NewbieAttendanceCaseInitializer::InitFromServer()
{
    co_await NewbieAttendanceUtils::LoadFromServer();
    RefreshAttendanceSlots();
}

AttendanceSlot& NewbieAttendanceCaseInitializer::SlotOf(std::size_t place) const
{
    return place < slots->GetSlots().size() ? *slots->GetSlots()[place]->Get<AttendanceSlot>() : *lastDay;
}

void NewbieAttendanceCaseInitializer::RefreshAttendanceSlots()
{
    const auto days = NewbieAttendanceUtils::Days();
    const int next = NewbieAttendanceUtils::GetNextReceivableDay();
    slots->CreateSlots(std::max(static_cast<int>(days.size()) - 1, 0));
    for (std::size_t i = 0; i < days.size(); i++)
        SlotOf(i).SetInfo(days[i], NewbieAttendanceUtils::IsDayReceived(days[i].day), days[i].day == next, [this] { Receive(); });
    const auto unlock = NewbieAttendanceUtils::GetNextUnlockTime();
    remainTimer->Object().SetActive(unlock.has_value());
    if (unlock)
        remainTimer->SetInfo(unlock->ticks, { this, &NewbieAttendanceCaseInitializer::RefreshAttendanceSlots });
}

LifeTask NewbieAttendanceCaseInitializer::Receive()
{
    const int day = NewbieAttendanceUtils::GetNextReceivableDay();
    const ItemAmounts rewards = co_await NewbieAttendanceUtils::ReceiveNextDayReward();
    if (rewards.empty())
        co_return;
    RefreshAttendanceSlots();
    const auto days = NewbieAttendanceUtils::Days();
    Reveal(&SlotOf(static_cast<std::size_t>(std::ranges::find(days, day, &AttendanceDay::day) - days.begin())), rewards).Forget();
}

// --- the popup --------------------------------------------------------------------------------------------------------

void AttendancePopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabs->SetOnSetTab({ this, &AttendancePopup::SetAttendanceTab });
}
void AttendancePopup::SetInfo() { tabs->Init(true, true); }

void AttendancePopup::SetAttendanceTab(const std::string& key)
{
    titleText->SetText(LocalUtils::GetLocalText(key == "Attendance" ? "daily_attendance" : key == "EventAttendance" ? "event_attendance" : "newbie_attendance_title"));
    pages->SetCase(key);
}
