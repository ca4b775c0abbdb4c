#pragma once
#include "engine/BigInteger.h"
#include "engine/DateTime.h"
#include "network/NetworkHelper.h"

// What the server decides about guilds. What all requests have in common stands in NetworkAPI.h.
namespace NetworkAPI {
// Guilds
Task<bool> GetGuildInfos(const OnReply& onFinished = {}); // those that are recommended
Task<bool> GetGuildInfos(const std::string& guild_name, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> GetGuildOrderByRankInfos(const OnReply& onFinished = {});
Task<bool> GetGuildInfo(const BigInteger& guild_uid, const OnReply& onFinished = {});
Task<bool> GetMyGuildInfo(const OnReply& onFinished = {}, RequestOptions options = {});

// Founding and joining. A success may still say no: its code tells.
Task<bool> CreateGuild(const std::string& guild_name, bool is_auto_join, const OnReply& onFinished = {});
Task<bool> JoinGuild(const BigInteger& guild_uid, const OnReply& onFinished = {});
Task<bool> GetSubmitGuildInfos(const OnReply& onFinished = {}); // where the player has applied
Task<bool> GuildSubmitCancel(const BigInteger& guild_uid, const OnReply& onFinished = {});

// Members, and who applies to become one
Task<bool> GetGuildMemberInfos(const BigInteger& guild_uid, const OnReply& onFinished = {}, RequestOptions options = NetworkHelper::casual);
Task<bool> GetGuildWaitMemberInfos(const BigInteger& guild_uid, const OnReply& onFinished = {}, RequestOptions options = NetworkHelper::casual);
Task<bool> GuildMemberAcceptSubmit(
    const BigInteger& guild_uid, const BigInteger& wait_member_uid, const std::string& member_nickname, const OnReply& onFinished = {});
Task<bool> GuildMemberRejectSubmit(const BigInteger& guild_uid, const BigInteger& wait_member_uid, const OnReply& onFinished = {});
Task<bool> GuildMemberChangeMaster(
    const BigInteger& guild_uid, const BigInteger& member_uid, const std::string& member_nickname, const OnReply& onFinished = {});
Task<bool> GuildMemberSetSubMaster(
    const BigInteger& guild_uid, const BigInteger& member_uid, const std::string& member_nickname, const OnReply& onFinished = {});
Task<bool> GuildRemoveSubMaster(const BigInteger& guild_uid, const BigInteger& member_uid, const OnReply& onFinished = {});
Task<bool> GuildMemberBan(const BigInteger& guild_uid, const BigInteger& member_uid, const OnReply& onFinished = {});
Task<bool> GuildMemberLeave(const BigInteger& guild_uid, const OnReply& onFinished = {});

// The guild's own affairs, for its master
Task<bool> GuildDestroy(const BigInteger& guild_uid, const OnReply& onFinished = {});
Task<bool> ChangeGuildDescription(const BigInteger& guild_uid, const std::string& guild_description, const OnReply& onFinished = {});
Task<bool> ChangeGuildNotice(const BigInteger& guild_uid, const std::string& guild_notice, const OnReply& onFinished = {});
Task<bool> ChangeGuildJoinCondition(const BigInteger& guild_uid, int is_auto_join, const OnReply& onFinished = {}); // 1: nobody has to apply
Task<bool> SetGuildNameInfo(const BigInteger& guild_uid, const std::string& guild_name, const OnReply& onFinished = {});
Task<bool> GetGuildFlagInfos(const BigInteger& guild_uid, const OnReply& onFinished = {});
Task<bool> BuyGuildFlag(const BigInteger& guild_uid, int flag_id, const OnReply& onFinished = {});
Task<bool> SetGuildFlagInfo(const BigInteger& guild_uid, int flag_id, int shape_id, const OnReply& onFinished = {});
Task<bool> GetGuildBuffMasterInfo(const BigInteger& guild_uid, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> AddGuildBuffMasterLevel(const BigInteger& guild_uid, int buff_id, const OnReply& onFinished = {});
Task<bool> ResetGuildBuffMasterLevel(const BigInteger& guild_uid, const OnReply& onFinished = {});

// Attendance, missions and the visitors' book
Task<bool> GetTodayGuildAttendanceInfos(const BigInteger& guild_uid, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> GetYesterdayGuildAttendanceInfos(const BigInteger& guild_uid, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> GetGuildAttendanceInfo(const BigInteger& guild_uid, DateTime date, const OnReply& onFinished = {});
Task<bool> SetGuildAttendanceInfo(const BigInteger& guild_uid, const OnReply& onFinished = {}); // checks the player in
Task<bool> ReceiveGuildMemberAttendanceReward(const BigInteger& guild_uid, const OnReply& onFinished = {});
Task<bool> AddGuildPoint(const BigInteger& guild_uid, int missionId, int missionAmount, const OnReply& onFinished = {}); // for so many completions
Task<bool> ReceiveGuildMemberMissionRewardInfo(const BigInteger& guild_uid, const OnReply& onFinished = {});
Task<bool> GetGuildVisitorInfo(const BigInteger& guild_uid, const OnReply& onFinished = {});
Task<bool> SetGuildVisitorInfo(const BigInteger& guild_uid, const std::string& body, const OnReply& onFinished = {});

// The raid
Task<bool> GetGuildRaidInfo(const BigInteger& guild_uid, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> GetGuildRaidHistoryInfos(const BigInteger& guild_uid, int seasonId, const OnReply& onFinished = {});
// A success with code 256: the season is over.
Task<bool> CheckGuildRaidEnter(const BigInteger& guild_uid, int seasonId, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> SubmitGuildRaidResult(const BigInteger& guild_uid, double dealAmount, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> TakeGuildRaidReward(const BigInteger& guild_uid, int seasonId, const OnReply& onFinished = {});

// Rankings
Task<bool> GetGuildRankInfos(const OnReply& onFinished = {});
Task<bool> GetMyGuildRankInfo(const BigInteger& guild_uid, const OnReply& onFinished = {});
Task<bool> GetGuildRaidRankInfos(const OnReply& onFinished = {});
Task<bool> GetMyGuildRaidRankInfo(const BigInteger& guild_uid, const OnReply& onFinished = {});
Task<bool> CanReceiveGuildRankReward(const OnReply& onFinished = {}, RequestOptions options = {}); // a refusal means that there is none
Task<bool> ReceiveGuildWeeklyPointRankReward(const OnReply& onFinished = {});
}
