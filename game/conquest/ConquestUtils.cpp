#include "conquest/ConquestUtils.h"
#include "battle/EnemyUtils.h"
#include "battle/StageUtils.h"
#include "data/ConquestRules.h"
#include "events/EventContentUtils.h"
#include "framework/GameUtils.h"

int ConquestUtils::GetCurrentSet()
{
    const auto maps = EventContentUtils::FindEventContentInfos(EventContentType::ConquestMap);
    return maps.empty() ? 1 : static_cast<int>(maps[0]->value_1);
}
int ConquestUtils::GetCurrentSeason() { return ConquestRules::GetCurrentSeason(GameUtils::GetKstTime()); }
int ConquestUtils::GetSeasonIndex() { return ConquestRules::GetSeasonIndex(GameUtils::GetKstTime()); }

const MetaContentsConquestInfo* ConquestUtils::FindMetaInfo(int set, int nodeId) { return MetaInfoManager::metaContentsConquestInfos.Find(set, nodeId); }
const MetaContentsConquestSeasonInfo* ConquestUtils::FindSeasonMetaInfo(int season, int nodeId)
{
    return MetaInfoManager::metaContentsConquestSeasonInfos.Find(season, nodeId);
}

int ConquestUtils::GetStartStage(const MetaContentsConquestInfo* node) { return node ? node->StartStage(StageUtils::GetCurrentStageHighLevel()) : 1; }

std::optional<MetaEnemyInfo> ConquestUtils::GetEnemyInfo(
    const MetaContentsConquestInfo& node, const std::vector<ElementType>& weaknessTypes, int stage, bool isBoss)
{
    MetaEnemyInfo enemy =
        EnemyUtils::MakeContentsEnemy(node.startStageLevel + stage * node.level_stageScale, node.atkIncreaseRatio, node.hpIncreaseRatio, isBoss);
    enemy.weaknessTypes = weaknessTypes;
    enemy.exp = 0;
    return enemy;
}
