#include "conquest/ConquestUtils.h"
#include "battle/EnemyUtils.h"
#include "battle/StageUtils.h"
#include "engine/DeveloperCommand.h"
#include "events/EventContentUtils.h"
#include "framework/GameUtils.h"
#include <algorithm>

int ConquestUtils::GetCurrentSet()
{
    const auto maps = EventContentUtils::FindEventContentInfos(EventContentType::ConquestMap);
    return maps.empty() ? 1 : static_cast<int>(maps[0]->value_1);
}

int ConquestUtils::GetCurrentSeason()
{
    static const DateTime first = DateTime::Of(2025, 2, 4);
    const DateTime now = GameUtils::GetTime();
    return now < first ? 0 : static_cast<int>((now - first).ticks / (7 * TimeSpan::day)) + 1;
}

int ConquestUtils::GetSeasonIndex()
{
    int count = 0;
    for (const MetaContentsConquestSeasonInfo* row : MetaInfoManager::metaContentsConquestSeasonInfos)
        count = std::max(count, row->season);
    const int index = count ? GetCurrentSeason() % count : 1;
    return index ? index : count;
}

const MetaContentsConquestInfo* ConquestUtils::FindMetaInfo(int set, int nodeId) { return MetaInfoManager::metaContentsConquestInfos.Find(set, nodeId); }
const MetaContentsConquestSeasonInfo* ConquestUtils::FindSeasonMetaInfo(int season, int nodeId) { return MetaInfoManager::metaContentsConquestSeasonInfos.Find(season, nodeId); }
Task<> ConquestUtils::RefreshMyConquestRanks() { return NotBuilt("ConquestUtils::RefreshMyConquestRanks"), Task<>(); }
double ConquestUtils::GetMyScore(int) { return NotBuilt("ConquestUtils::GetMyScore"), 0; }

int ConquestUtils::GetStartStage(const MetaContentsConquestInfo* node)
{
    if (!node || !node->level_stageScale)
        return 1;
    return std::max((StageUtils::GetCurrentStageHighLevel() - node->startStageLevel) / node->level_stageScale - node->startStage_offset, 1);
}

std::optional<MetaEnemyInfo> ConquestUtils::GetEnemyInfo(const MetaContentsConquestInfo& node, const std::vector<ElementType>& weaknessTypes, int stage, bool isBoss)
{
    MetaEnemyInfo enemy = EnemyUtils::MakeContentsEnemy(node.startStageLevel + stage * node.level_stageScale, node.atkIncreaseRatio, node.hpIncreaseRatio, isBoss);
    enemy.weaknessTypes = weaknessTypes;
    enemy.exp = 0;
    return enemy;
}

void ConquestUtils::ApplyConquestStats() { NotBuilt("ConquestUtils::ApplyConquestStats"); }
