/*
 * Describes the rows of the guild and leaderboard tables and declares those tables with the lists
 * and the map through which they are read. Each row struct names its members to FIELDS or
 * FIELDS_ROOT, with the base first where it has one. A container registers with its table while it
 * is constructed, so the table must be declared above it. GuildRules reads the level list and the
 * two raid lists, and the raid ones depend on the order of their rows.
 */
#pragma once
#include "data/ContentsTables.h"

// Guilds, and what the leaderboards pay.

NAMED_ENUM(FlagType, Flag, Shape)

struct MetaRankRewardInfo {
    // Five tables share this row type, so a change here reaches the daily, weekly and season
    // rewards alike.
    int startRank = 0, endRank = 0;
    std::vector<Name> rewardItemIds;
    std::vector<double> rewardItemAmounts;
    FIELDS_ROOT(startRank, endRank, rewardItemIds, rewardItemAmounts)
};

// Serves two tables, the guild ranking and the raid boss ranking, which differ only in where their
// rows come from.
struct MetaGuildRankRewardInfo {
    int startRank = 0, endRank = 0;
    Name guildRank;
    Name rewardItemId;
    double rewardItemAmount = 0;
    FIELDS_ROOT(startRank, endRank, guildRank, rewardItemId, rewardItemAmount)
};

struct MetaGuildLevelInfo {
    int guild_level = 0;
    // A total to reach, not the distance from the level before, since ComputeLevel compares it
    // with the guild's whole exp. With 100 for level 2 and 300 for level 3, a guild needs 200 more
    // after reaching level 2.
    int require_level_up_exp = 0;
    // ComputeMaxMembers takes the largest count of all reached rows, so a later row can't lower
    // the limit: 20, 30 and 25 give 30.
    int member_max_count = 0;
    FIELDS_ROOT(guild_level, require_level_up_exp, member_max_count)
};

// These rows are offered only as a list without a key, so whoever wants the row of one guild_level
// and attendance_type has to search for it.
struct MetaGuildAttendanceInfo {
    int guild_level = 0;
    int attendance_type = 0;
    double guild_coin = 0, guild_coin_bonus = 0;
    double guild_exp = 0, guild_exp_bonus = 0;
    double guild_point = 0, guild_point_bonus = 0;
    double guild_buff_coin = 0, guild_buff_coin_bonus = 0;
    FIELDS_ROOT(guild_level, attendance_type, guild_coin, guild_coin_bonus, guild_exp, guild_exp_bonus, guild_point, guild_point_bonus, guild_buff_coin,
        guild_buff_coin_bonus)
};
struct MetaGuildAttendanceRewardInfo {
    int id = 0;
    Name reward_item_id;
    double reward_item_amount = 0;
    int attendance_count = 0; // of all members
    FIELDS_ROOT(id, reward_item_id, reward_item_amount, attendance_count)
};

struct MetaGuildBuffInfo : MetaImageInfo {
    ReinforceData effectReinforceData;
    Name priceId;
    double priceAmount = 0;
    float durationSecond = 0; // for each price
    StatId statId;
    FIELDS(MetaImageInfo, effectReinforceData, priceId, priceAmount, durationSecond, statId)
};

struct MetaGuildFlagInfo : MetaImageInfo {
    // The braces start both enums at value 0; without them a default-initialized row would hold
    // indeterminate values.
    FlagType flagType{};
    PriceType priceType{};
    Name priceId;
    double priceAmount = 0;
    FIELDS(MetaImageInfo, flagType, priceType, priceId, priceAmount)
};

struct MetaGuildMissionInfo : MetaImageInfo {
    Name missionType;
    double requireAmount = 0;
    int maxClearAmount = 0;
    NamesOrNull rewardItemIds;
    std::vector<double> rewardItemAmounts;
    FIELDS(MetaImageInfo, missionType, requireAmount, maxClearAmount, rewardItemIds, rewardItemAmounts)
};
struct MetaGuildMissionRewardInfo {
    int id = 0;
    Name reward_item_id;
    double reward_item_amount = 0;
    int guild_point_count = 0;
    FIELDS_ROOT(id, reward_item_id, reward_item_amount, guild_point_count)
};

struct MetaGuildRaidBossInfo {
    int id = 0;
    // The least number of defeats for this row, itself included. With rows at 1, 5 and 10, 7
    // defeats find the row of 5 alone, so its rewards don't come on top of those of the row of 1.
    int defeatCount = 0;
    std::vector<Name> rewardIds;
    std::vector<double> rewardAmounts;
    FIELDS_ROOT(id, defeatCount, rewardIds, rewardAmounts)
};
// Adds no members, but gives the raid a row type of its own. GuildRules reads the inherited
// dealAmount as the step to reach and the inherited level to count defeats.
struct MetaGuildRaidBossStatusInfo : MetaBossLevelInfo {};

struct MetaGuildShopInfo : MetaImageInfo {
    Name itemId;
    double itemAmount = 0;
    int maxBuyAmount = 0;
    Name priceId;
    double priceAmount = 0;
    FIELDS(MetaImageInfo, itemId, itemAmount, maxBuyAmount, priceId, priceAmount)
};

namespace MetaInfoManager {
// The row type is shared, so the quoted name is what tells these tables apart.
inline const MetaTable<MetaRankRewardInfo> META_RANK_DAILY_DEAL_REWARD_INFO{ "RankDailyDealRewardInfo" };
inline const MetaList metaRankDailyDealInfos{ META_RANK_DAILY_DEAL_REWARD_INFO };
inline const MetaTable<MetaRankRewardInfo> META_RANK_WEEKLY_STAGE_REWARD_INFO{ "RankWeeklyStageRewardInfo" };
inline const MetaList metaRankWeeklyStageInfos{ META_RANK_WEEKLY_STAGE_REWARD_INFO };
inline const MetaTable<MetaRankRewardInfo> META_RANK_WEEKLY_NORMAL_TOWER_REWARD_INFO{ "RankWeeklyNormalTowerRewardInfo" };
inline const MetaList metaRankWeeklyNormalTowerInfos{ META_RANK_WEEKLY_NORMAL_TOWER_REWARD_INFO };
inline const MetaTable<MetaRankRewardInfo> META_RANK_CONQUEST_SEASON_REWARD_INFO{ "RankConquestSeasonRewardInfo" };
inline const MetaList metaRankConquestSeasonRewardInfos{ META_RANK_CONQUEST_SEASON_REWARD_INFO };
inline const MetaTable<MetaRankRewardInfo> META_RANK_WORLDBOSS_SEASON_REWARD_INFO{ "RankWorldbossSeasonRewardInfo" };
inline const MetaList metaRankWorldbossSeasonRewardInfos{ META_RANK_WORLDBOSS_SEASON_REWARD_INFO };

inline const MetaTable<MetaGuildLevelInfo> META_GUILD_LEVEL_INFO{ "GuildLevelInfo" };
// Both guild level and member limit are reckoned from this list, whatever order its rows have.
inline const MetaList metaGuildLevelInfos{ META_GUILD_LEVEL_INFO };
inline const MetaTable<MetaGuildFlagInfo> META_GUILD_FLAG_INFO{ "GuildFlagInfo" };
inline const MetaList metaGuildFlagInfos{ META_GUILD_FLAG_INFO };
inline const MetaTable<MetaGuildAttendanceInfo> META_GUILD_ATTENDANCE_INFO{ "GuildAttendanceInfo" };
inline const MetaList metaGuildAttendanceInfos{ META_GUILD_ATTENDANCE_INFO };
inline const MetaTable<MetaGuildAttendanceRewardInfo> META_GUILD_ATTENDANCE_REWARD_INFO{ "GuildAttendanceRewardInfo" };
inline const MetaList metaGuildAttendanceRewardInfos{ META_GUILD_ATTENDANCE_REWARD_INFO };
inline const MetaTable<MetaGuildMissionInfo> META_GUILD_MISSION_INFO{ "GuildMissionInfo" };
inline const MetaList metaGuildMissionInfos{ META_GUILD_MISSION_INFO };
inline const MetaTable<MetaGuildMissionRewardInfo> META_GUILD_MISSION_REWARD_INFO{ "GuildMissionRewardInfo" };
inline const MetaList metaGuildMissionRewardInfos{ META_GUILD_MISSION_REWARD_INFO };
inline const MetaTable<MetaGuildBuffInfo> META_GUILD_BUFF_INFO{ "GuildBuffInfo" };
inline const MetaList metaGuildBuffInfos{ META_GUILD_BUFF_INFO };
// Several buffs may raise the same stat. The map then keeps the first row of that statId instead
// of refusing the table, and the later ones are found only through the list above.
inline const MetaMap metaGuildBuffInfoDic{ META_GUILD_BUFF_INFO, &MetaGuildBuffInfo::statId, Repeats::KeepFirst };
inline const MetaTable<MetaGuildShopInfo> META_GUILD_SHOP_INFO{ "GuildShopInfo" };
inline const MetaList metaGuildShopInfos{ META_GUILD_SHOP_INFO };
inline const MetaTable<MetaGuildRaidBossInfo> META_GUILD_RAID_BOSS_INFO{ "GuildRaidBossInfo" };
// FindRaidReward takes the last reached row, so the rows must stand by rising defeatCount. If 10
// stood before 5, 12 defeats would find the row of 5.
inline const MetaList metaGuildRaidBossInfos{ META_GUILD_RAID_BOSS_INFO };
inline const MetaTable<MetaGuildRaidBossStatusInfo> META_GUILD_RAID_BOSS_STATUS_INFO{ "GuildRaidBossStatusInfo" };
// Must stand by rising dealAmount for the same reason, as FindRaidLevel and CountDefeats rely on
// the last reached row.
inline const MetaList metaGuildRaidBossStatusInfos{ META_GUILD_RAID_BOSS_STATUS_INFO };
inline const MetaTable<MetaGuildRankRewardInfo> META_GUILD_RANK_REWARD_INFO{ "GuildRankRewardInfo" };
inline const MetaList metaGuildRankRewardInfos{ META_GUILD_RANK_REWARD_INFO };
inline const MetaTable<MetaGuildRankRewardInfo> META_GUILD_RAID_BOSS_RANK_REWARD_INFO{ "GuildRaidBossRankRewardInfo" };
inline const MetaList metaGuildRaidBossRankRewardInfos{ META_GUILD_RAID_BOSS_RANK_REWARD_INFO };
}
