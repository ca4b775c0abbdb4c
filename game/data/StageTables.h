#pragma once
#include "data/MetaImageInfo.h"

// Maps, stages and enemies of the road.

NAMED_ENUM(EnemyType, Normal, Boss)
NAMED_ENUM(AttackRangeType, None, Melee, Range)
NAMED_ENUM(ENEMY_STAT_TYPE, atk, hp, exp, atkSpeed, moveSpeed, item, weapon, armor, accessory, wallet, bell, box, sword)

struct MetaMapInfo {
    Name mapId;
    Name mapPath, bannerImgPath;
    Name areaLocalId;
    Name effectPath;
    std::vector<Name> laterPaths; // shown instead when the road comes here again: the second time, the third and so on
    FIELDS_ROOT(mapId, mapPath, bannerImgPath, areaLocalId, effectPath, laterPaths)
};

struct MetaStageThemeInfo {
    Name mapId;
    std::vector<int> spawnIndexes; // `index` of the enemy themes that come here
    FIELDS_ROOT(mapId, spawnIndexes)
};

// A run of chapters with the same rules.
struct MetaStageGeneratorInfo {
    int chapterMargin = 0; // stages in a chapter
    int chapterCount = 0;
    float bossTimeLimit = 0; // seconds
    int spawnEnemyCount = 0; // in a wave
    int requiredKillCount = 0;
    double bossAtkMag = 0, bossHpMag = 0, bossExpMag = 0, bossGoldMag = 0; // factors on the stage's common enemies
    FIELDS_ROOT(chapterMargin, chapterCount, bossTimeLimit, spawnEnemyCount, requiredKillCount, bossAtkMag, bossHpMag, bossExpMag, bossGoldMag)
};

// One stage of the road, laid out from the generator rows. All three numbers count from 1.
class MetaStageInfo {
public:
    MetaStageInfo(int level, int chapter, int stage, const MetaStageGeneratorInfo& generator)
        : _level(level), _chapter(chapter), _stage(stage), _metaGeneratorInfo(&generator)
    {
    }

    int _level, _chapter;
    int _stage; // in its chapter
    const MetaStageGeneratorInfo* _metaGeneratorInfo;

    float BossTimeLimit() const { return _metaGeneratorInfo->bossTimeLimit; }
    int SpawnEnemyCount() const { return _metaGeneratorInfo->spawnEnemyCount; }
    int RequiredKillCount() const { return _metaGeneratorInfo->requiredKillCount; }
    double BossAtkMag() const { return _metaGeneratorInfo->bossAtkMag; }
    double BossHpMag() const { return _metaGeneratorInfo->bossHpMag; }
    double BossExpMag() const { return _metaGeneratorInfo->bossExpMag; }
    double BossGoldMag() const { return _metaGeneratorInfo->bossGoldMag; }
};

// The enemy of one stage level. Contents and conquest change copies of their own.
struct MetaEnemyInfo {
    Name dataId;
    double atk = 0, moveSpeed = 0, hp = 0, exp = 0;
    std::vector<Name> dropItemIds;
    std::vector<double> dropItemMinAmounts, dropItemMaxAmounts;
    std::vector<float> dropItemRatios;
    Name themeId; // its looks and attack
    bool isArmor = false, isRoam = false;
    EnemyType enemyType{};
    FIELDS_ROOT(dataId, atk, moveSpeed, hp, exp, dropItemIds, dropItemMinAmounts, dropItemMaxAmounts, dropItemRatios, themeId, isArmor, isRoam, enemyType)

    std::vector<ElementType> weaknessTypes; // no columns
    double weaknessMulti = 2;               // damage factor of those elements
};

struct MetaEnemyThemeInfo : MetaImageInfo {
    int index = 0;
    Name prefabPath;
    AttackRangeType attackRangeType{};
    Name attackEffectPath; // or its projectile
    Name mapId;
    Name areaLocalId;
    bool isKnockBackable = false;
    bool isHitColorAnim = false, isHitScaleAnim = false;
    bool isNormalStage = false; // comes on the road
    Name spineDataPath;
    Name deathSound;
    float deathSoundVolume = 0;
    Name atkSound;
    float atkSoundVolume = 0;
    Name damagedSound;
    float damagedSoundVolume = 0;
    FIELDS(MetaImageInfo, index, prefabPath, attackRangeType, attackEffectPath, mapId, areaLocalId, isKnockBackable, isHitColorAnim, isHitScaleAnim,
        isNormalStage, spineDataPath, deathSound, deathSoundVolume, atkSound, atkSoundVolume, damagedSound, damagedSoundVolume)
};

// A piece of the curve that an enemy's stat or drop follows: from `stage` on, each stage multiplies by `bottom` and adds
// `fixBottom`. The value at stage 1 is the `base_value` of the curve's first piece.
struct MetaStageEnemyInfo {
    ENEMY_STAT_TYPE stat_type{};
    int stage = 0;
    double base_value = 0;
    double bottom = 0, fixBottom = 0;
    Name itemId; // of a drop
    float dropRatio = 0;
    double dropMinAmount = 0, dropMaxAmount = 0;
    FIELDS_ROOT(stat_type, stage, base_value, bottom, fixBottom, itemId, dropRatio, dropMinAmount, dropMaxAmount)

    template<ENEMY_STAT_TYPE type>
    static bool Is(const MetaStageEnemyInfo& row)
    {
        return row.stat_type == type;
    }
    static bool IsFind(const MetaStageEnemyInfo& row) { return row.stat_type >= ENEMY_STAT_TYPE::weapon && row.stat_type <= ENEMY_STAT_TYPE::sword; }
    static bool IsCurve(const MetaStageEnemyInfo& row) { return !IsFind(row); }
};

namespace MetaInfoManager {
inline const MetaTable<MetaMapInfo> META_MAP_INFO{ "MapInfo" };
inline const MetaList metaMapInfos{ META_MAP_INFO };

inline const MetaTable<MetaStageGeneratorInfo> META_STAGE_GENERATOR_INFO{ "StageGeneratorInfo" };
inline const MetaList metaStageGeneratorInfos{ META_STAGE_GENERATOR_INFO };

inline const MetaTable<MetaEnemyInfo> META_ENEMY_INFO{ "EnemyInfo" };
inline const MetaList metaEnemyInfos{ META_ENEMY_INFO };

inline const MetaTable<MetaEnemyThemeInfo> META_ENEMY_THEME_INFO{ "EnemyThemeInfo" };
inline const MetaList metaEnemyThemeInfos{ META_ENEMY_THEME_INFO };
inline const MetaMap metaEnemyThemeDictionary{ META_ENEMY_THEME_INFO, &MetaEnemyThemeInfo::id, Repeats::KeepFirst };

inline const MetaTable<MetaStageThemeInfo> META_STAGE_THEME_INFO{ "StageThemeInfo" };
inline const MetaList metaStageThemeInfos{ META_STAGE_THEME_INFO };

// The finds have a list each, everything else is found by its kind and item.
inline const MetaTable<MetaStageEnemyInfo> META_STAGE_ENEMY_INFO{ "StageEnemyInfo" };
inline const MetaGroups metaStageEnemyInfoDictionary{ META_STAGE_ENEMY_INFO, &MetaStageEnemyInfo::stat_type, &MetaStageEnemyInfo::itemId,
    { .only = MetaStageEnemyInfo::IsCurve } };
inline const MetaList metaStageEnemyWeaponInfos{ META_STAGE_ENEMY_INFO, { .only = MetaStageEnemyInfo::Is<ENEMY_STAT_TYPE::weapon> } };
inline const MetaList metaStageEnemyArmorInfos{ META_STAGE_ENEMY_INFO, { .only = MetaStageEnemyInfo::Is<ENEMY_STAT_TYPE::armor> } };
inline const MetaList metaStageEnemyAccessoryInfos{ META_STAGE_ENEMY_INFO, { .only = MetaStageEnemyInfo::Is<ENEMY_STAT_TYPE::accessory> } };
inline const MetaList metaStageEnemyWalletInfos{ META_STAGE_ENEMY_INFO, { .only = MetaStageEnemyInfo::Is<ENEMY_STAT_TYPE::wallet> } };
inline const MetaList metaStageEnemyBellInfos{ META_STAGE_ENEMY_INFO, { .only = MetaStageEnemyInfo::Is<ENEMY_STAT_TYPE::bell> } };
inline const MetaList metaStageEnemyBoxInfos{ META_STAGE_ENEMY_INFO, { .only = MetaStageEnemyInfo::Is<ENEMY_STAT_TYPE::box> } };
inline const MetaList metaStageEnemySwordInfos{ META_STAGE_ENEMY_INFO, { .only = MetaStageEnemyInfo::Is<ENEMY_STAT_TYPE::sword> } };
}
