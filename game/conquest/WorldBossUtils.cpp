#include "conquest/WorldBossUtils.h"
#include "engine/DeveloperCommand.h"

bool WorldBossUtils::IsInBattle(WorldBossType) { return NotBuilt("WorldBossUtils::IsInBattle"), false; }
const MetaContentsWorldBossNodeInfo* WorldBossUtils::FindNodeInfoByContentsMetaInfo(const MetaContentsInfo&) { return NotBuilt("WorldBossUtils::FindNodeInfoByContentsMetaInfo"), nullptr; }
Name WorldBossUtils::GetEnterTicketId(int) { return NotBuilt("WorldBossUtils::GetEnterTicketId"), Name(); }
void WorldBossUtils::StartBattle(const MetaContentsWorldBossNodeInfo*, const MetaContentsInfo&) { NotBuilt("WorldBossUtils::StartBattle"); }
const MetaContentsInfo* WorldBossUtils::CurBattleContentsInfo() { return NotBuilt("WorldBossUtils::CurBattleContentsInfo"), nullptr; }
int WorldBossUtils::CurBattleBossLevel() { return NotBuilt("WorldBossUtils::CurBattleBossLevel"), 0; }
Task<WorldBossUtils::BattleResult> WorldBossUtils::SubmitBattleResult() { return NotBuilt("WorldBossUtils::SubmitBattleResult"), Task<BattleResult>(); }
Task<> WorldBossUtils::ReturnToNodeDetail(const MetaContentsInfo*) { return NotBuilt("WorldBossUtils::ReturnToNodeDetail"), Task<>(); }
