#include "guild/GuildMissionUtils.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "engine/FirstOf.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "guild/GuildUtils.h"
#include "network/GuildRequests.h"
#include "player/ContentsTimerUtils.h"
#include "player/Deeds.h"
#include "player/RewardUtils.h"
#include <algorithm>
#include <cmath>
#include <numeric>

SERVER_TABLE(GuildMissionProgressInfoManager)
SERVER_TABLE(GuildMissionReceiveInfoManager)
static const WeeklyResets::Fill newWeek{ WeeklyReset::GuildMissions, &GuildMissionUtils::InitGuildMissionInfos };
static const RedDotSources::Fill redDot{ RedDotSource::GuildMissions, &GuildMissionUtils::RefreshGuildMissionRewardRedDots };

namespace {
// Those with "Re" can be done again and again.
enum MissionId {
    UseDiaMissionId,
    SummonEquipmentMissionId,
    SummonSkillMissionId,
    ConnectTimeMissionId,
    EnemyKillMissionId,
    DungeonClearMissionId,
    ReConnectTimeMissionId,
    ReEnemyKillMissionId,
    ReUseDiaMissionId,
    ReDungeonClearMissionId
};

void Count(int mission, Name, double amount) { GuildMissionUtils::AddMissionProgress(mission, amount); }
const DeedTable counted{ DeedCounter::GuildMissions, &Count,
    { { Deed::DiamondsSpent, "", UseDiaMissionId }, { Deed::DiamondsSpent, "", ReUseDiaMissionId },
        { Deed::Summoned, "weapon armor accessory wallet bell sword", SummonEquipmentMissionId }, { Deed::Summoned, "skill", SummonSkillMissionId },
        { Deed::MinutePlayed, "", ConnectTimeMissionId }, { Deed::MinutePlayed, "", ReConnectTimeMissionId }, { Deed::EnemyKilled, "", EnemyKillMissionId },
        { Deed::EnemyKilled, "", ReEnemyKillMissionId } } };
const DeedTable dungeons{ DeedCounter::GuildMissions,
    +[](int mission, Name dungeon, double amount) {
        if (ContentsUtils::IsNormalDungeon(dungeon))
            GuildMissionUtils::AddMissionProgress(mission, amount);
    },
    { { Deed::DungeonCleared, "", DungeonClearMissionId }, { Deed::DungeonCleared, "", ReDungeonClearMissionId } } };

const GuildMissionUtils::Row* FindRow(int missionId) { return FirstOf(MetaInfoManager::metaGuildMissionInfos, missionId, &GuildMissionUtils::Row::id); }
}

void GuildMissionUtils::AddMissionProgress(int missionId, double amount)
{
    const Row* row = FindRow(missionId);
    if (!row)
        return;
    GuildMissionProgressInfo& record = GuildMissionProgressInfoManager::Instance()->FindOrAdd(missionId);
    const bool couldReceive = CanReceiveMissionReward(*row);
    record.progress += amount;
    if (!couldReceive && CanReceiveMissionReward(*row)) // thousands of kills change nothing
        RefreshGuildMissionRewardRedDots();
}

double GuildMissionUtils::GetMissionReceiveCount(int missionId)
{
    const GuildMissionReceiveInfo* record = GuildMissionReceiveInfoManager::Instance()->Find(missionId);
    return record ? record->receiveCount.Get() : 0;
}
double GuildMissionUtils::GetCurrentProgress(const Row& row)
{
    const GuildMissionProgressInfo* record = GuildMissionProgressInfoManager::Instance()->Find(row.id);
    return (record ? record->progress.Get() : 0) - GetMissionReceiveCount(row.id) * row.requireAmount;
}
bool GuildMissionUtils::IsCompleteMission(const Row& row) { return GetMissionReceiveCount(row.id) >= row.maxClearAmount; }
bool GuildMissionUtils::CanReceiveMissionReward(const Row& row) { return !IsCompleteMission(row) && GetCurrentProgress(row) >= row.requireAmount; }
int GuildMissionUtils::GetRemainCanClearCount(const Row& row) { return row.maxClearAmount - static_cast<int>(GetMissionReceiveCount(row.id)); }
int GuildMissionUtils::GetCanReceiveCount(const Row& row)
{
    const double reached = row.requireAmount > 0 ? std::floor(GetCurrentProgress(row) / row.requireAmount) : 0;
    return static_cast<int>(std::clamp<double>(reached, 0, std::max(0, GetRemainCanClearCount(row))));
}

int GuildMissionUtils::CountRewards()
{
    const auto& rows = MetaInfoManager::metaGuildMissionInfos;
    return std::accumulate(rows.begin(), rows.end(), 0, [](int count, const Row* row) { return count + GetCanReceiveCount(*row); });
}

std::vector<const GuildMissionUtils::Row*> GuildMissionUtils::GetOrderedMissions()
{
    std::vector<const Row*> rows(MetaInfoManager::metaGuildMissionInfos.begin(), MetaInfoManager::metaGuildMissionInfos.end());
    std::ranges::stable_sort(rows, {}, [](const Row* row) { return CanReceiveMissionReward(*row) ? 0 : IsCompleteMission(*row) ? 2 : 1; });
    return rows;
}

Task<bool> GuildMissionUtils::ReceiveReward(const Row* row)
{
    const int count = GetCanReceiveCount(*row);
    if (!CanReceiveMissionReward(*row)) {
        ToastPopup::CreatePopup("canReceiveRewardGuildMission").Forget();
        co_return false;
    }
    co_return co_await GuildUtils::AskMyGuild(&NetworkAPI::AddGuildPoint, row->id, count, [row, count](const NetworkReturnObject& reply) {
        GuildUtils::ProcessErrorGuildAPI(reply);
        if (!reply.isSuccess)
            return;
        GuildMissionReceiveInfo& record = GuildMissionReceiveInfoManager::Instance()->FindOrAdd(row->id);
        record.receiveCount += count;
        ItemAmounts goods = JoinAmounts(row->rewardItemIds, row->rewardItemAmounts);
        for (ItemAmount& item : goods)
            item.amount *= count;
        RewardUtils::Give(goods, "GuildMissionReward");
        RefreshGuildMissionRewardRedDots();
        GuildUtils::ResetRefreshMyGuildTime(); // its points and his have risen
    });
}

// --- what all have reached together ----------------------------------------------------------------------------------

static int LastTaken() { return State<GuildState>().myGuildHistoryInfo ? State<GuildState>().myGuildHistoryInfo->guild_mission_reward_id : INT_MAX; }
bool GuildMissionUtils::CanReceiveGuildMemberMissionReward(const MetaGuildMissionRewardInfo& row)
{
    return GuildUtils::IsMyGuildExist() && GuildUtils::MyGuildInfo()->weekly_point >= row.guild_point_count && LastTaken() < row.id;
}
bool GuildMissionUtils::IsReceivedGuildMemberMissionReward(const MetaGuildMissionRewardInfo& row)
{
    return State<GuildState>().myGuildHistoryInfo && LastTaken() >= row.id;
}

Task<bool> GuildMissionUtils::ReceiveGuildMemberMissionRewardInfo()
{
    const auto& rows = MetaInfoManager::metaGuildMissionRewardInfos;
    if (!GuildUtils::IsMyGuildExist())
        co_return false;
    if (std::ranges::none_of(rows, [](const auto* row) { return CanReceiveGuildMemberMissionReward(*row); })) {
        const bool hasAll = std::ranges::all_of(rows, [](const auto* row) { return IsReceivedGuildMemberMissionReward(*row); });
        ToastPopup::CreatePopup(hasAll ? "all_received_guild_mission_reward" : "error_cant_receive_mission_reward").Forget();
        co_return false;
    }
    co_return co_await GuildUtils::AskMyGuild(&NetworkAPI::ReceiveGuildMemberMissionRewardInfo,
        [](const NetworkReturnObject& reply) { GuildUtils::TakeMemberReward(reply, "GuildMemberMissionReward"); });
}

void GuildMissionUtils::InitGuildMissionInfos()
{
    for (const auto& [key, record] : GuildMissionProgressInfoManager::Instance()->CurrServerInfos())
        record->progress = 0;
    for (const auto& [key, record] : GuildMissionReceiveInfoManager::Instance()->CurrServerInfos())
        record->receiveCount = 0;
    RefreshGuildMissionRewardRedDots();
}
void GuildMissionUtils::RefreshGuildMissionRewardRedDots()
{
    const bool hasOwn = std::ranges::any_of(MetaInfoManager::metaGuildMissionInfos, [](const Row* row) { return CanReceiveMissionReward(*row); });
    const bool hasShared =
        std::ranges::any_of(MetaInfoManager::metaGuildMissionRewardInfos, [](const auto* row) { return CanReceiveGuildMemberMissionReward(*row); });
    RedDotUtils::ChangeValue(RedDotUtils::GUILD_MISSION_REWARD_RED_DOT, GuildUtils::IsMyGuildExist() && (hasOwn || hasShared));
}
