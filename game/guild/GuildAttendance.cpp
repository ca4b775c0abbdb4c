#include "engine/Context.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "guild/GuildBuffUtils.h"
#include "guild/GuildRaidUtils.h"
#include "guild/GuildUtils.h"
#include "network/GuildRequests.h"
#include "player/ContentsTimerUtils.h"
#include "player/RewardUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>

// What each day brings a guild: who signs in, and what all have earned together for each of them.
static GuildState& Guild() { return State<GuildState>(); }

Task<bool> GuildUtils::GetTodayGuildAttendanceInfos(RequestOptions options)
{
    const bool isRead = co_await AskMyGuild(&NetworkAPI::GetTodayGuildAttendanceInfos, Into(Guild().todayGuildAttendanceInfos), std::move(options));
    RefreshRedDots();
    co_return isRead;
}
Task<bool> GuildUtils::GetYesterdayGuildAttendanceInfos(RequestOptions options)
{
    const bool isRead = co_await AskMyGuild(&NetworkAPI::GetYesterdayGuildAttendanceInfos, Into(Guild().yesterdayGuildAttendanceInfos), std::move(options));
    RefreshRedDots();
    co_return isRead;
}

Task<> GuildUtils::RefreshSharedRewards(RequestOptions options)
{
    co_await RefreshGuildMemberInfos(options);
    co_await GetYesterdayGuildAttendanceInfos(options);
    co_await RefreshGuildRankRewardRedDots(false);
}
void GuildUtils::RefreshRedDots()
{
    const bool hasReward = std::ranges::any_of(MetaInfoManager::metaGuildAttendanceRewardInfos, [](const MetaGuildAttendanceRewardInfo* row) {
        return Guild().myGuildHistoryInfo && CanReceiveGuildAttendanceReward(*row) && !IsReceivedGuildAttendanceReward(*row);
    });
    RedDotUtils::ChangeValue(RedDotUtils::GUILD_ATTENDANCE_REWARD, IsMyGuildExist() && (hasReward || !IsReceivedTodayAttendance()));
    RedDotUtils::ChangeValue(RedDotUtils::GUILD_APPLICANTS, IsGuildLeader() && !Guild().myGuildWaitMemberInfos.empty());
    RedDotUtils::Refresh(RedDotSource::GuildMissions);
}

static double SecondsToCounting()
{
    constexpr double counting = 310; // seconds after midnight
    const DateTime now = GameUtils::GetKstTime();
    return counting - (now - now.Date()).TotalSeconds();
}
static Task<> AskWhenCounted()
{
    co_await GameTime::DelayReal(std::max(SecondsToCounting(), 0.0));
    co_await GuildUtils::RefreshGuildRankRewardRedDots(false);
    co_await GuildBuffUtils::GetGuildBuffMasterInfo(NetworkHelper::unseen); // levels that its master has raised since
}
static const LoadSteps::Fill loadingAttendance{ LoadStep::GuildAttendance,
    +[]() -> Task<> {
        co_await GuildUtils::GetTodayGuildAttendanceInfos(RequestOptions());
        GuildUtils::RefreshSharedRewards(NetworkHelper::unseen).Forget(); // he reads what he has won meanwhile
        GuildUtils::RefreshGuildWaitMemberInfos(NetworkHelper::unseen).Forget();
        if (SecondsToCounting() > 0)
            AskWhenCounted().Forget();
    } };

// He may sign in. On Monday another raid begins, the last one's spoils are shared, and soon after the week's places are counted.
static Task<> BeginDay()
{
    if (GuildUtils::IsMyGuildExist())
        co_await GuildUtils::RefreshMyGuildInfo(NetworkHelper::unseen); // its points may begin anew
    co_await GuildUtils::GetTodayGuildAttendanceInfos(NetworkHelper::unseen);
    co_await GuildUtils::RefreshSharedRewards(NetworkHelper::unseen);
    co_await GuildRaidUtils::GetGuildRaidInfo(false, NetworkHelper::unseen);
    co_await AskWhenCounted();
}
static const DailyResets::Fill newDay{ DailyReset::Guild,
    +[] {
        Guild().todayGuildAttendanceInfos.clear(); // those were yesterday's
        BeginDay().Forget();
    } };

bool GuildUtils::HasSignedIn(const std::vector<ServerGuildAttendanceInfo>& day, const BigInteger& player)
{
    return std::ranges::count(day, player, &ServerGuildAttendanceInfo::playerId) > 0;
}
bool GuildUtils::IsReceivedTodayAttendance() { return std::ranges::any_of(Guild().todayGuildAttendanceInfos, &IsMe, &ServerGuildAttendanceInfo::playerId); }

void GuildUtils::Receive(const Json& data, const char* ids, const char* amounts, const char* reason)
{
    std::vector<Name> names;
    for (const std::string& id : JsonUtils::GetStringList(data, ids))
        names.emplace_back(id);
    if (!names.empty())
        RewardUtils::Give(JoinAmounts(names, JsonUtils::GetDoubleList(data, amounts)), reason);
}

Task<bool> GuildUtils::SignIn()
{
    const bool isDone = co_await AskMyGuild(&NetworkAPI::SetGuildAttendanceInfo, [](const NetworkReturnObject& reply) {
        ProcessErrorGuildAPI(reply);
        if (reply.isSuccess)
            Receive(reply.returnValue["reward_items"], "itemIds", "itemAmounts", "GuildAttendanceReward");
    });
    if (!isDone)
        co_return false;
    ResetRefreshMyGuildTime(); // the guild and his part in it have grown
    co_await RefreshMyGuildInfo();
    co_await RefreshGuildMemberInfos();
    co_await GetTodayGuildAttendanceInfos();
    EventUtils::TriggerEventListener(EventName::RefreshGuildInfo);
    co_return true;
}

bool GuildUtils::CanReceiveGuildAttendanceReward(const MetaGuildAttendanceRewardInfo& row)
{
    const auto signedIn = static_cast<int>(Guild().yesterdayGuildAttendanceInfos.size());
    return std::ranges::any_of(Guild().myGuildMemberInfos, &IsMe, &ServerGuildMemberInfo::playerId) && signedIn >= row.attendance_count;
}
bool GuildUtils::IsReceivedGuildAttendanceReward(const MetaGuildAttendanceRewardInfo& row)
{
    const auto& history = Guild().myGuildHistoryInfo;
    return history && CanReceiveGuildAttendanceReward(row) && history->guild_attendance_reward_time.Date() == GameUtils::GetTime().Date();
}

// Rewards of the whole guild answer alike: the member as he is now, and what he gets.
void GuildUtils::TakeMemberReward(const NetworkReturnObject& reply, const char* reason)
{
    ProcessErrorGuildAPI(reply);
    if (!reply.isSuccess)
        return;
    for (ServerGuildMemberInfo& member : Guild().myGuildMemberInfos)
        if (IsMe(member.playerId) && reply.returnValue["guild_member_info"].IsObject())
            ReadFields(reply.returnValue["guild_member_info"], member);
    if (const Json& history = reply.returnValue["guild_history_info"]; history.IsObject())
        Guild().myGuildHistoryInfo = ReadRecord<ServerGuildHistoryInfo>(history);
    Receive(reply.returnValue, "reward_item_id", "reward_item_amount_sum", reason);
    RefreshRedDots();
}
Task<bool> GuildUtils::ReceiveGuildMemberAttendanceReward()
{
    const auto& rows = MetaInfoManager::metaGuildAttendanceRewardInfos;
    if (!Guild().myGuildHistoryInfo)
        co_return false;
    const bool isReached = std::ranges::any_of(rows, [](const auto* row) { return CanReceiveGuildAttendanceReward(*row); });
    if (!isReached || Guild().myGuildHistoryInfo->guild_attendance_reward_time.Date() >= GameUtils::GetTime().Date()) {
        ToastPopup::CreatePopup(isReached ? "error_already_receive_guild_mission_reward" : "error_cant_receive_mission_reward").Forget();
        co_return false;
    }
    co_return co_await AskMyGuild(
        &NetworkAPI::ReceiveGuildMemberAttendanceReward, [](const NetworkReturnObject& reply) { TakeMemberReward(reply, "GuildMemberAttendanceReward"); });
}
