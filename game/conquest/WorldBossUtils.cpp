#include "conquest/WorldBossUtils.h"
#include "battle/DamageRace.h"
#include "battle/EnemyUtils.h"
#include "conquest/WorldBossPopup.h"
#include "conquest/WorldBossRecords.h"
#include "data/GlobalValueUtils.h"
#include "dungeons/ContentsUtils.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "player/ItemUtils.h"
#include <algorithm>

// --- the bosses -------------------------------------------------------------------------------------------------------

const WorldBossUtils::Node* WorldBossUtils::FindNodeInfo(int nodeId) { return MetaInfoManager::metaContentsWorldBossNodeInfos.Find(nodeId); }

const MetaContentsInfo* WorldBossUtils::FindContentsMetaInfo(const Node& node)
{
    const MetaContentsInfo* row = ContentsUtils::FindMetaInfo(Name(Format("dungeon_worldboss_node{0}", node.nodeId)));
    return row && row->contentsType == ContentsType::WorldBoss ? row : nullptr;
}

const WorldBossUtils::Node* WorldBossUtils::FindNodeInfoByContentsMetaInfo(const MetaContentsInfo& contents)
{
    return FirstOf(MetaInfoManager::metaContentsWorldBossNodeInfos, [&](const Node* node) { return FindContentsMetaInfo(*node) == &contents; });
}

std::string WorldBossUtils::GetNodeName(const Node& node)
{
    const MetaContentsInfo* row = FindContentsMetaInfo(node);
    return Text(row ? row->localId : node.localId);
}

const MetaEnemyThemeInfo* WorldBossUtils::FindBossThemeInfo(int nodeId) { return EnemyUtils::FindEnemyThemeInfo(6000 + nodeId); }

Name WorldBossUtils::GetEnterTicketId(int nodeId)
{
    const Node* node = FindNodeInfo(nodeId);
    const MetaContentsInfo* row = node ? FindContentsMetaInfo(*node) : nullptr;
    if (row && row->enterItemId)
        return row->enterItemId;
    return nodeId == castle ? "item_dungeon_WorldBossEnterTicket2" : "item_dungeon_WorldBossEnterTicket1";
}

// --- the week ---------------------------------------------------------------------------------------------------------

std::optional<WorldBossUtils::OpenDays> WorldBossUtils::FindOpenDays(const Node& node)
{
    const DateTime now = GameUtils::GetKstTime(), sunday = now.Date().AddDays(-static_cast<int>(now.DayOfWeek())); // the last one
    const auto isOpen = [&](int day) { return day <= 7 && std::ranges::find(node.opentime, day) != node.opentime.end(); };
    std::optional<OpenDays> days;
    for (int day = 1; day <= 7 && (!days || days->end <= now); day++) {
        if (!isOpen(day))
            continue;
        const int first = day;
        while (isOpen(day + 1))
            day++;
        days = { sunday.AddDays(first), sunday.AddDays(day + 1) };
    }
    return days;
}

bool WorldBossUtils::IsNodeOpen(const Node& node)
{
    const auto days = FindOpenDays(node);
    const DateTime now = GameUtils::GetKstTime();
    return days && days->start <= now && now < days->end;
}
bool WorldBossUtils::CanFight(const Node& node) { return IsNodeOpen(node) && ItemUtils::HasItem(GetEnterTicketId(node.nodeId)); }

const WorldBossUtils::Node* WorldBossUtils::FindCurrentOrNextOpenNode()
{
    const Node* next = nullptr;
    DateTime soonest;
    for (const Node* node : MetaInfoManager::metaContentsWorldBossNodeInfos) {
        const DateTime now = GameUtils::GetKstTime();
        const auto days = FindOpenDays(*node);
        if (!days || days->end <= now)
            continue;
        if (const DateTime opens = std::max(days->start, now); !next || opens < soonest) {
            next = node;
            soonest = opens;
        }
    }
    return next;
}

// --- the fight --------------------------------------------------------------------------------------------------------

namespace {
struct Battle {
    const MetaContentsInfo* contents = nullptr;
    const WorldBossUtils::Node* node = nullptr;
};
}

void WorldBossUtils::StartBattle(const Node* node, const MetaContentsInfo& contents)
{
    State<Battle>() = { &contents, node };
    std::vector<const MetaContentsWorldBossInfo*> levels;
    for (const MetaContentsWorldBossInfo* row : MetaInfoManager::metaContentsWorldBossInfos)
        if (node && row->type == node->bossStatType)
            levels.push_back(row);
    std::ranges::stable_sort(levels, {}, &MetaContentsWorldBossInfo::level);
    const double best = node ? WorldBossRecords::Find(node->nodeId).recordDamage : 0;
    State<DamageTally>().Begin(BossLevels(levels), best > 0 ? std::optional(best) : std::nullopt);
    WorldBossRecords::ApplyWorldBossStats();
    if (node)
        WorldBossRecords::RefreshSeasonRanks(node->nodeId).Forget(); // the best of the others come along
}

const MetaContentsInfo* WorldBossUtils::CurBattleContentsInfo() { return State<Battle>().contents; }

bool WorldBossUtils::IsInBattle(WorldBossType type)
{
    const Battle& battle = State<Battle>();
    return battle.node && battle.node->nodeId == static_cast<int>(type) && GlobalValueUtils::CurContentsId() == battle.contents->id;
}

int WorldBossUtils::CurBattleNodeId()
{
    const Node* node = State<Battle>().node;
    return node ? node->nodeId : 0;
}

int WorldBossUtils::CurBattleBossLevel()
{
    const DamageTally& tally = State<DamageTally>();
    const MetaBossLevelInfo* level = tally.levels.FindReached(tally.DealAmount);
    return level && level->dealAmount <= tally.DealAmount ? level->level : 0;
}

Task<WorldBossUtils::BattleResult> WorldBossUtils::SubmitBattleResult()
{
    const Node* node = State<Battle>().node;
    if (!node)
        co_return BattleResult{};
    const DamageTally& tally = State<DamageTally>();
    const int level = CurBattleBossLevel(), type = node->nodeId;
    const bool isBetter = tally.record && tally.DealAmount > *tally.record;
    const bool isAccepted = co_await WorldBossRecords::RecordWorldBoss(type, level, tally.DealAmount);
    WorldBossRecords::RefreshTotalInfos(false).Forget();
    const std::string told = Format("WorldBoss{0}Clear{1}_{2}", type, level, WorldBossRecords::Find(type).recordLevel);
    co_return BattleResult{ isBetter && isAccepted, type != castle && WorldBossRecords::IsSubjugated(type), told };
}

Task<> WorldBossUtils::ReturnToNodeDetail(const MetaContentsInfo* contents)
{
    const Node* node = contents ? FindNodeInfoByContentsMetaInfo(*contents) : nullptr;
    WorldBossPopup::CreatePopup().Forget();
    if (node)
        co_await ContentsWorldBossDetailPopup::CreatePopup(node);
}
