#pragma once
#include "data/ConquestTables.h"
#include "engine/Task.h"

NAMED_ENUM(WorldBossType, None, WorldBoss01, WorldBoss02, WorldBoss03, WorldBoss10 = 10)

// The fight of all players against one boss.
namespace WorldBossUtils {
bool IsInBattle(WorldBossType type); // the fight against it is under way
const MetaContentsWorldBossNodeInfo* FindNodeInfoByContentsMetaInfo(const MetaContentsInfo& contents);
Name GetEnterTicketId(int nodeId);

void StartBattle(const MetaContentsWorldBossNodeInfo* node, const MetaContentsInfo& contents);
const MetaContentsInfo* CurBattleContentsInfo(); // null: none was begun
int CurBattleBossLevel();                        // that it has reached
struct BattleResult { bool isNewRecord = false; std::string saveReason; };
Task<BattleResult> SubmitBattleResult();         // to the server
Task<> ReturnToNodeDetail(const MetaContentsInfo* contents);
}
