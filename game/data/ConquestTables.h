#pragma once
#include "data/ContentsTables.h"
#include <algorithm>

// The conquest map and the world boss.

NAMED_ENUM(ConquestContentsType, LevelUpBoss, DamageBoss, LevelUp)
NAMED_ENUM(WorldBossContentsType, Fort, Castle)

struct MetaContentsConquestInfo : MetaImageInfo {
    int nodeId = 0;
    int set = 0; // of the map
    ConquestContentsType contentsType{};
    Name typeLocalId, typeDescId;
    int startStageLevel = 0, level_stageScale = 0, startStage_offset = 0; // where a player begins
    double hpIncreaseRatio = 0, atkIncreaseRatio = 0;
    float limitSecond = 0;
    Name mapId;
    int opentime = 0;
    std::vector<Name> enemyIds;
    Vec2 spawnLocation;
    int maxDominancePlayer = 0; // ranks that hold the node
    Name rewardItemType;
    double rewardItemAmount = 0;
    float mapX = 0, mapY = 0;
    FIELDS(MetaImageInfo, nodeId, set, contentsType, typeLocalId, typeDescId, startStageLevel, level_stageScale, startStage_offset, hpIncreaseRatio,
        atkIncreaseRatio, limitSecond, mapId, opentime, enemyIds, spawnLocation, maxDominancePlayer, rewardItemType, rewardItemAmount, mapX, mapY)

    // Of a run: a little below what the player has reached on the road.
    int StartStage(int highestStage) const
    {
        return std::max(level_stageScale ? (highestStage - startStageLevel) / level_stageScale - startStage_offset : -startStage_offset, 1);
    }
};

struct MetaContentsConquestSeasonInfo {
    int nodeId = 0, season = 0;
    std::vector<ElementType> weaknessTypes;
    bool isBuffArea = false;
    StatId dominanceBuffStat; // for those who hold the node
    ReinforceData dominanceBuffStatValue;
    FIELDS_ROOT(nodeId, season, weaknessTypes, isBuffArea, dominanceBuffStat, dominanceBuffStatValue)
};
struct MetaContentsConquestBlessInfo {
    int id = 0, season = 0;
    ElementType seasonBufElement{};
    FIELDS_ROOT(id, season, seasonBufElement)
};
struct MetaContentsConquestBossInfo : MetaBossLevelInfo {};

struct MetaContentsConquestMissionInfo {
    int id = 0, order = 0, season = 0;
    Name missionType;
    MissionCategory missionCategory{};
    Name descId;
    int nodeId = 0;
    double requireAmount = 0;
    Name rewardItemId;
    double rewardItemAmount = 0;
    FIELDS_ROOT(id, order, season, missionType, missionCategory, descId, nodeId, requireAmount, rewardItemId, rewardItemAmount)
};
struct MetaContentsConquestGuildMissionInfo {
    int id = 0, order = 0;
    Name descId;
    int nodeId = 0, maxAmount = 0;
    Name rewardItemId;
    double rewardItemAmount = 0;
    FIELDS_ROOT(id, order, descId, nodeId, maxAmount, rewardItemId, rewardItemAmount)
};

struct MetaContentsConquesNodeRankInfo {
    int nodeId = 0;
    int startRank = 0, endRank = 0;
    double rewardItemAmount = 0;
    int isBaseReward = 0; // 1: shown highlighted
    FIELDS_ROOT(nodeId, startRank, endRank, rewardItemAmount, isBaseReward)
};

struct MetaContentsWorldBossNodeInfo {
    int nodeId = 0;
    Name localId;
    WorldBossContentsType contentsType{};
    Name typeDescId;
    StatId clearBuffStat; // for the clear record
    ReinforceData clearBuffStatValue;
    int bossStatType = 0;      // `type` of the boss's levels
    std::vector<int> opentime; // weekdays from 1 to 7
    std::vector<Name> seasonRewardItemIds;
    std::vector<double> seasonRewardItemAmount;
    Name nodeImgPath, nodeImgPathDemo;
    FIELDS_ROOT(nodeId, localId, contentsType, typeDescId, clearBuffStat, clearBuffStatValue, bossStatType, opentime, seasonRewardItemIds,
        seasonRewardItemAmount, nodeImgPath, nodeImgPathDemo)

    int worldBossType() const { return nodeId; }
};
struct MetaContentsWorldBossInfo : MetaBossLevelInfo {
    int type = 0;
    FIELDS(MetaBossLevelInfo, type)
};
struct MetaContentsWorldBossRewardInfo {
    int id = 0;
    int defeatCount = 0;
    std::vector<Name> rewardIds;
    std::vector<double> rewardAmounts;
    FIELDS_ROOT(id, defeatCount, rewardIds, rewardAmounts)
};

namespace MetaInfoManager {
inline const MetaTable<MetaContentsConquestInfo> META_CONTENTS_CONQUEST_INFO{ "ContentsConquestInfo" };
inline const MetaMap metaContentsConquestInfos{ META_CONTENTS_CONQUEST_INFO, &MetaContentsConquestInfo::set, &MetaContentsConquestInfo::nodeId,
    Repeats::KeepFirst };

inline const MetaTable<MetaContentsConquestSeasonInfo> META_CONTENTS_CONQUEST_SEASON_INFO{ "ContentsConquestSeasonInfo" };
inline const MetaMap metaContentsConquestSeasonInfos{ META_CONTENTS_CONQUEST_SEASON_INFO, &MetaContentsConquestSeasonInfo::season,
    &MetaContentsConquestSeasonInfo::nodeId, Repeats::KeepFirst };

inline const MetaTable<MetaContentsConquestBossInfo> META_CONTENTS_CONQUEST_BOSS_INFO{ "ContentsConquestBossInfo" };
inline const MetaList metaContentsConquestBossInfos{ META_CONTENTS_CONQUEST_BOSS_INFO };

inline const MetaTable<MetaContentsConquestBlessInfo> META_CONTENTS_CONQUEST_BLESS_INFO{ "ContentsConquestBlessInfo" };
inline const MetaMap metaContentsConquestBlessInfos{ META_CONTENTS_CONQUEST_BLESS_INFO, &MetaContentsConquestBlessInfo::season, Repeats::KeepFirst };

inline const MetaTable<MetaContentsConquestMissionInfo> META_CONTENTS_CONQUEST_MISSION_INFO{ "ContentsConquestMissionInfo" };
inline const MetaMap metaContentsConquestMissionInfos{ META_CONTENTS_CONQUEST_MISSION_INFO, &MetaContentsConquestMissionInfo::id, Repeats::KeepFirst };

inline const MetaTable<MetaContentsConquestGuildMissionInfo> META_CONTENTS_CONQUEST_GUILD_MISSION_INFO{ "ContentsConquestGuildMissionInfo" };
inline const MetaMap metaContentsConquestGuildMissionInfos{ META_CONTENTS_CONQUEST_GUILD_MISSION_INFO, &MetaContentsConquestGuildMissionInfo::id,
    Repeats::KeepFirst };

inline const MetaTable<MetaContentsConquesNodeRankInfo> META_CONTENTS_CONQUES_NODE_RANK_INFO{ "ContentsConquesNodeRankInfo" };
inline const MetaGroups metaContentsConquesNodeRankInfos{ META_CONTENTS_CONQUES_NODE_RANK_INFO, &MetaContentsConquesNodeRankInfo::nodeId };

inline const MetaTable<MetaContentsWorldBossInfo> META_CONTENTS_WORLD_BOSS_INFO{ "ContentsWorldBossInfo" };
inline const MetaList metaContentsWorldBossInfos{ META_CONTENTS_WORLD_BOSS_INFO };

inline const MetaTable<MetaContentsWorldBossNodeInfo> META_CONTENTS_WORLD_BOSS_NODE_INFO{ "ContentsWorldBossNodeInfo" };
inline const MetaMap metaContentsWorldBossNodeInfos{ META_CONTENTS_WORLD_BOSS_NODE_INFO, &MetaContentsWorldBossNodeInfo::nodeId, Repeats::KeepFirst };

inline const MetaTable<MetaContentsWorldBossRewardInfo> META_CONTENTS_WORLD_BOSS_REWARD_INFO{ "ContentsWorldBossRewardInfo" };
inline const MetaList metaContentsWorldBossRewardInfos{ META_CONTENTS_WORLD_BOSS_REWARD_INFO };
}
