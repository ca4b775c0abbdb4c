#include "missions/NewbieAttendanceUtils.h"
#include "data/MissionTables.h"
#include "framework/GameUtils.h"
#include "framework/RedDotUtils.h"
#include "network/EventRequests.h"
#include "player/ContentsTimerUtils.h"
#include "player/RewardUtils.h"
#include <algorithm>

namespace {
constexpr int type_newbi_attendnacetype = NetworkAPI::newbieAttendance;

class NewbieAttendanceInfoManager
    : public ServerManager<NewbieAttendanceInfoManager, NewbieAttendanceInfo, &NewbieAttendanceInfo::attendance_type, &NewbieAttendanceInfo::day> {
public:
    static std::string_view TableName() { return "User_AttendanceNewbieInfo"; }
    bool HasLoaded = false; // until then nobody knows which day it is

    void ReadDays(const Json& rows)
    {
        ReadRows(rows);
        HasLoaded = true;
    }
    void RefreshServerInfo() override
    {
        ServerManager::RefreshServerInfo();
        HasLoaded = GetServerData().IsArray();
    }
    Json GetServerDatas() override { return {}; } // the server has them before the player does
};
void ReadReply(const NetworkReturnObject& reply)
{
    if (reply.isSuccess) // a refusal carries no days, and takes none away
        NewbieAttendanceInfoManager::Instance()->ReadDays(reply.returnValue);
}
SERVER_TABLE(NewbieAttendanceInfoManager)

const NewbieAttendanceInfo* Claimed(int day) { return NewbieAttendanceInfoManager::Instance()->Find(type_newbi_attendnacetype, day); }
// A day opens at the midnight after the one before it was claimed.
std::optional<DateTime> OpensAt(int day)
{
    const NewbieAttendanceInfo* before = Claimed(day - 1);
    return before ? std::optional(before->update_time.Date().AddDays(1)) : std::nullopt;
}

const RedDotSources::Fill redDot{ RedDotSource::NewbieAttendance, &NewbieAttendanceUtils::RefreshRedDots };
const DailyResets::Fill newDay{ DailyReset::NewbieAttendance, &NewbieAttendanceUtils::RefreshRedDots };
}

std::vector<AttendanceDay> NewbieAttendanceUtils::Days()
{
    std::vector<AttendanceDay> days;
    for (const MetaAttendanceNewbieInfo* row : MetaInfoManager::metaAttendanceNewbieInfos)
        days.push_back({ row->day, { { row->rewardItemId, row->rewardItemAmount } }, row->isHighlight });
    std::ranges::stable_sort(days, {}, &AttendanceDay::day);
    return days;
}

int NewbieAttendanceUtils::GetCurrentDay()
{
    int highest = 0;
    for (const auto& [key, record] : NewbieAttendanceInfoManager::Instance()->CurrServerInfos())
        highest = std::max(highest, record->day);
    return highest;
}
bool NewbieAttendanceUtils::IsDayReceived(int day) { return Claimed(day); }

int NewbieAttendanceUtils::GetNextReceivableDay()
{
    for (const AttendanceDay& next : Days())
        if (!IsDayReceived(next.day)) {
            const auto opens = OpensAt(next.day);
            if (next.day == 1 ? GetCurrentDay() == 0 : opens && GameUtils::GetKstTime() >= *opens)
                return next.day;
        }
    return -1;
}

std::optional<DateTime> NewbieAttendanceUtils::GetNextUnlockTime()
{
    for (const AttendanceDay& next : Days())
        if (!IsDayReceived(next.day)) {
            const auto opens = OpensAt(next.day);
            return opens && GameUtils::GetKstTime() < *opens ? opens : std::nullopt;
        }
    return std::nullopt;
}
bool NewbieAttendanceUtils::CanReceiveReward() { return NewbieAttendanceInfoManager::Instance()->HasLoaded && GetNextReceivableDay() > 0; }

Task<bool> NewbieAttendanceUtils::LoadFromServer()
{
    const bool isRead = co_await NetworkAPI::GetNewbieAttendanceInfo(type_newbi_attendnacetype, &ReadReply);
    RefreshRedDots();
    co_return isRead;
}

Task<ItemAmounts> NewbieAttendanceUtils::ReceiveNextDayReward()
{
    const int day = GetNextReceivableDay();
    const auto days = Days();
    const auto row = std::ranges::find(days, day, &AttendanceDay::day);
    if (row == days.end())
        co_return ItemAmounts();
    bool isGranted = false; // by this answer: a request that was sent twice pays once
    co_await NetworkAPI::SetNewbieAttendanceInfo(type_newbi_attendnacetype, day, true, [&](const NetworkReturnObject& reply) {
        const bool wasReceived = IsDayReceived(day);
        ReadReply(reply);
        isGranted = !wasReceived && IsDayReceived(day);
    });
    if (!isGranted)
        co_return ItemAmounts();
    const ItemAmounts added = RewardUtils::Add(row->rewards, "newbieAttendance " + std::to_string(day));
    RefreshRedDots();
    co_return added;
}

void NewbieAttendanceUtils::RefreshRedDots() { RedDotUtils::ChangeValue(RedDotUtils::ATTENDANCE_NEWBIE, CanReceiveReward()); }
