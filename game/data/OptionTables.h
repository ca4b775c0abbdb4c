#pragma once
#include "data/MetaImageInfo.h"

// The random options of costumes, blood, equipment and tactics. Their owners pick a group by its index.

NAMED_ENUM(ContentsOptionType, Costume, Blood, EquipOption, TacticsOption)

struct MetaContentsOptionInfo : MetaImageInfo {
    StatId effectId;
    ContentsOptionType optionType{};
    int optionIndex = 0;
    Name limitLocalId;
    AbilityValueType valueType{};
    double value_common = 0, value_uncommon = 0, value_rare = 0, value_elite = 0;
    double value_hero = 0, value_epic = 0, value_legend = 0, value_myth = 0;
    Name changeItemId;
    double changeItemPrice = 0;
    FIELDS(MetaImageInfo, effectId, optionType, optionIndex, limitLocalId, valueType, value_common, value_uncommon, value_rare, value_elite, value_hero,
        value_epic, value_legend, value_myth, changeItemId, changeItemPrice)
};

struct MetaContentsOptionPriceInfo : MetaImageInfo {
    ContentsOptionType optionType{};
    int optionIndex = 0;
    Name itemId;
    double priceAmount = 0, lockPriceAmount = 0; // of drawing anew, and more for each locked slot
    FIELDS(MetaImageInfo, optionType, optionIndex, itemId, priceAmount, lockPriceAmount)
};

struct MetaContentsOptionRarityRatioInfo {
    RarityType rarityType{};
    double ratio = 0;
    FIELDS_ROOT(rarityType, ratio)
};

namespace MetaInfoManager {
inline const MetaTable<MetaContentsOptionInfo> META_CONTENTS_OPTION_INFO{ "ContentsOptionInfo" };
inline const MetaGroups metaContentsOptionInfos{ META_CONTENTS_OPTION_INFO, &MetaContentsOptionInfo::optionType, &MetaContentsOptionInfo::optionIndex };

inline const MetaTable<MetaContentsOptionPriceInfo> META_CONTENTS_OPTION_PRICE_INFO{ "ContentsOptionPriceInfo" };
inline const MetaList metaContentsOptionPriceInfos{ META_CONTENTS_OPTION_PRICE_INFO };

inline const MetaTable<MetaContentsOptionRarityRatioInfo> META_CONTENTS_OPTION_RARITY_RATIO_INFO{ "ContentsOptionRarityRatioInfo" };
inline const MetaList metaContentsOptionRarityRatioInfos{ META_CONTENTS_OPTION_RARITY_RATIO_INFO };
}
