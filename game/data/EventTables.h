/*
 * Declares the rows of the event tables and the constants through which the game reads them. A
 * struct names its columns in FIELDS_ROOT, or in FIELDS with its base as the first argument, so
 * that the base's columns come along. At the end each table constant ties a row type to a table
 * name, and lists, a map and groups are built over it. Where a row has Finish, that step pairs
 * columns of item ids and amounts into an ItemAmounts member, which stands outside the column list
 * and so must be derived after the columns are filled.
 */
#pragma once
#include "data/GuildTables.h"

// Events, their mini-games and their passes.

NAMED_ENUM(EventPassMissionType, PassMissionLogin, PassMissionEnemyKill, PassMissionTime, PassMissionSummon, PassMissionDungeonClear, PassMissionUseDia)

// What a mission of the collection event counts. From 100 on it is what the player has reached in all.
NAMED_ENUM(EventCollectionMissionType, ConnectGame, ConnectTime, MonsterHunt, SummonEquipment, SummonTactics, DungeonEnter, GetConquestRewardAmount, WatchAD,
    Usedia, BuyEventPackage, ReachStage = 100, ReachDungeon1Level, ReachDungeon2Level, ReachDungeon3Level, ReachDungeon4Level, ReachDungeon5Level,
    ReachDungeon6Level, ReachDungeon7Level, ReachDragonDamage, ReachTowerLevel, ReachAbyssLevel, ReachElementTowerLevel, ReachEventDungeonLevel)
NAMED_ENUM(EventCollectionMissionCountType, Instance, Achieved)

struct MetaEventTabInfo {
    int id = 0, order = 0;
    bool showEvent = false; // the tab may open
    Name eventtype, eventkey;
    // The name is used again in FIELDS_ROOT, so a rename here has to be made there too.
    Name loaclId;
    Name bannerPath;
    bool showGuage = false, showRemainingTime = false;
    Name showText, showIcon, showSkeletonDataPath;
    FIELDS_ROOT(id, order, showEvent, eventtype, eventkey, loaclId, bannerPath, showGuage, showRemainingTime, showText, showIcon, showSkeletonDataPath)
};

// One boost with its icons, stats and values. The stat ids and values stay two separate lists, as
// this row has no Finish that would join them.
struct MetaEventBoostingBuffInfo {
    int boostTime = 0;
    // The pattern stands for the three columns boostIconPath_1, boostIconPath_2 and
    // boostIconPath_3, gathered into one member.
    Columns<Name, "boostIconPath_[1-3]"> boostIconPaths;
    std::vector<StatId> boostStatIds;
    std::vector<double> boostStatValues;
    // A number here, not a bool like the flags of the tab row.
    int isPremium = 0;
    Name productKey; // opens the premium buff
    FIELDS_ROOT(boostTime, boostIconPaths, boostStatIds, boostStatValues, isPremium, productKey)
};
// One step of connected time with two reward tracks, a free one and a bought one. Each track comes
// as two columns and is used in its joined form.
struct MetaEventBoostingPassMissionInfo {
    int id = 0;
    int connectTime = 0;
    Name productKey; // opens the bought rewards
    std::vector<Name> freeRewardItemIds, cashRewardItemIds;
    std::vector<double> freeRewardItemAmount, cashRewardItemAmount;
    FIELDS_ROOT(id, connectTime, productKey, freeRewardItemIds, cashRewardItemIds, freeRewardItemAmount, cashRewardItemAmount)

    ItemAmounts freeRewardItemInfos, cashRewardItemInfos;
    // Needs the four reward columns filled, because it reads them. The joined members hold only
    // their default until it has run.
    void Finish()
    {
        // Ids and amounts of one track belong together: crossing free with cash would still
        // compile, as the types are the same.
        freeRewardItemInfos = JoinAmounts(freeRewardItemIds, freeRewardItemAmount);
        cashRewardItemInfos = JoinAmounts(cashRewardItemIds, cashRewardItemAmount);
    }
};

// A cash back step: a condition with the amount it takes, and a list of rewards. The level of the
// step and the level from which it is listed are two different numbers.
struct MetaEventCashBackInfo : MetaImageInfo {
    int level = 0;
    Name conditionId, conditionItem;
    double conditionAmount = 0;
    int appearLevel = 0; // listed from this level on
    std::vector<Name> rewardItemIds;
    std::vector<double> rewardItemAmounts;
    FIELDS(MetaImageInfo, level, conditionId, conditionItem, conditionAmount, appearLevel, rewardItemIds, rewardItemAmounts)

    ItemAmounts rewardItemInfos;
    // Joins once for the row, so that readers need not walk the id and amount columns side by
    // side.
    void Finish() { rewardItemInfos = JoinAmounts(rewardItemIds, rewardItemAmounts); }
};

// One level of a collection event.
struct MetaEventCollectionInfo {
    int id = 0;
    Name event_name;
    int collection_id = 0;
    int event_level = 0;
    // With a first level of 100 and a second of 150, the second row holds 150 and 250. The sum is
    // a column of its own and is not computed here, so a change to one level's number also touches
    // the sums of the levels after it.
    double event_exp = 0, event_exp_sum = 0; // of this level, and of all up to it
    Name priceItemId;
    double priceItemAmount = 0;
    // Two reward sets: rewardIds goes with rewardValues, and rewardIds_finish with
    // rewardValues_finish. Neither is joined in this row, so code that reads them has to keep the
    // pairs apart itself.
    std::vector<Name> rewardIds, rewardIds_finish;
    std::vector<double> rewardValues, rewardValues_finish;
    Name eventContentsDataId; // its dungeon
    Name eventShopType;
    Name boxImgPath;
    FIELDS_ROOT(id, event_name, collection_id, event_level, event_exp, event_exp_sum, priceItemId, priceItemAmount, rewardIds, rewardIds_finish, rewardValues,
        rewardValues_finish, eventContentsDataId, eventShopType, boxImgPath)
};
// A mission of one collection event, tied to it by collection_id and placed by week and order. It
// pays a single item, so no joining step is needed.
struct MetaEventCollectionMissionInfo : MetaImageInfo {
    int collection_id = 0;
    int week = 0;
    int order = 0;
    Name tabName, tabDesc;
    // The plain counters take the values 0 (ConnectGame) to 9 (BuyEventPackage), the reached ones
    // 100 (ReachStage) to 112 (ReachEventDungeonLevel). A new counter has to go before ReachStage,
    // or it lands among the reached ones.
    AnyCase<EventCollectionMissionType> missionType;
    AnyCase<EventCollectionMissionCountType> count_type;
    // How often the mission can be cleared, as against requireAmount, which is what one clearing
    // takes.
    int maxClearAmount = 0;
    double requireAmount = 0;
    Name rewardItemId;
    double rewardItemAmount = 0; // also the event's experience
    FIELDS(MetaImageInfo, collection_id, week, order, tabName, tabDesc, missionType, count_type, maxClearAmount, requireAmount, rewardItemId, rewardItemAmount)
};

// A mission of the newbie event. Its day is also the key of a grouped view below, so a change to
// that column moves the mission to another day's group.
struct MetaEventNewbieMissionInfo {
    int id = 0;
    // A plain Name, unlike the mission types of the collection event and the passes, which are
    // enums.
    Name missionType;
    Name localId;
    bool isFinalMission = false;
    int day = 0;
    double missionConditionAmount = 0;
    // A list in spite of its singular name, with the amounts in rewarditemAmount. It is not joined
    // here.
    std::vector<Name> rewardItemId;
    std::vector<double> rewarditemAmount;
    FIELDS_ROOT(id, missionType, localId, isFinalMission, day, missionConditionAmount, rewardItemId, rewarditemAmount)
};
// A stage challenge has two conditions, a stage to reach and a day on which it opens, and a list
// of rewards that stays in its two columns.
struct MetaEventStageChallenge {
    int level = 0;
    std::vector<Name> rewardItemIds;
    std::vector<double> rewardItemAmounts;
    int conditionStage = 0;
    int openDay = 0;
    FIELDS_ROOT(level, rewardItemIds, rewardItemAmounts, conditionStage, openDay)
};

// One day of attendance in a season. The season's own data, such as its name, banner and shop
// types, sit in the same row as the day's rewards.
struct MetaEventSeasonInfo {
    int id = 0, eventId = 0;
    int day = 0; // of attendance
    Name productKey;
    Name eventName;
    Name bannerPath, backPanelPath;
    Name eventExchangeShopType, eventRandomShopType;
    std::vector<Name> rewardItemIds;
    std::vector<double> rewardItemAmounts;
    FIELDS_ROOT(
        id, eventId, day, productKey, eventName, bannerPath, backPanelPath, eventExchangeShopType, eventRandomShopType, rewardItemIds, rewardItemAmounts)

    ItemAmounts rewardItemInfos;
    // Runs after the columns are filled. Code that wants the day's rewards reads the joined
    // member.
    void Finish() { rewardItemInfos = JoinAmounts(rewardItemIds, rewardItemAmounts); }
};

// A reward of a mini-game. The event, the game type and the two select numbers together tell which
// one it is, so none of them is enough alone.
struct MetaEventGameRewardInfo : MetaImageInfo {
    int eventId = 0;
    Name rewardItemId;
    double rewardItemAmount = 0;
    Name eventGameType;
    int selectType = 0, selectSubType = 0; // which reward of its game
    FIELDS(MetaImageInfo, eventId, rewardItemId, rewardItemAmount, eventGameType, selectType, selectSubType)
};
// A reward for the completion level of a mini-game, found by event, game type and level instead of
// the select numbers.
struct MetaEventGameCompleteRewardInfo : MetaImageInfo {
    int eventId = 0;
    int completeLevel = 0;
    Name rewardItemId;
    double rewardItemAmount = 0;
    Name eventGameType;
    FIELDS(MetaImageInfo, eventId, completeLevel, rewardItemId, rewardItemAmount, eventGameType)
};
struct MetaEventGameCardMatchingIconInfo {
    int id = 0;
    Name iconPath;
    FIELDS_ROOT(id, iconPath)
};

// What the steps of both passes have.
struct MetaPassStepInfo : MetaImageInfo {
    // Together with the level this places a step. The premium track is left to the derived rows,
    // because one pass gives a single item there and the other a list.
    Name passCategory;
    int level = 0;
    int conditionTypeId = 0;
    Name freeRewardItemId, royalRewardItemId;
    double freeRewardItemAmount = 0, royalRewardItemAmount = 0;
    Name productKey, royalProductKey; // open the premium and the royal rewards
    FIELDS(MetaImageInfo, passCategory, level, conditionTypeId, freeRewardItemId, royalRewardItemId, freeRewardItemAmount, royalRewardItemAmount, productKey,
        royalProductKey)
};
// Adds the premium track as one item with one amount, so it needs no Finish, and the item that
// opening a season takes.
struct MetaEventPassInfo : MetaPassStepInfo {
    Name cashRewardItemId;
    double cashRewardItemAmount = 0;
    Name seasonOpenRequireItemId;
    int seasonOpenRequireAmount = 0;
    FIELDS(MetaPassStepInfo, cashRewardItemId, cashRewardItemAmount, seasonOpenRequireItemId, seasonOpenRequireAmount)
};
// Adds what shows the costume, and a premium track of several items for each step.
struct MetaEventCostumePassInfo : MetaPassStepInfo {
    Name rewardType; // marks the step of the costume
    Name costuemSkeletonDataPath, costumeSkinId;
    Name costumeName;
    Name costumeBackImage;
    // Has the same name as the member of the other pass, but is a list here, so code written for
    // one pass does not fit the other unchanged.
    std::vector<Name> cashRewardItemId;
    std::vector<double> cashRewardItemAmount;
    FIELDS(MetaPassStepInfo, rewardType, costuemSkeletonDataPath, costumeSkinId, costumeName, costumeBackImage, cashRewardItemId, cashRewardItemAmount)

    ItemAmounts cashRewardItemInfos;
    // Joins the premium track only. The free and royal tracks of the base hold one item each and
    // are read directly.
    void Finish() { cashRewardItemInfos = JoinAmounts(cashRewardItemId, cashRewardItemAmount); }
};

// Experience for a single level, not a running sum: with needExp 100 and 150 in the first two
// rows, ending both takes 250.
struct MetaEventPassLevelInfo {
    int level = 0;
    int needExp = 0; // ends the level
    FIELDS_ROOT(level, needExp)
};
// Adds nothing to its base, but is a type of its own, so the costume pass has its own table. A
// column added to the base appears in both.
struct MetaEventCostumePassLevelInfo : MetaEventPassLevelInfo {};

// A pass mission pays experience for the pass, in completeExp, with an item id for it.
struct MetaEventPassMissionInfo : MetaImageInfo {
    EventPassMissionType missionType{};
    double missionConditionAmount = 0;
    int day = 0; // of the pass, opens it
    int completeExp = 0;
    Name expItemId;
    FIELDS(MetaImageInfo, missionType, missionConditionAmount, day, completeExp, expItemId)
};
// Adds the price of a level to the mission's columns, so the price is found in the mission table
// and not in the level table.
struct MetaEventCostumePassMissionInfo : MetaEventPassMissionInfo {
    Name priceItemId; // of one level of the pass
    double priceItemAmount = 0;
    FIELDS(MetaEventPassMissionInfo, priceItemId, priceItemAmount)
};

namespace MetaInfoManager {
// A table constant has to stand above the views built from it: they name it, and constants of one
// header are initialised in the order of their definition.
inline const MetaTable<MetaEventTabInfo> META_EVENT_TAB_INFO{ "EventTabInfo" };
inline const MetaList metaEventTabInfos{ META_EVENT_TAB_INFO };
inline const MetaTable<MetaEventBoostingBuffInfo> META_EVENT_BOOSTING_BUFF_INFO{ "EventBoostingBuffInfo" };
inline const MetaList metaEventBoostingBuffInfos{ META_EVENT_BOOSTING_BUFF_INFO };
inline const MetaTable<MetaEventBoostingPassMissionInfo> META_EVENT_BOOSTING_PASS_MISSION_INFO{ "EventBoostingPassMissionInfo" };
inline const MetaList metaEventBoostingPassMissionInfos{ META_EVENT_BOOSTING_PASS_MISSION_INFO };
// The table name is written with a small b, unlike the struct. The string is what names the table,
// so the two need not match.
inline const MetaTable<MetaEventCashBackInfo> META_EVENT_CASHBACK_INFO{ "EventCashbackInfo" };
inline const MetaList metaEventCashbackInfos{ META_EVENT_CASHBACK_INFO };

inline const MetaTable<MetaEventCollectionInfo> META_EVENT_COLLECTION_INFO{ "EventCollectionInfo" };
inline const MetaList metaEventCollectionInfos{ META_EVENT_COLLECTION_INFO };
inline const MetaTable<MetaEventCollectionMissionInfo> META_EVENT_COLLECTION_MISSION_INFO{ "EventCollectionMissionInfo" };
inline const MetaList metaEventCollectionMissionInfos{ META_EVENT_COLLECTION_MISSION_INFO };
// Its row type comes from an included header, as ranking rewards need no columns special to this
// event.
inline const MetaTable<MetaRankRewardInfo> META_EVENT_COLLECTION_RANK_REWARD_INFO{ "EventCollectionInfoRankRewardInfo" };
inline const MetaList metaEventCollectionRankRewardInfos{ META_EVENT_COLLECTION_RANK_REWARD_INFO };

inline const MetaTable<MetaEventNewbieMissionInfo> META_EVENT_NEWBIE_MISSION_INFO{ "EventNewbieMissionInfo" };
inline const MetaList metaEventNewbieMissionInfos{ META_EVENT_NEWBIE_MISSION_INFO };
// Three views share this one table: the list above, this one for a single mission by id, and the
// next for all missions of a day.
inline const MetaMap metaEventNewbieMissionInfoDic{ META_EVENT_NEWBIE_MISSION_INFO, &MetaEventNewbieMissionInfo::id };
inline const MetaGroups metaEventNewbieMissionInfoDicForDay{ META_EVENT_NEWBIE_MISSION_INFO, &MetaEventNewbieMissionInfo::day };
inline const MetaTable<MetaEventStageChallenge> META_EVENT_STAGE_CHALLENGE_INFO{ "EventStageChallenge" };
inline const MetaList metaEventStageChallengeInfos{ META_EVENT_STAGE_CHALLENGE_INFO };
inline const MetaTable<MetaEventSeasonInfo> META_EVENT_SEASON_INFO{ "EventSeasonInfo" };
inline const MetaList metaEventSeasonInfo{ META_EVENT_SEASON_INFO };

inline const MetaTable<MetaEventGameRewardInfo> META_EVENT_GAME_REWARD_INFO{ "EventGameRewardInfo" };
inline const MetaList metaEventGameRewardInfos{ META_EVENT_GAME_REWARD_INFO };
inline const MetaTable<MetaEventGameCompleteRewardInfo> META_EVENT_GAME_COMPLETE_REWARD_INFO{ "EventGameCompleteRewardInfo" };
inline const MetaList metaEventGameCompleteRewardInfos{ META_EVENT_GAME_COMPLETE_REWARD_INFO };
inline const MetaTable<MetaEventGameCardMatchingIconInfo> META_EVENT_GAME_CARD_MATCHING_ICON_INFO{ "EventGameCardMatchingIconInfo" };
inline const MetaList metaEventGameCardMatchingIconInfos{ META_EVENT_GAME_CARD_MATCHING_ICON_INFO };

inline const MetaTable<MetaEventPassInfo> META_EVENT_PASS_INFO{ "EventPassInfo" };
inline const MetaList metaEventPassInfos{ META_EVENT_PASS_INFO };
inline const MetaTable<MetaEventPassLevelInfo> META_EVENT_PASS_LEVEL_INFO{ "EventPassLevelInfo" };
inline const MetaList metaEventPassLevelInfos{ META_EVENT_PASS_LEVEL_INFO };
inline const MetaTable<MetaEventPassMissionInfo> META_EVENT_PASS_MISSION_INFO{ "EventPassMissionInfo" };
inline const MetaList metaEventPassMissionInfos{ META_EVENT_PASS_MISSION_INFO };
inline const MetaTable<MetaEventCostumePassInfo> META_EVENT_COSTUME_PASS_INFO{ "EventCostumePassInfo" };
inline const MetaList metaEventCostumePassInfos{ META_EVENT_COSTUME_PASS_INFO };
inline const MetaTable<MetaEventCostumePassLevelInfo> META_EVENT_COSTUME_PASS_LEVEL_INFO{ "EventCostumePassLevelInfo" };
inline const MetaList metaEventCostumePassLevelInfos{ META_EVENT_COSTUME_PASS_LEVEL_INFO };
inline const MetaTable<MetaEventCostumePassMissionInfo> META_EVENT_COSTUME_PASS_MISSION_INFO{ "EventCostumePassMissionInfo" };
inline const MetaList metaEventCostumePassMissionInfos{ META_EVENT_COSTUME_PASS_MISSION_INFO };
}
