#include "guild/GuildRaidUtils.h"
#include "data/GuildRules.h"
#include "engine/Context.h"
#include "engine/FirstOf.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "guild/GuildUtils.h"
#include "network/GuildRequests.h"
#include "network/ReadFields.h"
#include "network/RequestFields.h"
#include "player/ContentsBlockUtils.h"
#include "player/ServerRefusal.h"
#include "start/LoadingLayer.h"
#include <algorithm>

namespace {
struct Raid {
    std::optional<ServerGuildRaidInfo> info;
    std::vector<ServerGuildRaidHistoryInfo> thisWeek, lastWeek;
    KeptRead infoRead{ .seconds = 300 }, historyRead{ .seconds = 300 }, lastHistoryRead{ .seconds = 300 }, entryRead{ .seconds = 300, .keepsRefusals = true };
    bool isTooNew = false;
};
Raid& Current() { return State<Raid>(); }
const BigInteger& Uid() { return GuildUtils::MyGuildInfo()->guild_uid; }
bool IsThere() { return GuildUtils::IsMyGuildExist() && Current().info; }
void ForgetHistory() // and the ranking that follows from it
{
    State<GuildState>().raidRanking.Forget();
    Current().thisWeek.clear();
    Current().lastWeek.clear();
    Current().historyRead.Forget();
    Current().lastHistoryRead.Forget();
}

const LoadSteps::Fill loading{ LoadStep::GuildRaid, +[]() -> Task<> { co_await GuildRaidUtils::GetGuildRaidInfo(true, RequestOptions()); } };
}

const ServerGuildRaidInfo* GuildRaidUtils::RaidInfo() { return Current().info ? &*Current().info : nullptr; }
void GuildRaidUtils::Forget() { Current() = {}; }
bool GuildRaidUtils::IsRaidDay() { return GameUtils::GetKstTime().DayOfWeek() >= Weekday::Friday; }
double GuildRaidUtils::GetMyRecord() { return IsThere() ? Current().info->player_dealAmount : 0; }

const MetaContentsInfo* GuildRaidUtils::FindCurrentRaid()
{
    if (!IsThere())
        return nullptr;
    const Name dataId = Current().info->season_id % 2 ? "dungeon_guild_2" : "dungeon_guild_1";
    return FirstOf(MetaInfoManager::metaContentsInfos, dataId, &MetaContentsInfo::dataId);
}
int GuildRaidUtils::CountDefeats(double dealAmount) { return GuildRules::CountDefeats({ dealAmount }); }

Task<bool> GuildRaidUtils::GetGuildRaidInfo(bool forceUpdate, RequestOptions options)
{
    if (!GuildUtils::IsMyGuildExist())
        co_return false;
    const auto ask = [&options](const OnReply& onReply) { return NetworkAPI::GetGuildRaidInfo(Uid(), onReply, options); };
    co_return co_await Current().infoRead.Refresh(
        ask,
        [&options](const NetworkReturnObject& reply) {
            if (!GuildUtils::ProcessErrorGuildAPI(reply) && options.isShowIndicator) // the player waits for it
                tellRefusal(reply);
            if (!reply.isSuccess)
                return;
            auto next = ReadRecord<ServerGuildRaidInfo>(reply.returnValue);
            if (Current().info && Current().info->season_id != next.season_id)
                ForgetHistory();
            Current().info = std::move(next);
            RefreshGuildRaidRedDots();
        },
        forceUpdate);
}

Task<bool> GuildRaidUtils::CheckGuildRaidEnter()
{
    if (!IsThere())
        co_return false;
    bool isOtherSeason = false;
    const bool mayEnter = co_await NetworkAPI::CheckGuildRaidEnter(
        Uid(), Current().info->season_id,
        [&isOtherSeason](const NetworkReturnObject& reply) {
            GuildUtils::AnswerRefusal(reply);
            isOtherSeason = reply.code == GuildUtils::CODE_GUILD_RAID_SEASON_MISSMATCH;
        },
        NetworkHelper::casual);
    if (mayEnter && isOtherSeason) {
        ToastPopup::CreatePopup("CODE_GUILD_RAID_SEASON_MISSMATCH").Forget();
        co_await GetGuildRaidInfo(true);
    }
    co_return mayEnter && !isOtherSeason;
}

bool GuildRaidUtils::IsTooNew() { return Current().isTooNew; }
bool GuildRaidUtils::IsToFight() { return IsRaidDay() && FindCurrentRaid() && GetMyRecord() <= 0 && !IsTooNew(); }

Task<> GuildRaidUtils::FindOutIfNew()
{
    if (!IsThere())
        co_return;
    const auto ask = [](const OnReply& onReply) { return NetworkAPI::CheckGuildRaidEnter(Uid(), Current().info->season_id, onReply, NetworkHelper::unseen); };
    co_await Current().entryRead.Refresh(ask, [](const NetworkReturnObject& reply) {
        constexpr int joinedLately = 480;
        Current().isTooNew = reply.errorCode == joinedLately;
    });
}

Task<bool> GuildRaidUtils::SubmitResult(double dealAmount)
{
    if (!IsThere())
        co_return false;
    const auto send = [guild = Uid(), dealAmount](const OnReply& take) {
        return NetworkAPI::SubmitGuildRaidResult(guild, dealAmount,
            [take](const NetworkReturnObject& reply) {
                take(reply);
                if (!reply.isSuccess || !Current().info)
                    return;
                const auto next = ReadRecord<ServerGuildRaidInfo>(reply.returnValue);
                Current().info->player_dealAmount = next.player_dealAmount;
                Current().info->dealAmount_list = next.dealAmount_list;
                Current().info->total_dealAmount = next.total_dealAmount;
                Current().info->participant_count = static_cast<int>(next.dealAmount_list.size());
                ForgetHistory();
                EventUtils::TriggerEventListener(EventName::RefreshGuildInfo);
            },
            { .onConnectFail = [] {} });
    };
    co_return co_await SendRecord(send, [](const NetworkReturnObject& reply) {
        const bool isUnknown = reply.errorCode == 471 || reply.errorCode == 475; // no reason against another try
        return !isUnknown && GuildUtils::ProcessErrorGuildAPI(reply);
    });
}

Task<bool> GuildRaidUtils::TakeGuildRaidReward()
{
    if (!IsThere())
        co_return false;
    if (Current().info->is_taken_reward) {
        ToastPopup::CreatePopup("error_already_receive_guild_mission_reward").Forget();
        co_return false;
    }
    co_return co_await NetworkAPI::TakeGuildRaidReward(Uid(), Current().info->season_id, [](const NetworkReturnObject& reply) {
        GuildUtils::ProcessErrorGuildAPI(reply);
        if (!reply.isSuccess)
            return;
        if (Current().info)
            Current().info->is_taken_reward = true;
        GuildUtils::Receive(reply.returnValue, "rewardIds", "rewardAmounts", "GuildRaidReward");
        RefreshGuildRaidRedDots();
    });
}

Task<bool> GuildRaidUtils::RefreshHistory()
{
    const auto read = [](std::vector<ServerGuildRaidHistoryInfo>& list, const NetworkReturnObject& reply) {
        GuildUtils::AnswerRefusal(reply);
        if (!reply.isSuccess)
            return;
        list = ReadRecords<ServerGuildRaidHistoryInfo>(reply.returnValue["guild_raid_history_infos"]);
        std::ranges::stable_sort(
            list, [](const auto& a, const auto& b) { return a.dealAmount != b.dealAmount ? a.dealAmount > b.dealAmount : a.update_time < b.update_time; });
    };
    const auto ask = [](int season) { return [season](const OnReply& onReply) { return NetworkAPI::GetGuildRaidHistoryInfos(Uid(), season, onReply); }; };
    const auto takePresent = [read](const NetworkReturnObject& reply) { read(Current().thisWeek, reply); };
    const auto takeLast = [read](const NetworkReturnObject& reply) { read(Current().lastWeek, reply); };
    if (!IsThere() || !co_await Current().historyRead.Refresh(ask(Current().info->season_id), takePresent))
        co_return false;
    co_return IsThere() && co_await Current().lastHistoryRead.Refresh(ask(Current().info->season_id - 1), takeLast);
}
const std::vector<ServerGuildRaidHistoryInfo>& GuildRaidUtils::GetHistory(bool isLastWeek) { return isLastWeek ? Current().lastWeek : Current().thisWeek; }

void GuildRaidUtils::RefreshGuildRaidRedDots()
{
    if (!Current().info)
        return;
    const bool hasReward =
        !Current().info->is_taken_reward && Current().info->player_dealAmount > 0 && State<GuildState>().isGuildRaidOpend
        && !ContentsBlockUtils::IsBlockContents(ContentsBlockUtils::CONTENTS_GUILD_RAID);
    RedDotUtils::ChangeValue(RedDotUtils::GUILD_RAID_REWARD, hasReward && !IsRaidDay());
}
