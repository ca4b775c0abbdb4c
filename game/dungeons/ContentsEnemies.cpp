#include "battle/EnemyUtils.h"
#include "dungeons/ContentsUtils.h"
#include <limits>

// Who waits in dungeons, towers and the abyss: enemies of the road, stronger and with nothing in their pockets.

static MetaEnemyInfo EnemyOfStage(const MetaContentsInfo& row, int stage)
{
    const double share = static_cast<double>(stage) / row.maxStage;
    return EnemyUtils::FindEnemyInfo(static_cast<int>(share * (row.endStageLevel - row.startStageLevel) + row.startStageLevel));
}
double ContentsUtils::ComputeEnemyHp(int id, int stage, bool isMob)
{
    const MetaContentsInfo* row = FindMetaInfo(id);
    return row ? EnemyOfStage(*row, stage).hp * (isMob ? row->hpIncreaseRatio_mob : row->hpIncreaseRatio) : std::numeric_limits<double>::max();
}
double ContentsUtils::ComputeEnemyAtk(int id, int stage, bool isMob)
{
    const MetaContentsInfo* row = FindMetaInfo(id);
    return row ? EnemyOfStage(*row, stage).atk * (isMob ? row->atkIncreaseRatio_mob : row->atkIncreaseRatio) : std::numeric_limits<double>::max();
}

std::optional<MetaEnemyInfo> ContentsTowerUtils::GetEnemyInfo(ContentsTowerType towerType, int floor)
{
    const MetaContentsTowerInfo* row = GetMetaInfo(towerType, floor);
    return row ? std::optional(EnemyUtils::MakeContentsEnemy(row->stageLevel, row->atkRatio, row->hpRatio, row->bossFloor)) : std::nullopt;
}
std::vector<const MetaEnemyThemeInfo*> ContentsTowerUtils::GetEnemyThemeInfos(const MetaContentsTowerInfo* floor)
{
    std::vector<const MetaEnemyThemeInfo*> themes;
    if (floor)
        for (const Name id : floor->enemyThemeIds)
            themes.push_back(EnemyUtils::FindEnemyThemeInfo(id));
    return themes;
}

std::optional<MetaEnemyInfo> ContentsAbyssUtils::GetEnemyInfo(ElementType elementType, int stage, bool isBoss)
{
    const MetaContentsAbyssInfo* row = MetaInfoManager::metaContentsAbyssInfos.Find(elementType, stage);
    const MetaContentsInfo* contents = ContentsUtils::FindAbyssMetaInfo(elementType);
    if (!row || !contents)
        return std::nullopt;
    MetaEnemyInfo enemy =
        EnemyUtils::MakeContentsEnemy(row->stageLevel, isBoss ? row->bossAtkRatio : row->atkRatio, isBoss ? row->bossHpRatio : row->hpRatio, isBoss);
    enemy.weaknessTypes = contents->weaknessTypes;
    enemy.weaknessMulti = 4;
    enemy.exp = 0;
    return enemy;
}
