#include "missions/AttendancePopup.h"
#include "displays/BuyItemSlot.h"
#include "displays/GainItemPopup.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "missions/NewbieAttendanceUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "quests/GuideQuestUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>

COMPONENT(AttendanceCaseInitializer)
COMPONENT(NewbieAttendanceCaseInitializer)
POPUP(AttendancePopup)

static constexpr const char* ATTENDANCE_CONTENTS_KEY = "MainUI_RightMenu_Attendance";
static const RightMenu::Fill button{ RightMenuButton::Attendance, +[] { AttendancePopup::CreatePopup().Forget(); } };
static const QuestRewardSteps::Fill opened{ QuestRewardStep::Attendance,
    +[](int receivedQuestId) -> Task<bool> {
        if (receivedQuestId == ContentsLockUtils::GetCondition(ATTENDANCE_CONTENTS_KEY))
            co_await AttendancePopup::CreatePopup();
        co_return true;
    } };
static const WelcomeSteps::Fill welcome{ WelcomeStep::Attendance,
    +[]() -> Task<> {
        const bool hasGift = AttendanceUtils.CanReceiveReward() || EventAttendanceUtils.CanReceiveReward();
        if (!hasGift || !ContentsLockUtils::CanEnterContents(ATTENDANCE_CONTENTS_KEY))
            co_return;
        const Ref<AttendancePopup> popup = co_await AttendancePopup::CreatePopup();
        co_await PopupManager::UntilHidden(popup);
    } };

// --- calendars --------------------------------------------------------------------------------------------------------

static const AttendanceRules& RulesOf(AttendanceKind kind) { return kind == AttendanceKind::Event ? EventAttendanceUtils : AttendanceUtils; }

void AttendanceCaseInitializer::Init(std::string) { Get<AttendanceCalendar>()->SetInfo(RulesOf(kind), { this, &AttendanceCaseInitializer::ShowToday }); }

void AttendanceCaseInitializer::ShowToday()
{
    const AttendanceRules& rules = RulesOf(kind);
    const bool canReceive = rules.CanReceiveReward();
    const auto days = rules.Days();
    for (const AttendanceDay& each : days)
        if (each.day == (canReceive ? rules.GetNextDay() : rules.GetDay()) && !each.rewards.empty()) {
            todaysItem->SetInfo(each.rewards.front().itemId, each.rewards.front().amount);
            todaysName->SetText(ItemUtils::GetItemName(each.rewards.front().itemId));
            dayOfText->SetText(Format(Text("ui_dayOf"), each.day, days.back().day));
        }
    receiveButton->SetRefusing(!canReceive);
    waitingText->SetActive(canReceive);
    remainTimer->Object().SetActive(!canReceive);
    remainTimer->SetInfo(GameUtils::GetKstNextDayTicks());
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
        if (days[i].day == next)
            SlotOf(i).SetInfo(days[i], ClaimState::Claimable, [this] { Receive(); });
        else
            SlotOf(i).SetInfo(days[i], NewbieAttendanceUtils::IsDayReceived(days[i].day) ? ClaimState::Claimed : ClaimState::UnderWay, {});
    const auto unlock = NewbieAttendanceUtils::GetNextUnlockTime();
    comeBackNote->SetActive(next > 0 || unlock);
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
    AttendanceSlot::Reveal(&SlotOf(static_cast<std::size_t>(std::ranges::find(days, day, &AttendanceDay::day) - days.begin())), rewards).Forget();
}

// --- the popup --------------------------------------------------------------------------------------------------------

void AttendancePopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabs->SetOnSetTab({ this, &AttendancePopup::SetAttendanceTab });
}

// Once a gift was seen, the next one comes up, unless he has gone on or turned the page himself.
void AttendancePopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::PopupHide, Handler<CommonPopup&>([this](CommonPopup& popup) {
        if (const auto* gift = dynamic_cast<GainItemPopup*>(&popup); gift && !gift->IsPassedOver() && claimed && claimed->IsActive())
            ShowNextGift();
    }));
}

bool AttendancePopup::ShowNextGift()
{
    const std::pair<const char*, Name> pagesByTurn[] = { { "Attendance", RedDotUtils::ATTENDANCE_COMMON }, { "EventAttendance", RedDotUtils::ATTENDANCE_EVENT },
        { "NewbieAttendance", RedDotUtils::ATTENDANCE_NEWBIE } };
    const auto waiting = std::ranges::find_if(pagesByTurn, [](const auto& page) { return RedDotUtils::GetValue(page.second); });
    if (waiting != std::end(pagesByTurn))
        tabs->InitAt(waiting->first);
    return waiting != std::end(pagesByTurn);
}

void AttendancePopup::SetInfo()
{
    if (!ShowNextGift())
        tabs->InitAt("Attendance");
    // A newcomer's gifts leave with the last one.
    tabs->SetTabVisible("NewbieAttendance", !std::ranges::all_of(NewbieAttendanceUtils::Days(), &NewbieAttendanceUtils::IsDayReceived, &AttendanceDay::day));
}

void AttendancePopup::SetAttendanceTab(const std::string& key)
{
    titleText->SetText(Text(key == "Attendance" ? "daily_attendance" : key == "EventAttendance" ? "event_attendance" : "newbie_attendance_title"));
    pages->SetCase(key);
}
