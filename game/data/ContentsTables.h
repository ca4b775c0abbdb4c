#pragma once
#include "data/MetaImageInfo.h"

// Dungeons and towers, their tickets, and what opens which part of the game.

NAMED_ENUM(ContentsType, Default, Wave, HpDamage, BossRaid, Respawn, DragonPlace, NormalTower, GuildRaid, Abyss, dominance, ElementTower, BossRaidWithMob,
    EventCollectionDungeon, WorldBoss, NormalTower2)
NAMED_ENUM(ContentsCategory, Common, Challenge, Guild, EventCollection, Season)
NAMED_ENUM(ContentsTowerType, Normal, Element1, Element2, Element3, Element4, Element5, Element6, Element7, Normal2)
NAMED_ENUM(ContentsTowerPattern, A, B, C, D, E)

struct MetaContentsInfo : MetaImageInfo {
    int order = 0;
    Name imgPath2, imgPath3;
    Name stageLocalId;
    Name enterItemId;
    NamesOrNull enemyIds;
    int startStageLevel = 0, endStageLevel = 0; // levels of the road whose enemies come in its first and last stage
    Vec2 spawnLocation;
    int maxSpawnCount = 0;
    float limitSecond = 0;
    int maxStage = 0;
    int stageClearKillAmount = 0;
    ContentsType contentsType{};
    ContentsCategory category{};
    bool isShowDungeon = false;
    bool isPreset = false; // has equipment presets of its own
    Name mapId;
    double hpIncreaseRatioPerWave = 0, atkIncreaseRatioPerWave = 0;
    double hpIncreaseRatio = 0, atkIncreaseRatio = 0;         // factors on the enemies of the road,
    double hpIncreaseRatio_mob = 0, atkIncreaseRatio_mob = 0; // and for those that accompany a boss
    Name elementalImgPath;
    int maxEnemyCount = 0; // at once
    int nextSpawnReadyCount = 0;
    float cameraSize = 0;
    std::vector<ElementType> weaknessTypes;
    Name music;
    float volume = 0;
    std::vector<Name> rewardItemIds;
    std::vector<double> rewardItemAmounts, rewardItemLevelAddAmounts;
    int missionTypeId = -1; // as what missions count its victories; -1: they don't
    FIELDS(MetaImageInfo, order, imgPath2, imgPath3, stageLocalId, enterItemId, enemyIds, startStageLevel, endStageLevel, spawnLocation, maxSpawnCount,
        limitSecond, maxStage, stageClearKillAmount, contentsType, category, isShowDungeon, isPreset, mapId, hpIncreaseRatioPerWave, atkIncreaseRatioPerWave,
        hpIncreaseRatio, atkIncreaseRatio, hpIncreaseRatio_mob, atkIncreaseRatio_mob, elementalImgPath, maxEnemyCount, nextSpawnReadyCount, cameraSize,
        weaknessTypes, music, volume, rewardItemIds, rewardItemAmounts, rewardItemLevelAddAmounts, missionTypeId)

    ItemAmounts rewardItemInfos;
    void Finish() { rewardItemInfos = JoinAmounts(rewardItemIds, rewardItemAmounts, rewardItemLevelAddAmounts); }
};

// A stage of an element's abyss. It covers the levels from its threshold up to the next one.
struct MetaContentsAbyssInfo {
    int id = 0;
    ElementType elementType{};
    int stage = 0;
    int startThreshold = 0, nextThreshold = 0;
    int stageLevel = 0; // of the enemies
    double atkRatio = 0, hpRatio = 0, bossAtkRatio = 0, bossHpRatio = 0;
    std::vector<Name> rewardItemIds;
    std::vector<double> rewardAmounts;
    FIELDS_ROOT(id, elementType, stage, startThreshold, nextThreshold, stageLevel, atkRatio, hpRatio, bossAtkRatio, bossHpRatio, rewardItemIds, rewardAmounts)

    ItemAmounts rewardItemInfos;
    void Finish() { rewardItemInfos = JoinAmounts(rewardItemIds, rewardAmounts); }
};

struct MetaContentsTowerInfo {
    int id = 0;
    ContentsTowerType towerType{};
    int floor = 0;
    int stageLevel = 0; // of the enemies
    double atkRatio = 0, hpRatio = 0;
    ContentsTowerPattern spawnPattern{};
    std::vector<Name> enemyThemeIds;
    bool bossFloor = false;
    std::vector<ElementType> weaknessTypes;
    std::vector<Name> rewardItemIds, rewardItemIds_sweep;
    std::vector<double> rewardAmounts, rewardAmounts_sweep;
    FIELDS_ROOT(id, towerType, floor, stageLevel, atkRatio, hpRatio, spawnPattern, enemyThemeIds, bossFloor, weaknessTypes, rewardItemIds, rewardItemIds_sweep,
        rewardAmounts, rewardAmounts_sweep)

    ItemAmounts rewardItemInfos, sweepItemInfos;
    void Finish()
    {
        rewardItemInfos = JoinAmounts(rewardItemIds, rewardAmounts);
        sweepItemInfos = JoinAmounts(rewardItemIds_sweep, rewardAmounts_sweep);
    }
};

// A boss that rises a level with the damage it has taken.
struct MetaBossLevelInfo {
    int level = 0;
    double dealAmount = 0; // from which it has this level
    double atk = 0;
    FIELDS_ROOT(level, dealAmount, atk)
};
struct MetaContentsDragonPlaceInfo : MetaBossLevelInfo {};

struct MetaDailyEnterTicketInfo {
    Name itemId;
    int premiumId = 0; // the package that gives more of them
    double dailyAmount = 0, firstSupplyAmount = 0, premiumSupplyAmount = 0, limitSupplyAmount = 0;
    FIELDS_ROOT(itemId, premiumId, dailyAmount, firstSupplyAmount, premiumSupplyAmount, limitSupplyAmount)
};

// A part of the game that a guide quest opens. One that is missing here stays closed.
struct MetaContentsLockInfo {
    int id = 0;
    Name dataId;
    int openCondition_guideQuest = 0; // must be cleared
    Name lockMessage, lockText;
    Name lockType; // "Hide": not shown while it is closed
    FIELDS_ROOT(id, dataId, openCondition_guideQuest, lockMessage, lockText, lockType)
};

// Tells on the main screen what opens next, from one guide quest to another.
struct MetaContentsAlarmInfo {
    int id = 0;
    int showCondition_guideQuestStart = 0, showCondition_guideQuestEnd = 0;
    Name message;
    Name iconName; // a text id
    Name iconImg;
    FIELDS_ROOT(id, showCondition_guideQuestStart, showCondition_guideQuestEnd, message, iconName, iconImg)
};

namespace MetaInfoManager {
inline const MetaTable<MetaContentsInfo> META_CONTENTS_INFO{ "ContentsInfo" };
inline const MetaList metaContentsInfos{ META_CONTENTS_INFO };

inline const MetaTable<MetaContentsTowerInfo> META_CONTENTS_TOWER_INFO{ "ContentsTowerInfo" };
inline const MetaMap metaContentsTowerInfos{ META_CONTENTS_TOWER_INFO, &MetaContentsTowerInfo::towerType, &MetaContentsTowerInfo::floor };

inline const MetaTable<MetaContentsAbyssInfo> META_CONTENTS_ABYSS_INFO{ "ContentsAbyssInfo" };
inline const MetaMap metaContentsAbyssInfos{ META_CONTENTS_ABYSS_INFO, &MetaContentsAbyssInfo::elementType, &MetaContentsAbyssInfo::stage };
inline const MetaGroups metaContentsAbyssInfosList{ META_CONTENTS_ABYSS_INFO, &MetaContentsAbyssInfo::elementType,
    { .sortBy = &MetaContentsAbyssInfo::stage } };

inline const MetaTable<MetaContentsDragonPlaceInfo> META_CONTENTS_DRAGON_PLACE_INFO{ "ContentsDragonPlaceInfo" };
inline const MetaList metaContentsDragonPlaceInfos{ META_CONTENTS_DRAGON_PLACE_INFO };

inline const MetaTable<MetaDailyEnterTicketInfo> META_DAILY_ENTER_TICKET_INFO{ "DailyEnterTicketInfo" };
inline const MetaList metaDailyEnterTicketInfos{ META_DAILY_ENTER_TICKET_INFO };

inline const MetaTable<MetaContentsLockInfo> META_CONTENTS_LOCK_INFO{ "ContentsLockInfo" };
inline const MetaMap metaContentsLockInfoDic{ META_CONTENTS_LOCK_INFO, &MetaContentsLockInfo::dataId };

inline const MetaTable<MetaContentsAlarmInfo> META_CONTENTS_ALARM_INFO{ "ContentsAlarmInfo" };
inline const MetaMap metaContentsAlarmDic{ META_CONTENTS_ALARM_INFO, &MetaContentsAlarmInfo::id };
}
