#pragma once
#include "data/MetaImageInfo.h"

// Items, their rarities and what boxes hold.

NAMED_ENUM(ItemUseType, None, Box, Consumable, SelectBox)
NAMED_ENUM(RarityGroup, Basic, Costume, CostumeOption, BloodOption, ChatPopup, EquipOption)
NAMED_ENUM(BoxType, Box, TreasureBox, StageBox, SelectBox)

struct MetaItemInfo : MetaImageInfo {
    Name dropItemPath;   // how it lies on the field
    bool canUse = false; // from the inventory
    bool isShow = false; // in the inventory
    ItemUseType itemUseType{};
    int collection_id = 0; // each unit gained is also a piece of this collection
    FIELDS(MetaImageInfo, dropItemPath, canUse, isShow, itemUseType, collection_id)
};

struct MetaItemGradeInfo {
    int grade = 0;
    Name localId;
    FIELDS_ROOT(grade, localId)
};

struct MetaItemRarityInfo {
    RarityGroup rarityGroup{};
    int rarityType = 0;
    Name rarityNameId;
    Color32 rarityTextColor, raritySlotColor;
    Name rarityBackImgPath, rarityFrameImgPath, rarityiconImgPath, rarityiconLargeImgPath;
    FIELDS_ROOT(rarityGroup, rarityType, rarityNameId, rarityTextColor, raritySlotColor, rarityBackImgPath, rarityFrameImgPath, rarityiconImgPath,
        rarityiconLargeImgPath)
};

// One opening draws one of the items by weight.
struct MetaBoxInfo {
    int id = 0;
    BoxType boxType{};
    Name dataId; // the box as an item
    std::vector<Name> itemIds;
    std::vector<double> itemAmounts;
    std::vector<float> itemRatios;
    FIELDS_ROOT(id, boxType, dataId, itemIds, itemAmounts, itemRatios)
};

namespace MetaInfoManager {
inline const MetaTable<MetaItemInfo> META_ITEM_INFO{ "ItemInfo" };
inline const MetaList metaItemInfos{ META_ITEM_INFO };

inline const MetaTable<MetaItemRarityInfo> META_ITEM_RARITY_INFO{ "ItemRarityInfo" };
inline const MetaList metaItemRarityInfos{ META_ITEM_RARITY_INFO };

inline const MetaTable<MetaItemGradeInfo> META_GRADE_INFO{ "ItemGradeInfo" };
inline const MetaList metaItemGradeInfos{ META_GRADE_INFO };

inline const MetaTable<MetaBoxInfo> META_BOX_INFO{ "BoxInfo" };
inline const MetaList metaBoxInfos{ META_BOX_INFO };
}
