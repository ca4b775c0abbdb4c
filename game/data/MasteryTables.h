/*
 * Declares typed rows for a set of static tables, together with the containers that find them. A
 * row class lists its columns in FIELDS or FIELDS_ROOT, a MetaTable ties the class to a table
 * name, and containers such as MetaMap and MetaGroups index the same rows in different ways. A
 * container adds itself to its table while it is constructed, so the table has to be declared
 * above it. In a map without Repeats::KeepFirst, a repeated key makes the whole load fail.
 */
#pragma once
#include "data/MetaImageInfo.h"

// Spirits, origins, neidan and the hideout.

NAMED_ENUM(SpiritType, Mountain, DarkAltar, MAX)
NAMED_ENUM(BuildType, CommandCenter, BlackSmith, ArtifactMine, SoulGather, OfferingStone, LightHouse, Research, CommingSoon)

// One grade of a spirit.
struct MetaSpiritLevelInfo : MetaImageInfo {
    SpiritType spiritType{};
    int grade = 0;
    Name name;
    double gradeUp_rate = 0, gradeUp_bonus = 0; // the chance of the next grade, and what each failure adds
    Name priceItemId;
    double priceValue = 0;
    FIELDS(MetaImageInfo, spiritType, grade, name, gradeUp_rate, gradeUp_bonus, priceItemId, priceValue)
};

struct MetaSpiritStatLevelInfo {
    int id = 0;
    SpiritType spiritType{};
    int grade = 0, slot = 0;
    StatId statId;
    double statStartValue = 0;
    ReinforceData statReinforceValue; // comes on top, by the drawn level
    // There is no base row class here, hence FIELDS_ROOT; where there is one, FIELDS names it
    // first.
    FIELDS_ROOT(id, spiritType, grade, slot, statId, statStartValue, statReinforceValue)
};

struct MetaOriginsNodeInfo {
    int id = 0;
    Name nodeName;
    ElementType elementType{};
    int panelType = 0;
    StatId nodeStatId;
    ReinforceData statReinforceData;
    Name priceItemId;
    ReinforceData priceReinforceData;
    int unlockLevel = 0; // of the panel
    FIELDS_ROOT(id, nodeName, elementType, panelType, nodeStatId, statReinforceData, priceItemId, priceReinforceData, unlockLevel)
};

// A band of node levels, without its last one.
struct MetaOriginsNodeReinforceInfo {
    int panelId = 0;
    int rarityType = 0;
    // With 0 and 10 the band holds levels 0 to 9; level 10 is already outside.
    int levelMin = 0, levelMax = 0;
    double nodeStatPower = 0;    // factor inside the band
    double awakePriceAmount = 0; // of leaving the band
    // There is neither an `id` nor a `dataId`, so the `table` command compares its row key with
    // the first column, panelId, and shows the first band that has it.
    FIELDS_ROOT(panelId, rarityType, levelMin, levelMax, nodeStatPower, awakePriceAmount)
};

// One level of a panel.
struct MetaOriginsPanelInfo : MetaImageInfo {
    // Together with panelLevel this is the key of metaOriginsPanelInfos.
    int panelType = 0;
    Name panelName;
    int panelLevel = 0;
    std::vector<StatId> panelStatIds;
    std::vector<double> panelStatValues;
    double nextLevelBaseRatio = 0, nextLevelBonusRatio = 0; // chances as shares; the bonus for each active slot
    Name nextLevelPriceItemId;
    double nextLevelPriceItemAmount = 0;
    double bonusActivateRatio = 0, bonusActivatePrice = 0; // of activating a slot
    FIELDS(MetaImageInfo, panelType, panelName, panelLevel, panelStatIds, panelStatValues, nextLevelBaseRatio, nextLevelBonusRatio, nextLevelPriceItemId,
        nextLevelPriceItemAmount, bonusActivateRatio, bonusActivatePrice)
};

struct MetaNeidanInfo : MetaImageInfo {
    int requireNeidanBaseOptionLevel = 0; // for the next neidan level
    int neidanBaseOptionMaxLevel = 0;
    StatId statId;
    double statValue = 0;
    int optionCount = 0;
    Name priceItemId;
    double priceAmount = 0;
    FIELDS(MetaImageInfo, requireNeidanBaseOptionLevel, neidanBaseOptionMaxLevel, statId, statValue, optionCount, priceItemId, priceAmount)
};
struct MetaNeidanBaseOptionInfo : MetaImageInfo {
    StatId statId;
    ReinforceData levelUpStatReinforceData;
    Name levelUpPriceItemId;
    ReinforceData levelUpPriceReinforceData;
    FIELDS(MetaImageInfo, statId, levelUpStatReinforceData, levelUpPriceItemId, levelUpPriceReinforceData)
};
// Adds one column to those of a base option, so a change to the base class changes the columns of
// both tables.
struct MetaNeidanOptionInfo : MetaNeidanBaseOptionInfo {
    int requireNeidanId = 0;
    FIELDS(MetaNeidanBaseOptionInfo, requireNeidanId)
};
struct MetaNeidanEtcInfo : MetaImageInfo {
    double value = 0;
    FIELDS(MetaImageInfo, value)
};

// One level of a building.
struct MetaAjitoBuildInfo : MetaImageInfo {
    BuildType buildType{};
    int level = 0;
    // The price lists and the reward lists have the form that JoinAmounts takes: three ids with
    // two amounts would give two entries.
    std::vector<Name> levelUpPriceIds;
    std::vector<double> levelUpPriceAmounts;
    std::vector<Name> minuteRewardIds;
    std::vector<double> minuteRewardAmounts;
    int levelUpSeconds = 0;
    int maxRewardMinutes = 0; // that it can store
    Name fastLevelUpPriceId;
    double fastLevelUpPriceAmount = 0;
    int requireStage = 0;
    FIELDS(MetaImageInfo, buildType, level, levelUpPriceIds, levelUpPriceAmounts, minuteRewardIds, minuteRewardAmounts, levelUpSeconds, maxRewardMinutes,
        fastLevelUpPriceId, fastLevelUpPriceAmount, requireStage)
};
struct MetaAjitoResearchInfo : MetaImageInfo {
    int tab = 0, order = 0;
    Name priceId;
    ReinforceData priceReinforceData;
    StatId statId;
    ReinforceData statReinforceData;
    int researchTimeId = 0;    // `id` of the rows that say how long each level takes
    int needResearchLevel = 0; // of the research building
    int maxLevel = 0, maxLevelBonusPerResearchLevel = 0;
    FIELDS(MetaImageInfo, tab, order, priceId, priceReinforceData, statId, statReinforceData, researchTimeId, needResearchLevel, maxLevel,
        maxLevelBonusPerResearchLevel)
};
// `id` isn't unique here. It stands for a set of times, with a row for each level: a set with id 4
// and levels 1 to 3 has three rows, told apart by `level`.
struct MetaAjitoResearchTimeInfo : MetaImageInfo {
    int level = 0; // to reach
    int levelUpSeconds = 0;
    FIELDS(MetaImageInfo, level, levelUpSeconds)
};

namespace MetaInfoManager {
// The containers of the two spirit tables stand further down, in namespaces of their own.
inline const MetaTable<MetaSpiritLevelInfo> META_SPIRIT_LEVEL_INFO{ "SpiritLevelInfo" };
inline const MetaTable<MetaSpiritStatLevelInfo> META_SPIRIT_STAT_LEVEL_INFO{ "SpiritStatLevelInfo" };

inline const MetaTable<MetaOriginsPanelInfo> META_ORIGINS_PANEL_INFO{ "OriginsPanelInfo" };
// Both numbers go into one key, the type in the upper 32 bits: type 2 and level 3 give 2 *
// 4294967296 + 3 = 8589934595. Under(2) gives all levels of type 2 in table order. A later row
// with the same pair is left out everywhere in this map, but stays among the rows of the table.
inline const MetaMap metaOriginsPanelInfos{ META_ORIGINS_PANEL_INFO, &MetaOriginsPanelInfo::panelType, &MetaOriginsPanelInfo::panelLevel, Repeats::KeepFirst };

inline const MetaTable<MetaOriginsNodeInfo> META_ORIGINS_NODE_INFO{ "OriginsNodeInfo" };
// Nodes of one panel type come in table order; a type without nodes gives an empty list, not a
// failure.
inline const MetaGroups metaOriginsNodeInfos{ META_ORIGINS_NODE_INFO, &MetaOriginsNodeInfo::panelType };

inline const MetaTable<MetaOriginsNodeReinforceInfo> META_ORIGINS_NODE_REINFORCE_INFO{ "OriginsNodeReinforceInfo" };
// A level lies between two columns, which a lookup by key can't express, so the bands are a plain
// list to walk through.
inline const MetaList metaOriginsNodeReinforceInfos{ META_ORIGINS_NODE_REINFORCE_INFO };

inline const MetaTable<MetaNeidanInfo> META_NEIDAN_INFO{ "NeidanInfo" };
inline const MetaList metaNeidanInfos{ META_NEIDAN_INFO };
// Each of the two maps demands unique keys by itself: two rows with different ids but the same
// dataId still stop the load.
inline const MetaMap metaNeidanInfosWithId{ META_NEIDAN_INFO, &MetaNeidanInfo::id };
inline const MetaMap metaNeidanInfosWithDataId{ META_NEIDAN_INFO, &MetaNeidanInfo::dataId };

inline const MetaTable<MetaNeidanBaseOptionInfo> META_NEIDAN_BASE_OPTION_INFO{ "NeidanBaseOptionInfo" };
inline const MetaMap metaNeidanBaseOptionInfosWithId{ META_NEIDAN_BASE_OPTION_INFO, &MetaNeidanBaseOptionInfo::id };
inline const MetaMap metaNeidanBaseOptionInfosWithDataId{ META_NEIDAN_BASE_OPTION_INFO, &MetaNeidanBaseOptionInfo::dataId };

inline const MetaTable<MetaNeidanOptionInfo> META_NEIDAN_OPTION_INFO{ "NeidanOptionInfo" };
// Sorted by id, unlike the maps below, whose rows keep the table's order. Ids can't tie, because
// the next map refuses a repeated one, so the order is fully fixed.
inline const MetaList metaNeidanOptionInfos{ META_NEIDAN_OPTION_INFO, { .sortBy = &MetaNeidanOptionInfo::id } };
inline const MetaMap metaNeidanOptionInfosWithId{ META_NEIDAN_OPTION_INFO, &MetaNeidanOptionInfo::id };
inline const MetaMap metaNeidanOptionInfosWithDataId{ META_NEIDAN_OPTION_INFO, &MetaNeidanOptionInfo::dataId };

inline const MetaTable<MetaNeidanEtcInfo> META_NEIDAN_ETC_INFO{ "NeidanEtcInfo" };
// An unknown dataId gives null, so check the row before reading `value`.
inline const MetaMap metaNeidanEtcInfos{ META_NEIDAN_ETC_INFO, &MetaNeidanEtcInfo::dataId };

inline const MetaTable<MetaAjitoBuildInfo> META_AJITO_BUILD_INFO{ "AjitoBuildInfo" };
// Not sorted by level: the place of a row in its group follows the table, so it says something
// about the level only if the table lists the levels in order.
inline const MetaGroups metaAjitoBuildInfos{ META_AJITO_BUILD_INFO, &MetaAjitoBuildInfo::buildType };

inline const MetaTable<MetaAjitoResearchInfo> META_AJITO_RESEARCH_INFO{ "AjitoResearchInfo" };
inline const MetaList metaAjitoResearchInfos{ META_AJITO_RESEARCH_INFO };

inline const MetaTable<MetaAjitoResearchTimeInfo> META_AJITO_RESEARCH_TIME_INFO{ "AjitoResearchTimeInfo" };
}

namespace MetaSpiritLevelUtils {
inline const MetaList Infos{ MetaInfoManager::META_SPIRIT_LEVEL_INFO };
// Sorted by id inside each type, while Infos keeps the table's order.
inline const MetaGroups InfosByType{ MetaInfoManager::META_SPIRIT_LEVEL_INFO, &MetaSpiritLevelInfo::spiritType, { .sortBy = &MetaSpiritLevelInfo::id } };
// The result is a view without ownership. The rows outlive a new load, but the list that the view
// points into may be replaced by it, so ask again instead of keeping the view.
inline MetaRows<MetaSpiritLevelInfo> GetInfos(SpiritType spiritType) { return InfosByType.Find(spiritType); }
}
namespace MetaSpiritStatLevelUtils {
inline const MetaList Infos{ MetaInfoManager::META_SPIRIT_STAT_LEVEL_INFO };
// Without a sort, the rows of a type come as the table has them, whatever their grade and slot.
inline const MetaGroups InfosByType{ MetaInfoManager::META_SPIRIT_STAT_LEVEL_INFO, &MetaSpiritStatLevelInfo::spiritType };
inline MetaRows<MetaSpiritStatLevelInfo> GetInfos(SpiritType spiritType) { return InfosByType.Find(spiritType); }
}
namespace MetaAjitoResearchTimeInfoUtils {
inline const MetaList Infos{ MetaInfoManager::META_AJITO_RESEARCH_TIME_INFO };
// `id` alone repeats from level to level, so the key needs both columns. A repeated pair doesn't
// stop the load; its first row counts.
inline const MetaMap InfosByLevel{ MetaInfoManager::META_AJITO_RESEARCH_TIME_INFO, &MetaAjitoResearchTimeInfo::id, &MetaAjitoResearchTimeInfo::level,
    Repeats::KeepFirst };
// Null when the set has no row for the level, such as level 11 in a set that ends at 10.
inline const MetaAjitoResearchTimeInfo* FindInfo(int researchTimeId, int level) { return InfosByLevel.Find(researchTimeId, level); }
}
