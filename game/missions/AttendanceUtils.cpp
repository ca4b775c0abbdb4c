#include "missions/AttendanceUtils.h"
#include "data/MissionTables.h"
#include "engine/Format.h"
#include "framework/RedDotUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/RewardUtils.h"
#include "shop/ShopUtils.h"
#include <algorithm>

namespace {
class AttendanceInfoManager : public ServerManager<AttendanceInfoManager, AttendanceInfo> {};
class EventAttendanceInfoManager : public ServerManager<EventAttendanceInfoManager, EventAttendanceInfo> {};
class FirstCashAttendanceInfoManager : public ServerManager<FirstCashAttendanceInfoManager, FirstCashAttendanceInfo> {};
class RefundAttendanceInfoManager : public ServerManager<RefundAttendanceInfoManager, RefundAttendanceInfo> {};
SERVER_TABLE(AttendanceInfoManager)
SERVER_TABLE(EventAttendanceInfoManager)
SERVER_TABLE(FirstCashAttendanceInfoManager)
SERVER_TABLE(RefundAttendanceInfoManager)

template<class Manager> AttendanceInfo& RecordOf() { return Manager::Instance()->FindOrAdd(); }

template<const auto& table>
std::vector<AttendanceDay> DaysOf()
{
    std::vector<AttendanceDay> days;
    for (const auto* row : table) {
        if constexpr (requires { row->rewardItemInfos; })
            days.push_back({ row->day, row->rewardItemInfos });
        else if constexpr (requires { row->isHighlight; })
            days.push_back({ row->day, { { row->rewardItemId, row->rewardItemAmount } }, row->isHighlight });
        else
            days.push_back({ row->day, { { row->rewardItemId, row->rewardItemAmount } } });
    }
    return days;
}

template<const AttendanceRules& rules> void Refresh() { rules.RefreshRedDots(); }
template<const AttendanceRules& rules> void Begin() { rules.InitAttendance(); }
}

using namespace MetaInfoManager;
const AttendanceRules AttendanceUtils({ .redDot = RedDotUtils::ATTENDANCE_COMMON,
    .record = &RecordOf<AttendanceInfoManager>,
    .days = &DaysOf<metaAttendanceInfos>,
    .saveReason = "Attendnace",
    .tellsDay = true });
const AttendanceRules EventAttendanceUtils({ .redDot = RedDotUtils::ATTENDANCE_EVENT,
    .record = &RecordOf<EventAttendanceInfoManager>,
    .days = &DaysOf<metaEventAttendanceInfos>,
    .saveReason = "Attendnace",
    .tellsDay = true });
const AttendanceRules FirstCashAttendanceUtils({ .redDot = RedDotUtils::FIRST_CASH_ATTENDANCE_EVENT_ANI,
    .record = &RecordOf<FirstCashAttendanceInfoManager>,
    .days = &DaysOf<metaFirstCashAttendanceInfos>,
    .saveReason = "Attendnace",
    .warning = "first_cash_attendance_cant_reward",
    .isBought = &ShopUtils::IsCashBuy });
const AttendanceRules RefundAttendanceUtils({ .redDot = RedDotUtils::REFUND_ATTENDANCE,
    .record = &RecordOf<RefundAttendanceInfoManager>,
    .days = &DaysOf<metaRefundAttendanceInfos>,
    .saveReason = "RefundAttendnace",
    .warning = "first_cash_attendance_cant_reward",
    .isBought = +[] { return ShopUtils::IsBuyProductKey("RefundAttendance"); } });

static const RedDotSources::Fill redDots[] = {
    { RedDotSource::Attendance, &Refresh<AttendanceUtils> },
    { RedDotSource::EventAttendance, &Refresh<EventAttendanceUtils> },
    { RedDotSource::FirstCashAttendance, &Refresh<FirstCashAttendanceUtils> },
    { RedDotSource::RefundAttendance, &Refresh<RefundAttendanceUtils> },
};
static const DailyResets::Fill newDay[] = {
    { DailyReset::Attendance, &Begin<AttendanceUtils> },
    { DailyReset::EventAttendance, &Begin<EventAttendanceUtils> },
    { DailyReset::FirstCashAttendance, &Begin<FirstCashAttendanceUtils> },
    { DailyReset::RefundAttendance, &Begin<RefundAttendanceUtils> },
};

int AttendanceRules::GetNextDay() const
{
    const auto days = Days();
    const bool wasLast = days.empty() || GetDay() >= std::ranges::max_element(days, {}, &AttendanceDay::day)->day;
    return wasLast && !NeedsPurchase() ? 1 : GetDay() + 1;
}
bool AttendanceRules::CanReceiveReward() const { return !Days().empty() && !IsReceivedToday() && IsBought() && HasDaysLeft(); }

ItemAmounts AttendanceRules::ReceiveNextDayReward() const
{
    if (!CanReceiveReward())
        return {};
    const auto days = Days();
    AttendanceInfo& record = kind.record();
    record.day = GetNextDay();
    record.isReceiveToday = true;
    RefreshRedDots();
    const auto day = std::ranges::find(days, record.day.Get(), &AttendanceDay::day);
    const ItemAmounts rewards = day == days.end() ? ItemAmounts() : day->rewards;
    const std::string told = kind.tellsDay ? " " + std::to_string(record.day) + " " + PlainNumber(rewards.empty() ? 0 : rewards.front().amount) : "";
    return RewardUtils::Add(rewards, kind.saveReason + told);
}

bool AttendanceRules::IsAllReceiveReward() const { return GetDay() < static_cast<int>(Days().size()) || IsReceivedToday(); }

void AttendanceRules::InitAttendance() const
{
    kind.record().isReceiveToday = false;
    RefreshRedDots();
}
void AttendanceRules::RefreshRedDots() const { RedDotUtils::ChangeValue(kind.redDot, CanReceiveReward()); }
