/*
 * Declares the rows for the ways a player grows: perks, promotion and its missions, offerings,
 * alchemy, the altar, the book and picture collections. Most numbers that rise with a level are
 * held as ReinforceData, while fixed bonuses are lists of stat ids with lists of values. No row
 * has a Finish step, so such lists stay side by side and readers pair them. The constants at the
 * end offer each table as a list, as a map by id or as groups, according to how its rows are
 * looked up.
 */
#pragma once
#include "data/MetaImageInfo.h"

// Perks, promotion, offering, alchemy, the altar, the book and collections.

NAMED_ENUM(OfferingType, None, AtkRate, HpRate, HealRate)
NAMED_ENUM(BookType, Equip, Skill, MonsterKill, Equip2)

// What a promotion mission measures.
NAMED_ENUM(PromotionMissionType, None, reachLv_gold_atk, reachLv_gold_hp, reachLv_gold_healOnHit, reachLv_characterLv, reachLvSum_alter, collect_weapon_elite,
    collect_activeSkill, collect_passiveSkill, collect_weapon_hero, collect_weapon_epic, awakeSum_activeSkill, awakeSum_passiveSkill, collect_weapon_legend,
    weapon_level_sum, armor_level_sum, accessory_level_sum, wallet_level_sum, artifact_level_sum, activeSkill_level_sum, passiveSkill_level_sum, pet_level_sum,
    guardian_level_sum, neidan_level_sum, offering_grade_sum, alchemy_level_sum, originsPanel_level_sum, reachLvSum_alter2, bell_level_sum, sword_level_sum)

struct MetaPerkInfo : MetaImageInfo {
    Name nameId;
    int stepIndex = 0, slotIndex = 0;         // row of the tree, and the place in it
    // This and requirePerkLevelSum are two separate conditions: the first asks for certain perks
    // at their top, the second for a sum of levels.
    std::vector<Name> requireMaxLevelPerkIds; // perks that must be at their top first
    int requirePerkLevelSum = 0;
    Name descIdMax;
    Name levelUpPriceId;
    // A flat price, not a ReinforceData like the stat: at 2 points a level, five levels cost 10.
    double levelUpPrice = 0; // points for each level
    int maxLevel = 0;
    StatId statId;
    ReinforceData statReinforceData;
    Name prefabPath, prefabPath2, elementCirclePath;
    Name iconImgPath;
    Name hitEffectPath;
    float soundVolume = 0, hitSoundVolume = 0, optionalSoundVolume = 0;
    Name soundPath, hitSoundPath, optionalSoundPath;
    float knockBackForce = 0;
    bool dmgMeter = false; // its damage is counted there
    // Stands for the columns Param01 to Param05, with a capital P. Each is a ReinforceData, so a
    // parameter can change with the perk's level.
    Columns<ReinforceData, "Param0[1-5]"> levelParams;
    FIELDS(MetaImageInfo, nameId, stepIndex, slotIndex, requireMaxLevelPerkIds, requirePerkLevelSum, descIdMax, levelUpPriceId, levelUpPrice, maxLevel, statId,
        statReinforceData, prefabPath, prefabPath2, elementCirclePath, iconImgPath, hitEffectPath, soundVolume, hitSoundVolume, optionalSoundVolume, soundPath,
        hitSoundPath, optionalSoundPath, knockBackForce, dmgMeter, levelParams)
};

struct MetaPromotionInfo : MetaImageInfo {
    Name skin_armor, skin_weapon;
    std::vector<StatId> statIds;
    std::vector<double> statValues;
    FIELDS(MetaImageInfo, skin_armor, skin_weapon, statIds, statValues)
};

// A mission belongs to a rank through promotionDataId. Its type and clearAmount say what is
// measured and how much of it is needed.
struct MetaPromotionMissionInfo : MetaImageInfo {
    Name promotionDataId;
    PromotionMissionType missionType{};
    int type = 0; // 0: its rank needs it; 1: it repeats
    // Matters only together with type: a row with type 1 and show 0 repeats but is not listed.
    int show = 0; // 1: a repeating one is listed
    double clearAmount = 0;
    NamesOrNull rewardItemIds;
    std::vector<double> rewardItemAmounts;
    FIELDS(MetaImageInfo, promotionDataId, missionType, type, show, clearAmount, rewardItemIds, rewardItemAmounts)
};

// One grade of one kind of offering. Levels raise one stat through ReinforceData, while the grade
// itself gives a list of stats with fixed values.
struct MetaOfferingInfo : MetaImageInfo {
    OfferingType offeringType{};
    int grade = 0;
    StatId levelUpStatId;
    ReinforceData levelUpStatReinforceData;
    Name levelUpPriceItemId;
    ReinforceData levelUpPriceReinforceData;
    double min_spent = 0, max_spent = 0;
    std::vector<StatId> gradeStatIds;
    std::vector<double> gradeStatValues;
    FIELDS(MetaImageInfo, offeringType, grade, levelUpStatId, levelUpStatReinforceData, levelUpPriceItemId, levelUpPriceReinforceData, min_spent, max_spent,
        gradeStatIds, gradeStatValues)
};

struct MetaAlchemyInfo {
    int id = 0;
    Name localId;
    StatId statId;
    ReinforceData statReinforceData; // its last level is the slot's
    Name imgPath, imgPath2;
    FIELDS_ROOT(id, localId, statId, statReinforceData, imgPath, imgPath2)
};
// A grade depends on all slots together: slots at levels 10, 20 and 30 make 60, which is enough
// for a levelsum of 60.
struct MetaAlchemyGradeInfo {
    int id = 0;
    int levelsum = 0; // of all slots, reaches the grade
    Name priceId;
    double priceValue = 0;
    std::vector<StatId> gradeStatIds;
    std::vector<double> gradeStatValues;
    FIELDS_ROOT(id, levelsum, priceId, priceValue, gradeStatIds, gradeStatValues)
};

// Holds two prices with different uses: priceId with priceReinforceData for the stat, and the
// altarSummon members for a summon.
struct MetaAltarInfo : MetaImageInfo {
    StatId statId;
    int grade = 0;
    ReinforceData valueReinforceData, priceReinforceData;
    Name priceId;
    Name altarSummonPriceId;
    double altarSummonPriceAmount = 0;
    Name altarSummonTicketId; // used first
    // A weight and not a percentage: between two rows with weights 1 and 3, the second comes three
    // times in four. Adding a row lowers the chance of the others.
    int rateWeight = 0;       // of its material in a summon
    int altarSummonMileageAmount = 0;
    FIELDS(MetaImageInfo, statId, grade, valueReinforceData, priceReinforceData, priceId, altarSummonPriceId, altarSummonPriceAmount, altarSummonTicketId,
        rateWeight, altarSummonMileageAmount)
};

struct MetaBookInfo : MetaImageInfo {
    BookType bookType{};
    std::vector<Name> setIds; // equipment or enemies
    // Counts for each member of the set, not for their sum: with three ids and 10 here, 30 on one
    // of them does not fill the entry.
    int requireAmount = 0;    // level or kills that each of them needs
    std::vector<StatId> statIds;
    std::vector<double> statValues;
    std::vector<AbilityValueType> perTypes;
    int chapterLimit = 0; // stage from which kills count
    // Refers to another row by its number, while limitId and appearDataId are names.
    int requireBookId = 0;
    Name limitId;
    Name appearDataId;
    FIELDS(MetaImageInfo, bookType, setIds, requireAmount, statIds, statValues, perTypes, chapterLimit, requireBookId, limitId, appearDataId)
};

struct MetaCollectionPieceInfo : MetaImageInfo {
    int collection_id = 0;
    Name collection_name, collection_desc;
    Name collection_piece_itemId;
    int pieceType = 0; // 0: the whole picture, 1: a piece
    int piece_number = 0;
    FIELDS(MetaImageInfo, collection_id, collection_name, collection_desc, collection_piece_itemId, pieceType, piece_number)
};
// A bonus for owning some pieces of a collection. One collection can have several rows, each with
// its own collectedCount, stat and value.
struct MetaCollectionSetInfo {
    int collection_id = 0;
    int collectedCount = 0;
    StatId statId;
    double statValue = 0;
    FIELDS_ROOT(collection_id, collectedCount, statId, statValue)
};

namespace MetaInfoManager {
inline const MetaTable<MetaPerkInfo> META_PERK_INFO{ "PerkInfo" };
inline const MetaList metaPerkInfos{ META_PERK_INFO };

inline const MetaTable<MetaPromotionInfo> META_PROMOTION_INFO{ "PromotionInfo" };
inline const MetaList metaPromotionInfos{ META_PROMOTION_INFO };

inline const MetaTable<MetaPromotionMissionInfo> META_PROMOTION_MISSION_INFO{ "PromotionMissionInfo" };
inline const MetaList metaPromotionMissionInfos{ META_PROMOTION_MISSION_INFO };

inline const MetaTable<MetaOfferingInfo> META_OFFERING_INFO{ "OfferingInfo" };
inline const MetaMap metaOfferingInfos{ META_OFFERING_INFO, &MetaOfferingInfo::id };
// The same rows by kind, for code that walks the grades of one offering; the map above serves a
// single row by its id.
inline const MetaGroups metaOfferingInfoLists{ META_OFFERING_INFO, &MetaOfferingInfo::offeringType };

inline const MetaTable<MetaAlchemyInfo> META_ALCHEMY_INFO{ "AlchemyInfo" };
// States what happens to a repeated id: the first row stays, so the order of the table matters
// here.
inline const MetaMap metaAlchemyInfos{ META_ALCHEMY_INFO, &MetaAlchemyInfo::id, Repeats::KeepFirst };

inline const MetaTable<MetaAlchemyGradeInfo> META_ALCHEMY_GRADE_INFO{ "AlchemyGradeInfo" };
inline const MetaList metaAlchemyGradeInfos{ META_ALCHEMY_GRADE_INFO };

inline const MetaTable<MetaAltarInfo> META_ALTAR_INFO{ "AltarInfo" };
inline const MetaList metaAltarInfos{ META_ALTAR_INFO };

inline const MetaTable<MetaBookInfo> META_BOOK_INFO{ "BookInfo" };
inline const MetaList metaBookInfos{ META_BOOK_INFO };
// Grouped by id, so one id leads to a group of rows and not to a single row as in a map.
inline const MetaGroups CachedMetaBookInfos{ META_BOOK_INFO, &MetaBookInfo::id };

inline const MetaTable<MetaCollectionPieceInfo> META_COLLECTION_PIECE_INFO{ "CollectionPieceInfo" };
inline const MetaList metaCollectionPieceInfos{ META_COLLECTION_PIECE_INFO };

inline const MetaTable<MetaCollectionSetInfo> META_COLLECTION_SET_INFO{ "CollectionSetInfo" };
inline const MetaList metaCollectionSetInfos{ META_COLLECTION_SET_INFO };
}
