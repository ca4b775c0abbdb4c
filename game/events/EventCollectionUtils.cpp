#include "events/EventCollectionUtils.h"
#include "data/ContentsTables.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Context.h"
#include "engine/FirstOf.h"
#include "events/EventCollectionMissionUtils.h"
#include "events/EventContentUtils.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "growth/CollectionUtils.h"
#include "network/EventRequests.h"
#include "network/KeptRead.h"
#include "player/ItemUtils.h"
#include "player/RewardUtils.h"
#include "player/ServerSaveUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

SERVER_TABLE(EventCollectionInfoManager)

using namespace EventCollectionUtils;
static constexpr const char* saveReason = "GameDB/UpdateAllDatas.php";

// --- which one runs ---------------------------------------------------------------------------------------------------

static std::pair<int, const EventContentInfo*> Current()
{
    std::pair<int, const EventContentInfo*> latest;
    for (const auto& [id, entry] : EventContentUtils::Collections())
        if (static_cast<int>(entry->value_2) == 1 && entry->IsOngoing())
            latest = { id, entry };
    return latest;
}
const EventContentInfo* EventCollectionUtils::GetCurrEventContentInfo() { return Current().second; }
int EventCollectionUtils::GetCurrCollectionId() { return Current().first; }

static std::vector<const Row*> LevelsOf(int id)
{
    std::vector<const Row*> levels;
    for (const Row* row : MetaInfoManager::metaEventCollectionInfos)
        if (id > 0 && row->collection_id == id)
            levels.push_back(row);
    std::ranges::sort(levels, {}, &Row::event_level);
    return levels;
}
std::vector<const Row*> EventCollectionUtils::GetLevels() { return LevelsOf(GetCurrCollectionId()); }
const Row* EventCollectionUtils::GetMetaInfo(int level)
{
    const auto levels = GetLevels();
    return FirstOf(levels, level, &Row::event_level);
}
const Row* EventCollectionUtils::GetCurrMetaInfo() { return GetMetaInfo(GetCurrLevel()); }
std::string EventCollectionUtils::GetEventName()
{
    const auto levels = GetLevels();
    return levels.empty() ? "" : Text(levels.front()->event_name);
}

// --- its levels -------------------------------------------------------------------------------------------------------

static int LowestLevel(const std::vector<const Row*>& levels) { return levels.empty() ? 0 : levels.front()->event_level; }

// Of the run that is on. The lowest level pays nothing.
static EventCollectionInfo& Record()
{
    const auto [id, festival] = Current();
    EventCollectionInfo& record = EventCollectionInfoManager::Instance()->FindOrAdd(id);
    if (record.start_time != festival->start_time) {
        record.start_time = festival->start_time;
        record.event_exp = 0;
        record.event_level = record.event_reward_level = LowestLevel(LevelsOf(id));
        EventCollectionMissionUtils::BeginRun();
    }
    return record;
}

ItemAmounts EventCollectionUtils::GetRewards(const Row& row)
{
    const EventCollectionInfo* record = EventCollectionInfoManager::Instance()->Find(row.collection_id);
    ItemAmounts rewards = JoinAmounts(row.rewardIds, row.rewardValues);
    std::erase_if(rewards, [&](const ItemAmount& reward) {
        const MetaItemInfo* item = ItemUtils::FindItemInfo(reward.itemId);
        const auto paysBefore = [&](const Row* other) {
            return record && other->event_level > record->event_reward_level && other->event_level < row.event_level
                && std::ranges::find(other->rewardIds, reward.itemId) != other->rewardIds.end();
        };
        return item && item->collection_id
            && std::ssize(CollectionUtils::GetUnownedPieces(item->collection_id)) <= std::ranges::count_if(LevelsOf(row.collection_id), paysBefore);
    });
    return rewards;
}

// Of all levels since the last time.
static ItemAmounts PendingRewards(const EventCollectionInfo& record, int reached)
{
    ItemAmounts rewards;
    const auto levels = LevelsOf(record.collection_id);
    for (const Row* row : levels) {
        if (row->event_level <= record.event_reward_level || row->event_level > reached)
            continue;
        for (const ItemAmount& item : GetRewards(*row))
            AddAmount(rewards, item);
        if (row == levels.back())
            for (const ItemAmount& item : JoinAmounts(row->rewardIds_finish, row->rewardValues_finish))
                AddAmount(rewards, item);
    }
    return rewards;
}
static ItemAmounts TakePendingRewards(EventCollectionInfo& record)
{
    ItemAmounts rewards = PendingRewards(record, record.event_level);
    record.event_reward_level = std::max(record.event_reward_level.Get(), record.event_level.Get());
    return rewards;
}

void EventCollectionUtils::FollowCalendar()
{
    const auto [id, festival] = Current();
    ItemAmounts owed;
    for (const auto& [key, record] : EventCollectionInfoManager::Instance()->CurrServerInfos())
        if (record->collection_id != id || record->start_time != festival->start_time)
            for (const ItemAmount& item : TakePendingRewards(*record))
                AddAmount(owed, item);
    EventContentUtils::PayOwed(owed);
    if (festival)
        Record();
}

int EventCollectionUtils::GetCurrLevel()
{
    const EventCollectionInfo* record = EventCollectionInfoManager::Instance()->Find(GetCurrCollectionId());
    return record && record->event_level > 0 ? record->event_level.Get() : LowestLevel(GetLevels());
}
double EventCollectionUtils::GetExp()
{
    const EventCollectionInfo* record = EventCollectionInfoManager::Instance()->Find(GetCurrCollectionId());
    return record ? record->event_exp.Get() : 0;
}

static int LevelAt(double exp, const std::vector<const Row*>& levels)
{
    const auto passed = std::ranges::count_if(levels, [=](const Row* row) { return row->event_exp_sum <= exp; });
    return std::min(levels.front()->event_level + static_cast<int>(passed), levels.back()->event_level);
}
void EventCollectionUtils::AddExp(double amount)
{
    const auto levels = GetLevels();
    if (amount == 0 || levels.empty())
        return;
    EventCollectionInfo& record = Record();
    record.event_exp += amount;
    record.event_level = LevelAt(record.event_exp, levels);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshEventCollection);
}

void EventCollectionUtils::GrantPendingLevelRewards()
{
    const ItemAmounts rewards = isOnGoingEvent() ? TakePendingRewards(Record()) : ItemAmounts();
    if (rewards.empty())
        return ServerSaveUtils::UpdateServerInfos(saveReason);
    RewardUtils::Give(rewards, saveReason, { .depthTag = UIUtils::DEPTH_40 });
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshEventCollection);
}

double EventCollectionUtils::CountBoxes()
{
    const auto levels = GetLevels();
    const Row* first = levels.empty() ? nullptr : levels.front();
    return first && first->priceItemId ? std::floor(ItemUtils::GetItemAmount(first->priceItemId) / first->priceItemAmount) : 0;
}

ItemAmounts EventCollectionUtils::GetRewardsInReach()
{
    const EventCollectionInfo* record = EventCollectionInfoManager::Instance()->Find(GetCurrCollectionId());
    return record ? PendingRewards(*record, LevelAt(record->event_exp + CountBoxes(), GetLevels())) : ItemAmounts();
}

Opening EventCollectionUtils::OpenBox(double times)
{
    const auto levels = GetLevels();
    if (levels.empty())
        return Opening::LacksPoints;
    if (const Row& first = *levels.front(); first.priceItemId && first.priceItemAmount > 0) {
        if (!ItemUtils::HasItem(first.priceItemId, first.priceItemAmount * times)) {
            ToastPopupWithImage::CreatePopupWithLackMsg(first.priceItemId).Forget();
            return Opening::LacksPoints;
        }
        ItemUtils::AddItemWithEvent(first.priceItemId, -first.priceItemAmount * times);
    }
    const int before = GetCurrLevel();
    AddExp(times);
    return GetCurrLevel() > before ? Opening::LevelPassed : Opening::Opened;
}

// --- its dungeon ------------------------------------------------------------------------------------------------------

const MetaContentsInfo* EventCollectionUtils::GetCurrEventCollectionDungeonMetaInfo()
{
    const auto levels = GetLevels();
    if (levels.empty())
        return nullptr;
    const Name own = levels.front()->eventContentsDataId;
    return FirstOf(MetaInfoManager::metaContentsInfos, own ? own : Name("dungeon_event_collection_1"), &MetaContentsInfo::dataId);
}

// --- its ranking ------------------------------------------------------------------------------------------------------

namespace {
struct FestivalRanks {
    struct Board {
        std::optional<std::vector<LeaderboardEntry>> list;
        std::optional<LeaderboardEntry> own;
        KeptRead listRead{ .seconds = 600 }, ownRead{ .seconds = 600 };
        double exp = 0; // of the player by then
    };
    std::map<int, Board> boards; // by the festival's number
};
FestivalRanks::Board& CurrentBoard() { return State<FestivalRanks>().boards[GetCurrCollectionId()]; }
const LoadSteps::Fill ranks{ LoadStep::EventRanks, &RefreshRankInfos };
}

Task<> EventCollectionUtils::RefreshRankInfos()
{
    const int id = GetCurrCollectionId();
    if (id < 1)
        co_return;
    FestivalRanks::Board& board = CurrentBoard();
    if (std::exchange(board.exp, GetExp()) != GetExp()) {
        if (board.list) // not while the game loads
            ServerSaveUtils::UpdateServerInfos(saveReason);
        co_await NetworkHelper::WaitForQueueIdle(); // the server ranks what was saved
        board.listRead.Forget();
    }
    if (!board.listRead.IsFresh())
        board.ownRead.Forget();
    const auto ask = [id](const OnReply& take) { return NetworkAPI::GetEventCollectionRank(id, take); };
    const bool isListed = co_await board.listRead.Refresh(ask, [&board](const NetworkReturnObject& reply) {
        if (!reply.isSuccess)
            return;
        board.list = LeaderboardEntry::ReadAll(reply);
        std::erase_if(*board.list, [](const LeaderboardEntry& entry) { return entry.score == 0; });
    });
    if (isListed)
        co_await board.ownRead.Refresh([id](const OnReply& take) { return NetworkAPI::GetMyEventCollectionRank(id, take); },
            [&board](const NetworkReturnObject& reply) {
                if (!reply.isSuccess)
                    return;
                const std::vector<LeaderboardEntry> found = LeaderboardEntry::ReadAll(reply);
                board.own = found.empty() ? std::nullopt : std::optional(found.back());
            });
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshRank);
}
const std::vector<LeaderboardEntry>* EventCollectionUtils::GetRankList() { return CurrentBoard().list ? &*CurrentBoard().list : nullptr; }
const LeaderboardEntry* EventCollectionUtils::GetMyRank() { return CurrentBoard().own ? &*CurrentBoard().own : nullptr; }
bool EventCollectionUtils::IsMyRankKnown() { return !CurrentBoard().ownRead.asked.IsEmpty(); }
