#pragma once
#include "engine/BigInteger.h"
#include "engine/DateTime.h"
#include "engine/Fields.h"
#include <string>
#include <vector>

// What the server tells of guilds. Each member of a reply has its field's name.

struct ServerGuildInfo {
    BigInteger guild_uid, master_uid;
    std::string master_nickname, guild_name;
    int member_count = 0;
    BigInteger sub_master1_uid, sub_master2_uid;
    std::string sub_master1_nickname, sub_master2_nickname;
    int guild_rank = 0; // in this week's ranking; 0: it has no points yet
    DateTime create_time, create_date;
    bool is_auto_join = false; // nobody has to apply
    int guild_exp = 0;         // in all: its level follows from that
    int guild_point = 0, weekly_point = 0;
    std::string guild_description, guild_notice;
    std::string guild_mark; // the stone beside its name: the name of a rarity
    int flag_id = 0, shape_id = 0;
    FIELDS_ROOT(guild_uid, master_uid, master_nickname, guild_name, member_count, sub_master1_uid, sub_master2_uid, sub_master1_nickname, sub_master2_nickname,
        guild_rank, create_time, create_date, is_auto_join, guild_exp, guild_point, weekly_point, guild_description, guild_notice, guild_mark, flag_id,
        shape_id)
};

// A face beside a name, as members, applicants and guests have one.
struct GuildPerson {
    BigInteger playerId;
    std::string nickname;
    int equipTitleId = 0, equipFrameId = 0, equipIconId = 0;
    double level = 0;
    FIELDS_ROOT(playerId, nickname, equipTitleId, equipFrameId, equipIconId, level)
};
struct ServerGuildMemberInfo : GuildPerson {
    int guild_point = 0, weekly_point = 0;
    DateTime lastSaveTime;
    int currentHighLevel = 0;
    double combat_point = 0;
    FIELDS(GuildPerson, guild_point, weekly_point, lastSaveTime, currentHighLevel, combat_point)
};
struct ServerGuildWaitMemberInfo : GuildPerson {
    int currentHighLevel = 0;
    DateTime lastSaveTime;
    FIELDS(GuildPerson, currentHighLevel, lastSaveTime)
};
struct ServerGuildVisitorInfo : GuildPerson {
    std::string body;
    DateTime create_time;
    FIELDS(GuildPerson, body, create_time)
};
struct ServerGuildRaidHistoryInfo : GuildPerson {
    double dealAmount = 0;
    DateTime update_time;
    FIELDS(GuildPerson, dealAmount, update_time)
};

// Which of the guild's rewards the player has had.
struct ServerGuildHistoryInfo {
    DateTime guild_attendance_reward_time;
    int guild_mission_reward_id = 0; // the highest
    FIELDS_ROOT(guild_attendance_reward_time, guild_mission_reward_id)
};
struct ServerGuildFlagInfo {
    int flag_id = 0; // of a flag or a sign that the guild has bought
    FIELDS_ROOT(flag_id)
};
struct ServerGuildAttendanceInfo {
    BigInteger playerId;
    FIELDS_ROOT(playerId)
};
struct ServerGuildBuffMasterInfo {
    int buff_id = 0, buff_level = 0;
    FIELDS_ROOT(buff_id, buff_level)
};
struct ServerGuildRankInfo {
    BigInteger ranking, guild_uid;
    std::string guild_name;
    double point = 0;
    std::string guild_mark;
    int member_count = 0, member_max_count = 0;
    std::string master_nickname;
    int flag_id = 0, shape_id = 0;
    FIELDS_ROOT(ranking, guild_uid, guild_name, point, guild_mark, member_count, member_max_count, master_nickname, flag_id, shape_id)
};
struct ServerGuildRaidInfo {
    int season_id = 0;
    std::vector<double> dealAmount_list; // each member's best fight
    double total_dealAmount = 0, player_dealAmount = 0;
    bool is_taken_reward = false;
    int participant_count = 0;
    FIELDS_ROOT(season_id, dealAmount_list, total_dealAmount, player_dealAmount, is_taken_reward, participant_count)
};
