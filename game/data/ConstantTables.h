#pragma once
#include "data/MetaTable.h"

// Numbers and links of the whole game. Read them through GameConstantUtils and GlobalValueUtils.

struct MetaGameConstantInfo {
    int offlineMinMinute = 0;     // away for less gives no reward
    int offlineMaxMinute = 0;     // more doesn't count
    int offlineMinutePerKill = 0; // kills that a minute away counts for
    Name blackdragonMapId, giantDiaMapId, guildDungeonMapId;
    double levelUpDragonSoulAmount = 0;
    int adCoolSecond = 0; // between two adverts
    double atkBuffValue = 0, hpBuffValue = 0, expBuffValue = 0, goldBuffValue = 0;
    std::string playstoreLink, appstoreLink, playstoreReviewLink, appstoreReviewLink; // of the sister product
    std::string gplaystoreLink, gappstoreLink, gplaystoreReviewLink, gappstoreReviewLink;
    int chatLimitStage = 0, couponLimitStage = 0; // stages that open them
    double dragonSkinBuffRatio = 0;
    int dragonSkinBuffDay = 0;
    int relicMaxCount = 0;
    Name auraSummonPriceId, jemSummonPriceId;
    double auraSummonPriceAmount = 0, jemSummonPriceAmount = 0;
    Name guildRaidMapId, dragonNestMapId;
    Name originTowerPriceId;
    double originTowerPriceAmount = 0;
    double originTowerBuyPresetPriceByDia = 0, originTowerBuyPresetPriceByOriginStone = 0;
    Name eventGameTreasureOpenItemId, eventGameBingoOpenItemId, eventGameMarbleOpenItemId;
    double eventGameTreasureOpenItemAmount = 0, eventGameBingoOpenItemAmount = 0, eventGameMarbleOpenItemAmount = 0;
    Name essenceReRollPriceId, creatureOptionReRollPriceId;
    double essenceReRollPriceAmount = 0, creatureOptionReRollPriceAmount = 0;
    float rangeAttackDamageReduce = 0; // the share that ranged hits of enemies lose
    int eventStageMaxEnterCount = 0;
    double healCapPerMaxHP = 0;   // the most that one hit heals, as a share of the life
    int healBasicAttackCount = 0; // attacks from one healing to the next
    double atkSpdCoolTimeReduce = 0;
    int mythActiveSkillMakeCost = 0, mythPassiveSkillMakeCost = 0; // copies
    double conquestProductBonus = 0;
    int abyssStartStageOffset = 5;
    ExactDoubles spiritProbValues, spiritGradeValues; // weights
    FIELDS_ROOT(offlineMinMinute, offlineMaxMinute, offlineMinutePerKill, blackdragonMapId, giantDiaMapId, guildDungeonMapId, levelUpDragonSoulAmount,
        adCoolSecond, atkBuffValue, hpBuffValue, expBuffValue, goldBuffValue, playstoreLink, appstoreLink, playstoreReviewLink, appstoreReviewLink,
        gplaystoreLink, gappstoreLink, gplaystoreReviewLink, gappstoreReviewLink, chatLimitStage, couponLimitStage, dragonSkinBuffRatio, dragonSkinBuffDay,
        relicMaxCount, auraSummonPriceId, jemSummonPriceId, auraSummonPriceAmount, jemSummonPriceAmount, guildRaidMapId, dragonNestMapId, originTowerPriceId,
        originTowerPriceAmount, originTowerBuyPresetPriceByDia, originTowerBuyPresetPriceByOriginStone, eventGameTreasureOpenItemId, eventGameBingoOpenItemId,
        eventGameMarbleOpenItemId, eventGameTreasureOpenItemAmount, eventGameBingoOpenItemAmount, eventGameMarbleOpenItemAmount, essenceReRollPriceId,
        creatureOptionReRollPriceId, essenceReRollPriceAmount, creatureOptionReRollPriceAmount, rangeAttackDamageReduce, eventStageMaxEnterCount,
        healCapPerMaxHP, healBasicAttackCount, atkSpdCoolTimeReduce, mythActiveSkillMakeCost, mythPassiveSkillMakeCost, conquestProductBonus,
        abyssStartStageOffset, spiritProbValues, spiritGradeValues)
};

struct MetaGuildConstantInfo {
    double guildCreatePriceAmount = 0;
    int guildNameMaxLength = 0;
    double guildNameChangePriceAmount = 0, guildBuffResetPriceAmount = 0;
    FIELDS_ROOT(guildCreatePriceAmount, guildNameMaxLength, guildNameChangePriceAmount, guildBuffResetPriceAmount)
};

struct MetaGlobalInfo {
    Name dataId;
    double value = 0;
    FIELDS_ROOT(dataId, value)
};

namespace MetaInfoManager {
inline const MetaTable<MetaGameConstantInfo> META_GAME_CONSTANT_INFO{ "GameConstantInfo" };
inline const MetaSingle metaGameConstantInfo{ META_GAME_CONSTANT_INFO };
inline const MetaTable<MetaGuildConstantInfo> META_GUILD_CONSTANT_INFO{ "GuildConstantInfo" };
inline const MetaSingle metaGuildConstantInfo{ META_GUILD_CONSTANT_INFO };
inline const MetaTable<MetaGlobalInfo> META_GLOBAL_INFO{ "GlobalInfo" };
inline const MetaMap metaGlobalInfos{ META_GLOBAL_INFO, &MetaGlobalInfo::dataId };
}
