#pragma once
#include "data/ConquestTables.h"
#include "data/StageTables.h"
#include "engine/Task.h"
#include <optional>

NAMED_ENUM(WorldBossType, None, WorldBoss01, WorldBoss02, WorldBoss03, WorldBoss10 = 10) // a node's id

// The bosses that all players wear down together: three forts, and the castle on Sunday. Each is open on its days of the week.
namespace WorldBossUtils {
using Node = MetaContentsWorldBossNodeInfo;
inline constexpr int castle = 10;

const Node* FindNodeInfo(int nodeId);
const MetaContentsInfo* FindContentsMetaInfo(const Node& node);
const Node* FindNodeInfoByContentsMetaInfo(const MetaContentsInfo& contents);
std::string GetNodeName(const Node& node);
const MetaEnemyThemeInfo* FindBossThemeInfo(int nodeId);
Name GetEnterTicketId(int nodeId);

struct OpenDays {
    DateTime start, end; // from midnight to midnight
};
// Those that it is open for now, else the next ones of this week, else the last; none: it never opens.
std::optional<OpenDays> FindOpenDays(const Node& node);
bool IsNodeOpen(const Node& node);
bool CanFight(const Node& node);         // today, with a ticket
const Node* FindCurrentOrNextOpenNode(); // of this week

// --- the fight. Its damage and levels are those of any race: State<DamageTally>()
void StartBattle(const Node* node, const MetaContentsInfo& contents);
bool IsInBattle(WorldBossType type);
int CurBattleNodeId();                           // 0: none was begun
const MetaContentsInfo* CurBattleContentsInfo(); // null: none was begun
int CurBattleBossLevel();                        // that it has reached
struct BattleResult {
    bool isNewRecord = false;
    bool isFallen = false; // by what all have reached together
    std::string saveReason;
};
Task<BattleResult> SubmitBattleResult();
Task<> ReturnToNodeDetail(const MetaContentsInfo* contents);
}
