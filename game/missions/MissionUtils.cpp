#include "missions/MissionUtils.h"
#include "dungeons/ContentsUtils.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/Rounding.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "hud/MainUIGuideQuestPanel.h"
#include "player/ContentsLockUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/Deeds.h"
#include "player/RewardUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>
#include <cmath>

using Row = MissionUtils::Row;
using enum MissionCategory;

SERVER_TABLE(MissionProgressInfoManager)
SERVER_TABLE(MissionReceiveInfoManager)
static const RedDotSources::Fill redDots{ RedDotSource::Missions, &MissionUtils::RefreshRedDots };
static const DailyResets::Fill newDay{ DailyReset::Missions, &MissionUtils::InitDailyMission };
static const WeeklyResets::Fill newWeek{ WeeklyReset::Missions, &MissionUtils::InitWeeklyMission };

// --- what counts ------------------------------------------------------------------------------------------------------

namespace {
// The numbers by which rows say what they count. Those of dungeons stand in their rows.
enum MissionType {
    MissionType_RmConnectTime = 0,
    MissionType_DmMonsterHunt = 1,
    MissionType_SummonEquipment = 2,
    MissionType_SummonSkill = 3,
    MissionType_EquipmentLevelUp = 4,
    MissionType_SkillLevelUp = 5,
    MissionType_DmConnectGame = 7,
    MissionType_DailyAllClear = 8,
    MissionType_WeeklyAllClear = 9,
    MissionType_RmMonsterHunt = 14,
    MissionType_DmGetAjitoReward = 15,
    MissionType_DmWatchAD = 16,
    MissionType_RmSummonPassiveSkill = 17,
    MissionType_RmSummonPet = 18,
    MissionType_WmTowerEnter = 19,
    MissionTYpe_WmUseDia = 27,
    MissionType_RmSummonStele = 30
};

void Count(int type, Name, double amount) { MissionUtils::AddMissionProgress(type, amount); }
const DeedTable counted{ DeedCounter::Missions, &Count,
    { { Deed::EnemyKilled, "", MissionType_DmMonsterHunt }, { Deed::EnemyKilled, "", MissionType_RmMonsterHunt },
        { Deed::MinutePlayed, "", MissionType_RmConnectTime }, { Deed::DayBegun, "", MissionType_DmConnectGame },
        { Deed::Summoned, "weapon armor accessory wallet bell sword", MissionType_SummonEquipment }, { Deed::Summoned, "skill", MissionType_SummonSkill },
        { Deed::Summoned, "passiveSkill", MissionType_RmSummonPassiveSkill }, { Deed::Summoned, "pet", MissionType_RmSummonPet },
        { Deed::Summoned, "stele", MissionType_RmSummonStele }, { Deed::LevelRaised, "weapon armor accessory wallet bell sword", MissionType_EquipmentLevelUp },
        { Deed::LevelRaised, "skill", MissionType_SkillLevelUp }, { Deed::HideoutRewarded, "", MissionType_DmGetAjitoReward },
        { Deed::AdGoodsTaken, "", MissionType_DmWatchAD }, { Deed::DiamondsSpent, "", MissionTYpe_WmUseDia },
        { Deed::DungeonEntered, "dungeon_tower dungeon_tower2", MissionType_WmTowerEnter } } };
const DeedTable dungeons{ DeedCounter::Missions,
    +[](int, Name dungeon, double amount) {
        if (const MetaContentsInfo* row = ContentsUtils::FindMetaInfo(dungeon); row && row->missionTypeId >= 0)
            MissionUtils::AddMissionProgress(row->missionTypeId, amount);
    },
    { { Deed::DungeonCleared, "" } } };

Name DotOf(MissionCategory category)
{
    static const Name dots[] = { Name(RedDotUtils::MISSION_REPEAT), Name(RedDotUtils::MISSION_DAILY), Name(RedDotUtils::MISSION_WEEKLY) };
    return category <= Weekly ? dots[static_cast<int>(category)] : Name();
}
// The first quests lead a new player: missions light no dot, and take no quest's place, before their menu opens.
bool IsMenuOpen() { return ContentsLockUtils::CanEnterContents("MainUIButton_QuestLog"); }
}

void MissionUtils::AddMissionProgress(int missionType, double amount)
{
    MissionProgressInfo& record = MissionProgressInfoManager::Instance()->FindOrAdd(missionType);
    record.dailyProgress += amount;
    record.weeklyProgress += amount;
    record.repeatProgress += amount;
    for (const Row* row : MetaInfoManager::metaMissionInfos) // a deed only lights dots: what it finished waits to be claimed
        if (row->missionTypeId == missionType && !RedDotUtils::GetValue(DotOf(row->missionCategory)) && IsMenuOpen() && CanReceiveReward(*row))
            RedDotUtils::ChangeValue(DotOf(row->missionCategory), true);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshMission);
}

// --- how far they are -------------------------------------------------------------------------------------------------

double MissionUtils::GetRepeatMissionProgressValue(int missionType)
{
    const MissionProgressInfo* record = MissionProgressInfoManager::Instance()->Find(missionType);
    return record ? record->repeatProgress.Get() : 0;
}
double MissionUtils::GetMissionReceiveCount(int missionId)
{
    const MissionReceiveInfo* record = MissionReceiveInfoManager::Instance()->Find(missionId);
    return record ? record->receiveCount.Get() : 0;
}

static double CountClaimed(MissionCategory category)
{
    return static_cast<double>(std::ranges::count_if(MetaInfoManager::metaMissionInfos,
        [&](const Row* row) { return row->missionCategory == category && MissionUtils::GetMissionReceiveCount(row->id) > 0; }));
}

double MissionUtils::GetCurrentMissionProgress(const Row& row)
{
    const MissionProgressInfo* record = MissionProgressInfoManager::Instance()->Find(row.missionTypeId);
    switch (row.missionCategory) {
    case Repeat: return GetRepeatMissionProgressValue(row.missionTypeId) - row.requireAmount * GetMissionReceiveCount(row.id);
    case Daily: return row.missionTypeId == MissionType_DailyAllClear ? CountClaimed(Daily) : record ? record->dailyProgress.Get() : 0;
    case Weekly: return row.missionTypeId == MissionType_WeeklyAllClear ? CountClaimed(Weekly) : record ? record->weeklyProgress.Get() : 0;
    default: return 0;
    }
}

bool MissionUtils::IsMissionCompleted(const Row& row)
{
    const double claimed = GetMissionReceiveCount(row.id);
    return row.missionCategory == Repeat ? row.maxLevel != 0 && claimed >= row.maxLevel : claimed > 0;
}
bool MissionUtils::CanReceiveReward(const Row& row)
{
    return row.missionCategory <= Weekly && !IsMissionCompleted(row) && GetCurrentMissionProgress(row) >= row.requireAmount;
}

int MissionUtils::CalcMissionReceiveCount(const Row& row)
{
    if (!CanReceiveReward(row))
        return 0;
    const double required = std::trunc(row.requireAmount);
    return row.missionCategory != Repeat ? 1 : required < 1 ? 0 : ToInteger(std::trunc(GetCurrentMissionProgress(row)) / required);
}

const Row* MissionUtils::FindClaimable()
{
    if (!RedDotUtils::GetValue(RedDotUtils::MISSION_ANY))
        return nullptr;
    return FirstOf(MetaInfoManager::metaMissionInfos, [](const Row* row) { return CanReceiveReward(*row); });
}

MissionUtils::Rows MissionUtils::FindMissionInfos(MissionCategory category)
{
    Rows rows;
    std::ranges::copy_if(MetaInfoManager::metaMissionInfos, std::back_inserter(rows), [category](const Row* row) { return row->missionCategory == category; });
    std::ranges::stable_sort(rows, {}, &Row::order);
    return rows;
}

// On the main screen a finished one goes before the quest that is still under way; once all of those are done, the first mission stands there.
static const QuestSources::Fill onMainScreen{ QuestSource::Missions,
    +[](bool onlyClaimable) -> std::optional<QuestData> {
        const Row* row = MissionUtils::FindClaimable();
        const bool canReceive = row;
        if (!row && !onlyClaimable && MetaInfoManager::metaMissionInfos.Count())
            row = MetaInfoManager::metaMissionInfos[0];
        if (!row)
            return {};
        constexpr const char* titles[] = { "repeatMissionTitleId", "dailyMissionTitleId", "weeklyMissionTitleId" };
        const double counted = MissionUtils::GetCurrentMissionProgress(*row);
        const double progress = row->missionCategory == Repeat ? counted : std::min(counted, row->requireAmount); // several rewards may wait
        const std::string required = FormatNumber(row->requireAmount, "N0"), task = Format(Text(row->descId), required);
        return QuestData{ .title = Text(titles[static_cast<int>(row->missionCategory)]),
            .description = Format("{0} ({1}/{2})", task, FormatNumber(progress, "N0"), required),
            .rewardItemId = row->rewardItemId,
            .rewardItemAmount = row->rewardItemAmount,
            .canReceive = canReceive,
            .click = [] { // all at once: one by one they would hide the quest
                const auto& all = MetaInfoManager::metaMissionInfos;
                MissionUtils::ReceiveAll({ all.begin(), all.end() });
            } };
    } };

// --- rewards ----------------------------------------------------------------------------------------------------------

// The claims are noted first, and one save carries them with their goods. An "all clear" behind the others is claimed with them.
void MissionUtils::ReceiveAll(const Rows& rows)
{
    ItemAmounts rewards;
    for (const Row* row : rows)
        if (const int count = CalcMissionReceiveCount(*row)) {
            MissionReceiveInfo& record = MissionReceiveInfoManager::Instance()->FindOrAdd(row->id);
            record.missionCategory = row->missionCategory;
            record.receiveCount += count;
            AddAmount(rewards, { row->rewardItemId, row->rewardItemAmount * count });
        }
    if (rewards.empty())
        return ToastPopup::CreatePopup("needClearMission", { ToastPlace::underTitle }).Forget();
    RefreshRedDots();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshMission);
    RewardUtils::Give(rewards, "Mission");
}
void MissionUtils::ReceiveMissionReward(const Row& row) { ReceiveAll({ &row }); }

// --- days and weeks ---------------------------------------------------------------------------------------------------

static void Begin(MissionCategory category, Saved<double> MissionProgressInfo::* progress)
{
    for (const auto& [key, record] : MissionProgressInfoManager::Instance()->CurrServerInfos())
        (*record).*progress = 0;
    for (const auto& [key, record] : MissionReceiveInfoManager::Instance()->CurrServerInfos())
        if (record->missionCategory == category)
            record->receiveCount = 0;
    MissionUtils::RefreshRedDots();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshMission);
}
void MissionUtils::InitDailyMission() { Begin(Daily, &MissionProgressInfo::dailyProgress); }
void MissionUtils::InitWeeklyMission() { Begin(Weekly, &MissionProgressInfo::weeklyProgress); }

void MissionUtils::RefreshRedDots()
{
    const bool isOpen = IsMenuOpen(), wasAny = RedDotUtils::GetValue(RedDotUtils::MISSION_ANY);
    for (const MissionCategory category : { Repeat, Daily, Weekly })
        RedDotUtils::ChangeValue(DotOf(category), isOpen && std::ranges::any_of(MetaInfoManager::metaMissionInfos, [category](const Row* row) {
            return row->missionCategory == category && CanReceiveReward(*row);
        }));
    if (RedDotUtils::GetValue(RedDotUtils::MISSION_ANY) != wasAny)
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshMission);
}

static Task<> CountMinutes()
{
    for (;;) {
        co_await GameTime::Delay(60); // of the game: it stands still while it is paused
        Deeds::Report(Deed::MinutePlayed);
    }
}
static const LoadSteps::Fill minutes{ LoadStep::MissionTimer,
    +[]() -> Task<> {
        CountMinutes().Forget();
        co_return;
    } };
