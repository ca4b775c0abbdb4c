#pragma once
#include "data/StageTables.h"
#include <optional>
#include <vector>

// The enemies of the tables, and those of the road: how strong the enemy of a level is, what he leaves, what he looks like.
namespace EnemyUtils {
inline constexpr const char* DragonPlaceBossDataKey = "dungeon_boss"; // the one boss that doesn't turn to the hero

const MetaEnemyInfo* FindEnemyInfo(Name dataId);
const MetaEnemyThemeInfo* FindEnemyThemeInfo(Name themeId);
const MetaEnemyThemeInfo* FindEnemyThemeInfo(int id);

// The common enemy of a level of the road, for the caller to change. Every level grows out of the one before and is kept. The
// loading screen has those of the whole road worked out at once.
MetaEnemyInfo FindEnemyInfo(int level);
void CachingAllEnemyInfo();
void ForgetStageEnemies();                            // the tables have changed
std::optional<MetaEnemyInfo> FindBossInfo(int level); // with one of the looks of its stage

// The same for contents, so many times as strong; it leaves nothing.
MetaEnemyInfo MakeContentsEnemy(int level, double atkRatio, double hpRatio, bool isBoss);

// Where a level lies: the map changes every twenty levels.
const MetaStageThemeInfo* ComputeStageThemeInfo(int level);
Name ComputeEnemyMapId(int level);
int ComputeEarlierVisits(int level); // how often the road has led through its map before

using Themes = std::vector<const MetaEnemyThemeInfo*>;
Themes FindNormalStageEnemyThemeInfos(Name mapId); // all that live on a map
Themes FindStageEnemyThemeInfos(int level);        // those that come on a level
}
