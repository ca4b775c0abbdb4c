#include "conquest/WorldBossRecords.h"
#include "battle/PlayerStatUtils.h"
#include "data/ValueUtils.h"
#include "engine/Context.h"
#include "engine/Fields.h"
#include "events/EventContentUtils.h"
#include "framework/EventUtils.h"
#include "network/KeptRead.h"
#include "player/ServerRefusal.h"
#include <algorithm>
#include <map>

namespace {
struct Total {
    int level = 0, target = 0;
};
struct Board {
    std::optional<std::vector<LeaderboardEntry>> list;
    std::optional<LeaderboardEntry> own;
    std::vector<WorldBossRecords::Ally> allies;
    KeptRead read{ .seconds = 600 };
    bool isAsking = false;
};
struct Known {
    std::map<int, WorldBossRecordInfo> records;
    std::map<int, Total> contents, totals; // the latter hold once they have come
    std::map<int, Board> boards;
    std::int64_t season = 0; // of the totals
    KeptRead totalsRead{ .seconds = 600 };
    bool isAskingTotals = false, areRecordsTold = false;
};

WorldBossRecordInfo ReadRecord(const Json& row)
{
    return { static_cast<int>(row["worldBossType"].Integer()), row["recordDamage"].Number(), static_cast<int>(row["recordLevel"].Integer()),
        static_cast<int>(row["challengeCount"].Integer()) };
}
std::map<int, Total> ReadTotals(const Json& rows, const char* level)
{
    std::map<int, Total> totals;
    for (const Json& row : rows.Items())
        totals[static_cast<int>(row["worldBossType"].Integer())] = { static_cast<int>(row[level].Integer()),
            static_cast<int>(row["challengeLevel"].Integer()) };
    return totals;
}
}

// --- what the server says ---------------------------------------------------------------------------------------------

Task<> WorldBossRecords::RefreshRecordInfos()
{
    co_await NetworkAPI::GetWorldBossRecordInfos(
        [](const NetworkReturnObject& reply) {
            if (!reply.isSuccess || reply.returnValue.IsMissing())
                return;
            Known& known = State<Known>();
            known.records.clear();
            known.areRecordsTold = true;
            for (const Json& row : reply.returnValue["recordInfos"].Items())
                known.records[static_cast<int>(row["worldBossType"].Integer())] = ReadRecord(row);
            known.contents = ReadTotals(reply.returnValue["contentsInfos"], "userAmountLevel");
        },
        NetworkHelper::unseen);
    EventUtils::TriggerEventListener(EventName::RefreshWorldBoss);
}

Task<> WorldBossRecords::RefreshTotalInfos(bool isForce)
{
    Known& known = State<Known>();
    if (known.isAskingTotals || (!isForce && known.totalsRead.IsFresh()))
        co_return;
    known.isAskingTotals = true;
    bool hasCome = false;
    const auto ask = [](const OnReply& take) { return NetworkAPI::GetWorldBossTotalInfos(take, NetworkHelper::unseen); };
    co_await known.totalsRead.Refresh(
        ask,
        [&](const NetworkReturnObject& reply) {
            if (!reply.isSuccess)
                return;
            const std::int64_t season = reply.returnValue["seasonId"].Integer();
            if (known.season && known.season != season) // last week's fights count no longer
                known.records.clear();
            known.season = season;
            hasCome = !reply.returnValue["totalInfos"].IsMissing();
            if (hasCome)
                known.totals = ReadTotals(reply.returnValue["totalInfos"], "totalLevel");
            else
                known.totalsRead.Forget();
        },
        true);
    known.isAskingTotals = false;
    if (!hasCome)
        co_return;
    ApplyWorldBossStats();
    EventUtils::TriggerEventListener(EventName::RefreshWorldBoss);
}

// What he has gained shows at once, before the server is asked again for the sum and the ranking.
static void Note(const WorldBossRecordInfo& record)
{
    Known& known = State<Known>();
    const int nodeId = record.worldBossType;
    if (!known.areRecordsTold) // nobody knows how much of it is new
        known.totalsRead.Forget();
    else if (const auto total = known.totals.find(nodeId); total != known.totals.end())
        total->second.level += std::max(record.recordLevel - WorldBossRecords::Find(nodeId).recordLevel, 0);
    known.records[nodeId] = record;
    known.boards[nodeId].read.Forget();
}

Task<bool> WorldBossRecords::RecordWorldBoss(int nodeId, int level, double damage)
{
    return SendRecord([=](const OnReply& take) {
        return NetworkAPI::RecordWorldBoss(nodeId, level, damage,
            [take](const NetworkReturnObject& reply) {
                take(reply);
                if (!reply.isSuccess)
                    return;
                if (!reply.returnValue.IsMissing())
                    Note(ReadRecord(reply.returnValue));
                EventUtils::TriggerEventListener(EventName::RefreshWorldBoss);
            },
            { .onConnectFail = [] {} });
    });
}

const WorldBossRecordInfo& WorldBossRecords::Find(int nodeId)
{
    static const WorldBossRecordInfo none;
    const auto& records = State<Known>().records;
    const auto found = records.find(nodeId);
    return found == records.end() ? none : found->second;
}

Task<> WorldBossRecords::RefreshSeasonRanks(int nodeId, RequestOptions options)
{
    Board& board = State<Known>().boards[nodeId];
    if (board.isAsking) { // one answer is enough for all who wait
        co_await GameTime::Until([&board] { return !board.isAsking; });
        co_return;
    }
    board.isAsking = true;
    const auto ask = [nodeId, &options](const OnReply& take) { return NetworkAPI::GetWorldBossSeasonRanks(nodeId, take, options); };
    co_await board.read.Refresh(ask, [&board](const NetworkReturnObject& reply) {
        if (!reply.isSuccess || reply.returnValue.IsMissing())
            return;
        const auto read = [](const Json& row) {
            LeaderboardEntry entry(row);
            entry.score = row["totalLevel"].Number();
            return entry;
        };
        board.list.emplace();
        board.own.reset();
        board.allies.clear();
        for (const Json& row : reply.returnValue["ranks"].Items())
            if (row["totalLevel"].Integer() != 0)
                board.list->push_back(read(row));
        for (const Json& row : reply.returnValue["allies"].Items())
            board.allies.push_back({ row["nickname"].String(), static_cast<int>(row["weapon"].Integer(-1)), static_cast<int>(row["armor"].Integer(-1)) });
        if (const Json& own = reply.returnValue["myRank"]; own.IsObject())
            board.own = read(own);
    });
    board.isAsking = false;
}

const std::vector<LeaderboardEntry>* WorldBossRecords::GetSeasonRankList(int nodeId)
{
    const auto& list = State<Known>().boards[nodeId].list;
    return list ? &*list : nullptr;
}
const std::vector<WorldBossRecords::Ally>& WorldBossRecords::GetAllies(int nodeId) { return State<Known>().boards[nodeId].allies; }
const LeaderboardEntry* WorldBossRecords::GetSeasonMyRank(int nodeId)
{
    const auto& own = State<Known>().boards[nodeId].own;
    return own ? &*own : nullptr;
}

// --- what all have reached together -----------------------------------------------------------------------------------

static const Total* FindTotal(int nodeId, const std::map<int, Total>& totals)
{
    const auto found = totals.find(nodeId);
    return found == totals.end() ? nullptr : &found->second;
}

bool WorldBossRecords::AreRecordsKnown() { return State<Known>().areRecordsTold; }
bool WorldBossRecords::AreTotalsKnown() { return State<Known>().season || !State<Known>().contents.empty(); }
int WorldBossRecords::GetSeasonTotalLevel(int nodeId)
{
    const Known& known = State<Known>();
    const Total* total = FindTotal(nodeId, known.totals);
    if (!total)
        total = FindTotal(nodeId, known.contents);
    return std::max(total ? total->level : 0, Find(nodeId).recordLevel);
}

static int GetTarget(int nodeId)
{
    if (const EventContentInfo* week = EventContentUtils::FindEventContentInfo(EventContentUtils::WorldBossInfoKey)) {
        const double targets[] = { week->value_1, week->value_2, week->value_3, week->value_4 };
        return week->IsOngoing() ? static_cast<int>(targets[nodeId >= 1 && nodeId <= 3 ? nodeId - 1 : 3]) : 0;
    }
    const Known& known = State<Known>();
    if (const Total* total = FindTotal(nodeId, known.totals); total && total->target > 0)
        return total->target;
    const Total* contents = FindTotal(nodeId, known.contents);
    return contents ? contents->target : 0;
}

bool WorldBossRecords::IsSubjugated(int nodeId)
{
    const int target = GetTarget(nodeId);
    return target > 0 && GetSeasonTotalLevel(nodeId) >= target;
}

// The band that holds for so many victories, and the next one. Below the first there is none.
namespace {
struct Band {
    const MetaContentsWorldBossRewardInfo *reached = nullptr, *next = nullptr;
    int start = 0, before = 0;
};
Band FindBand(int total)
{
    std::vector<const MetaContentsWorldBossRewardInfo*> rows(
        MetaInfoManager::metaContentsWorldBossRewardInfos.begin(), MetaInfoManager::metaContentsWorldBossRewardInfos.end());
    std::ranges::sort(rows, {}, [](const auto* row) { return std::pair(row->defeatCount, row->id); });
    Band band;
    for (const auto* row : rows) {
        if (row->defeatCount > total) {
            band.next = row;
            break;
        }
        band.before = band.start;
        band.start = row->defeatCount;
        band.reached = row;
    }
    if (!band.reached && !rows.empty())
        band.reached = rows.front();
    return band;
}
}

WorldBossRecords::Remain WorldBossRecords::GetSubjugationRemain(int nodeId)
{
    const int reached = GetSeasonTotalLevel(nodeId);
    const auto remain = [](int done, int total) {
        const int percent = done >= total ? 0 : 100 - static_cast<int>(std::int64_t{ 100 } * done / total);
        return Remain{ std::max(total - done, 0), total, percent };
    };
    if (nodeId != WorldBossUtils::castle) {
        const int target = GetTarget(nodeId);
        return target > 0 ? remain(reached, target) : Remain();
    }
    const Band band = FindBand(reached);
    if (band.next)
        return remain(reached - band.start, band.next->defeatCount - band.start);
    return band.reached ? Remain{ 0, band.start > band.before ? band.start - band.before : band.start, 0 } : Remain();
}

int WorldBossRecords::GetDefeatRewardLevel()
{
    const Band band = FindBand(GetSeasonTotalLevel(WorldBossUtils::castle));
    return band.reached ? band.reached->id + 1 : 0;
}

ItemAmounts WorldBossRecords::GetRewards(const WorldBossUtils::Node& node)
{
    if (node.nodeId != WorldBossUtils::castle)
        return JoinAmounts(node.seasonRewardItemIds, node.seasonRewardItemAmount);
    const Band band = FindBand(GetSeasonTotalLevel(node.nodeId));
    return band.reached ? JoinAmounts(band.reached->rewardIds, band.reached->rewardAmounts) : ItemAmounts();
}

static std::vector<const WorldBossUtils::Node*> FallenForts()
{
    std::vector<const WorldBossUtils::Node*> forts;
    for (const WorldBossUtils::Node* node : MetaInfoManager::metaContentsWorldBossNodeInfos)
        if (node->nodeId != WorldBossUtils::castle && node->clearBuffStat && WorldBossRecords::IsSubjugated(node->nodeId))
            forts.push_back(node);
    return forts;
}

std::string WorldBossRecords::GetCastleBuff()
{
    double sum = 0;
    for (const WorldBossUtils::Node* fort : FallenForts())
        sum += fort->clearBuffStatValue.GetValue(1);
    return ValueUtils::GetDisplayValue(sum, true);
}

void WorldBossRecords::ApplyWorldBossStats()
{
    StatValues& stats = State<PlayerStats>()._worldBossStatDic;
    stats.Clear();
    for (const WorldBossUtils::Node* fort : FallenForts())
        stats.Set(fort->clearBuffStat, stats[fort->clearBuffStat] + fort->clearBuffStatValue.GetValue(1));
}
