#include "conquest/ConquestMissionUtils.h"
#include "conquest/ConquestRanks.h"
#include "conquest/ConquestUtils.h"
#include "framework/EventUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "player/ContentsLockUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/Deeds.h"
#include "player/RewardUtils.h"
#include <algorithm>

using Row = ConquestMissionUtils::Row;

SERVER_TABLE(ConquestMissionProgressInfoManager)
SERVER_TABLE(ConquestMissionReceiveInfoManager)
static const RedDotSources::Fill redDots{ RedDotSource::ConquestMissions, &ConquestMissionUtils::RefreshRedDots };
static const DailyResets::Fill newDay{ DailyReset::ConquestMissions, &ConquestMissionUtils::InitDailyMission };

// --- what counts -----------------------------------------------------------------------------------------------------

NAMED_ENUM(ConquestMissionType, snChallange, dmGetReward, snGetRewardAmount, snDominateTime)
using enum ConquestMissionType;

static ConquestMissionProgressInfo& ProgressOf(const Row& row)
{
    return ConquestMissionProgressInfoManager::Instance()->FindOrAdd(ConquestUtils::GetCurrentSeason(), row.id);
}
static void Changed()
{
    ConquestMissionUtils::RefreshRedDots();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshConquestMission);
}

static void Count(int goal, Name, double amount)
{
    const auto type = static_cast<ConquestMissionType>(goal);
    for (const Row* row : ConquestMissionUtils::FindConquestMissionInfosForCurSeason())
        if (row->missionType == EnumName(type))
            ProgressOf(*row).progress += type == dmGetReward ? 1 : amount;
    Changed();
}
static const DeedTable counted{ DeedCounter::ConquestMissions, &Count,
    { { Deed::DungeonEntered, "dungeon_dominance", static_cast<int>(snChallange) }, { Deed::ConquestRewarded, "", static_cast<int>(dmGetReward) },
        { Deed::ConquestRewarded, "", static_cast<int>(snGetRewardAmount) } } };

void ConquestMissionUtils::SetDominateTimeMissionProgress(int nodeId, double totalReward)
{
    for (const Row* row : FindConquestMissionInfosForCurSeason())
        if (row->missionType == EnumName(snDominateTime) && row->nodeId == nodeId)
            ProgressOf(*row).progress = totalReward;
}

// --- how far they are ------------------------------------------------------------------------------------------------

ConquestMissionUtils::Rows ConquestMissionUtils::FindConquestMissionInfosForCurSeason()
{
    Rows rows;
    std::ranges::copy_if(MetaInfoManager::metaContentsConquestMissionInfos, std::back_inserter(rows),
        [season = ConquestUtils::GetSeasonIndex()](const Row* row) { return row->season == 0 || row->season == season; });
    std::ranges::stable_sort(rows, {}, &Row::order);
    return rows;
}

double ConquestMissionUtils::GetMissionProgress(int missionId)
{
    const ConquestMissionProgressInfo* record = ConquestMissionProgressInfoManager::Instance()->Find(ConquestUtils::GetCurrentSeason(), missionId);
    return record ? record->progress.Get() : 0;
}
bool ConquestMissionUtils::GetIsMissionReceived(int missionId)
{
    const ConquestMissionReceiveInfo* record = ConquestMissionReceiveInfoManager::Instance()->Find(ConquestUtils::GetCurrentSeason(), missionId);
    return record && record->isReceived;
}
bool ConquestMissionUtils::CanReceiveReward(const Row& row) { return !GetIsMissionReceived(row.id) && GetMissionProgress(row.id) >= row.requireAmount; }

double ConquestMissionUtils::GetRewardInSight(int nodeId, double more)
{
    double sum = 0;
    for (const Row* row : FindConquestMissionInfosForCurSeason())
        if (const double progress = GetMissionProgress(row->id); row->missionType == EnumName(snDominateTime) && row->nodeId == nodeId)
            sum += progress < row->requireAmount && progress + more >= row->requireAmount ? row->rewardItemAmount : 0;
    return sum;
}

// --- rewards and days ------------------------------------------------------------------------------------------------

void ConquestMissionUtils::ReceiveAll(const Rows& rows)
{
    ItemAmounts rewards;
    for (const Row* row : rows)
        if (CanReceiveReward(*row)) {
            ConquestMissionReceiveInfoManager::Instance()->FindOrAdd(ConquestUtils::GetCurrentSeason(), row->id).isReceived = true;
            AddAmount(rewards, { row->rewardItemId, row->rewardItemAmount });
        }
    if (rewards.empty())
        return ToastPopup::CreatePopup(LocalString::needClearMission).Forget();
    Changed();
    RewardUtils::Give(rewards, "ConquestMission");
}

void ConquestMissionUtils::InitDailyMission()
{
    const int season = ConquestUtils::GetCurrentSeason();
    for (const Row* row : FindConquestMissionInfosForCurSeason()) {
        if (row->missionCategory != MissionCategory::Daily)
            continue;
        if (auto* record = ConquestMissionProgressInfoManager::Instance()->Find(season, row->id))
            record->progress = 0;
        if (auto* record = ConquestMissionReceiveInfoManager::Instance()->Find(season, row->id))
            record->isReceived = false;
    }
    Changed();
}

void ConquestMissionUtils::RefreshRedDots()
{
    const Rows rows = FindConquestMissionInfosForCurSeason();
    RedDotUtils::ChangeValue(RedDotUtils::CONQUEST_MISSION_ANY,
        ContentsLockUtils::CanEnterContents(ConquestUtils::lockId) && std::ranges::any_of(rows, [](const Row* row) { return CanReceiveReward(*row); }));
}
