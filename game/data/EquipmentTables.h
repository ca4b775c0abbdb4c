#pragma once
#include "data/MetaImageInfo.h"

// Equipment, costumes and artifacts.

NAMED_ENUM(CostumeType, NONE, ARMOR, WEAPON)

struct MetaEquipmentInfo : MetaImageInfo {
    EquipType type{};
    int grade = 0;
    Name dropItemPath;
    Name attackImgPath;
    double requirePromotionAmount = 0; // pieces that merge into the next item
    double requireAwakeAmount = 0;     // pieces for one awakening
    double awakeMaxLevel = 0;
    Name promotionEquipmentId;             // what a merge makes
    double promotionRequireAwakeLevel = 0; // before the next myth item can be made of it
    Name skinId;
    Name upgradePriceId;
    ReinforceData upgradePriceReinforceData;
    StatId firstStatId, secondStatId; // while worn
    ReinforceData firstValueReinforceData, secondValueReinforceData;
    int maxLevel = 0;
    Name optionPriceId;
    int optionPriceAmount = 0;
    int maxLevelPerAwake = 0;
    Name disassembleItemId;
    double disassembleItemAmount = 0, disassembleItemFullAwakeAmount = 0; // for each piece; when fully awakened
    StatId ownStatId, ownStatId2;                                         // while owned
    ReinforceData ownValueReinforceData, ownValueReinforceData2;
    Name makeItemDataId; // what this myth item is made of
    double makeItemAmount = 0;
    Name appearDataId; // listed once this item can be worn
    int optionCount = 0, optionIndex = 0;
    FIELDS(MetaImageInfo, type, grade, dropItemPath, attackImgPath, requirePromotionAmount, requireAwakeAmount, awakeMaxLevel, promotionEquipmentId,
        promotionRequireAwakeLevel, skinId, upgradePriceId, upgradePriceReinforceData, firstStatId, secondStatId, firstValueReinforceData,
        secondValueReinforceData, maxLevel, optionPriceId, optionPriceAmount, maxLevelPerAwake, disassembleItemId, disassembleItemAmount,
        disassembleItemFullAwakeAmount, ownStatId, ownStatId2, ownValueReinforceData, ownValueReinforceData2, makeItemDataId, makeItemAmount, appearDataId,
        optionCount, optionIndex)
};

// Mastery of one kind of equipment in one rarity.
struct MetaEquipmentMasteryInfo : MetaImageInfo {
    EquipType type{};
    RarityType rarityType{}; // in place of the number
    Name name;
    StatId statId1, statId2;
    ReinforceData statReinforceData1, statReinforceData2;
    Name priceItemId;
    ReinforceData priceReinforceData;
    int levelMax = 0;
    double awakePriceAmount = 0;
    FIELDS(MetaImageInfo, type, rarityType, name, statId1, statId2, statReinforceData1, statReinforceData2, priceItemId, priceReinforceData, levelMax,
        awakePriceAmount)
};

struct MetaEquipmentLevelEffectInfo : MetaImageInfo {
    int level = 0;
    EquipType equipType{};
    int needLevel = 0;
    StatId statId;
    double effectValue = 0;
    AbilityValueType perType{};
    FIELDS(MetaImageInfo, level, equipType, needLevel, statId, effectValue, perType)
};

struct MetaCostumeInfo : MetaImageInfo {
    Name prefabPath;
    Name skeletonDataPath, skinId;
    int priority = 0;
    StatId ownStatId;
    double ownStatValue = 0;
    AbilityValueType ownStatType{};
    int optionCount = 0, optionIndex = 0;
    Name productKey;
    Name attackImgPath;
    Name navigationType; // the shortcut on its panel
    bool isAuraSkin = false;
    std::string auraColorCode;
    Name awakePriceItemId;
    double awakePriceItemAmount = 0;
    int maxAwake = 0; // below 1 it cannot be awakened
    std::vector<StatId> awakeStatIds;
    std::vector<double> awakeStatValues;
    MayLack<CostumeType> costumeType;
    FIELDS(MetaImageInfo, prefabPath, skeletonDataPath, skinId, priority, ownStatId, ownStatValue, ownStatType, optionCount, optionIndex, productKey,
        attackImgPath, navigationType, isAuraSkin, auraColorCode, awakePriceItemId, awakePriceItemAmount, maxAwake, awakeStatIds, awakeStatValues, costumeType)
};

// Artifacts have tiers 0 to 9 with sub-grades 0 to 3; lists of forty are indexed by 4 * tier + sub-grade.
struct MetaArtifactInfo {
    int id = 0;
    Name dataId, localId;
    ElementType elementTypes{}; // only one
    int part = 0;
    Columns<Name, "tier[0-9]_imgPath"> imgPaths;
    ReinforceData levelUpPriceData, levelUpBonusRatioData;
    Columns<double, "disassembleTierValue[0-9]"> disassembleTierValues; // shards
    FIELDS_ROOT(id, dataId, localId, elementTypes, part, imgPaths, levelUpPriceData, levelUpBonusRatioData, disassembleTierValues)
};

// One level of making artifacts.
struct MetaArtifactLevelInfo {
    int level = 0;
    int stageLimit = 0;
    int require_exp = 0; // ends this level
    Name levelUpPriceId;
    double levelUpPriceAmount = 0;
    Columns<float, "tier[0-9]_[0-3]_ratio"> tierRatioMap; // chances
    int maxSummon = 0;
    int artifactLevel = 0; // the highest that a part can reach meanwhile
    FIELDS_ROOT(level, stageLimit, require_exp, levelUpPriceId, levelUpPriceAmount, tierRatioMap, maxSummon, artifactLevel)
};

struct MetaArtifactStatInfo {
    int id = 0;
    StatId statId;
    Name statType; // "Main" for the main stat of its part
    int part = 0, slot = 0;
    double ratio = 0;
    ReinforceData valueReinforce;                        // by the part's level
    Columns<double, "tier[0-9]_[0-3]_power"> tierPowers; // factors on it
    FIELDS_ROOT(id, statId, statType, part, slot, ratio, valueReinforce, tierPowers)
};

namespace MetaInfoManager {
inline const MetaTable<MetaEquipmentInfo> META_EQUIP_INFO{ "EquipmentInfo" };
inline const MetaList metaEquipmentInfos{ META_EQUIP_INFO };
inline const MetaMap metaEquipmentInfoDic{ META_EQUIP_INFO, &MetaEquipmentInfo::dataId, Repeats::KeepFirst };

inline const MetaTable<MetaEquipmentMasteryInfo> META_EQUIPMENT_MASTERY_INFO{ "EquipmentMasteryInfo" };

inline const MetaTable<MetaEquipmentLevelEffectInfo> META_EQUIP_LEVEL_EFFECT_INFO{ "EquipmentLevelEffectInfo" };
inline const MetaList metaEquipmentLevelEffectInfos{ META_EQUIP_LEVEL_EFFECT_INFO };

inline const MetaTable<MetaCostumeInfo> META_COSTUME_INFO{ "CostumeInfo" };
inline const MetaMap metaCostumeInfos{ META_COSTUME_INFO, &MetaCostumeInfo::id };

inline const MetaTable<MetaArtifactInfo> META_ARTIFACT_INFO{ "ArtifactInfo" };
inline const MetaList metaArtifactInfos{ META_ARTIFACT_INFO };

inline const MetaTable<MetaArtifactLevelInfo> META_ARTIFACT_LEVEL_INFO{ "ArtifactLevelInfo" };
inline const MetaList metaArtifactLevelInfos{ META_ARTIFACT_LEVEL_INFO };

inline const MetaTable<MetaArtifactStatInfo> META_ARTIFACT_STAT_INFO{ "ArtifactStatInfo" };
inline const MetaList metaArtifactStatInfos{ META_ARTIFACT_STAT_INFO };
}
namespace MetaEquipmentMasteryUtils {
inline const MetaList Infos{ MetaInfoManager::META_EQUIPMENT_MASTERY_INFO };
}
