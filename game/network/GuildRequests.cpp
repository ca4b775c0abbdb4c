#include "network/GuildRequests.h"
#include "network/RequestFields.h"

// --- guilds ----------------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::GetGuildInfos(const OnReply& onFinished)
{
    return Post("GameDB/Guild/GetGuildInfos.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::GetGuildInfos(const std::string& guild_name, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Guild/GetGuildInfoName.php", { { "guild_name", guild_name }, PlayerId, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::GetGuildOrderByRankInfos(const OnReply& onFinished)
{
    return Post("GameDB/Guild/GetGuildOrderByRankInfos.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::GetGuildInfo(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Post("GameDB/Guild/GetGuildInfo.php", { { "guild_uid", guild_uid }, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::GetMyGuildInfo(const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Guild/GetMyGuildInfo.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}

// --- founding and joining --------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::CreateGuild(const std::string& guild_name, bool is_auto_join, const OnReply& onFinished)
{
    return Book("GameDB/Guild/CreateGuild.php",
        { PlayerId, Nickname, { "guild_name", guild_name }, { "is_auto_join", is_auto_join }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::JoinGuild(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Post(
        "GameDB/Guild/JoinGuild.php", { PlayerId, { "guild_uid", guild_uid }, Token, Nickname, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::GetSubmitGuildInfos(const OnReply& onFinished)
{
    return Post("GameDB/Guild/GetSubmitGuildInfos.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::GuildSubmitCancel(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Post(
        "GameDB/Guild/GuildSubmitCancel.php", { { "guild_uid", guild_uid }, PlayerId, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}

// --- members ---------------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::GetGuildMemberInfos(const BigInteger& guild_uid, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Guild/GetGuildMemberInfos.php", { { "guild_uid", guild_uid }, PlayerId, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::GetGuildWaitMemberInfos(const BigInteger& guild_uid, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Guild/GetGuildWaitMemberInfos.php", { { "guild_uid", guild_uid }, { "master_uid", PlayerId }, Token, Os, Version, DeviceId },
        onFinished, std::move(options));
}
Task<bool> NetworkAPI::GuildMemberAcceptSubmit(
    const BigInteger& guild_uid, const BigInteger& wait_member_uid, const std::string& member_nickname, const OnReply& onFinished)
{
    return Post("GameDB/Guild/GuildMemberAcceptSubmit.php",
        { { "guild_uid", guild_uid }, { "master_uid", PlayerId }, { "member_nickname", member_nickname }, { "wait_member_uid", wait_member_uid }, Token, Os,
            Version, DeviceId },
        onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::GuildMemberRejectSubmit(const BigInteger& guild_uid, const BigInteger& wait_member_uid, const OnReply& onFinished)
{
    return Post("GameDB/Guild/GuildMemberRejectSubmit.php",
        { { "guild_uid", guild_uid }, { "master_uid", PlayerId }, { "wait_member_uid", wait_member_uid }, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::GuildMemberChangeMaster(
    const BigInteger& guild_uid, const BigInteger& member_uid, const std::string& member_nickname, const OnReply& onFinished)
{
    return Post("GameDB/Guild/GuildMemberChangeMaster.php",
        { { "guild_uid", guild_uid }, { "master_uid", PlayerId }, { "member_nickname", member_nickname }, { "member_uid", member_uid }, Token, Os, Version,
            DeviceId },
        onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::GuildMemberSetSubMaster(
    const BigInteger& guild_uid, const BigInteger& member_uid, const std::string& member_nickname, const OnReply& onFinished)
{
    return Post("GameDB/Guild/GuildMemberSetSubMaster.php",
        { { "guild_uid", guild_uid }, { "member_uid", member_uid }, { "member_nickname", member_nickname }, { "master_uid", PlayerId }, Token, Os, Version,
            DeviceId },
        onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::GuildRemoveSubMaster(const BigInteger& guild_uid, const BigInteger& member_uid, const OnReply& onFinished)
{
    return Post("GameDB/Guild/GuildRemoveSubMaster.php",
        { { "guild_uid", guild_uid }, { "member_uid", member_uid }, { "master_uid", PlayerId }, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::GuildMemberBan(const BigInteger& guild_uid, const BigInteger& member_uid, const OnReply& onFinished)
{
    return Post("GameDB/Guild/GuildMemberBan.php",
        { { "guild_uid", guild_uid }, { "master_uid", PlayerId }, { "member_uid", member_uid }, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::GuildMemberLeave(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Post("GameDB/Guild/GuildMemberLeave.php", { { "guild_uid", guild_uid }, { "member_uid", PlayerId }, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}

// --- the guild's own affairs -----------------------------------------------------------------------------------------

Task<bool> NetworkAPI::GuildDestroy(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Post("GameDB/Guild/GuildDestroy.php", { { "guild_uid", guild_uid }, { "master_uid", PlayerId }, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::ChangeGuildDescription(const BigInteger& guild_uid, const std::string& guild_description, const OnReply& onFinished)
{
    return Post("GameDB/Guild/ChangeGuildDescription.php",
        { { "guild_uid", guild_uid }, { "guild_description", guild_description }, { "master_uid", PlayerId }, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::ChangeGuildNotice(const BigInteger& guild_uid, const std::string& guild_notice, const OnReply& onFinished)
{
    return Post("GameDB/Guild/ChangeGuildNotice.php",
        { { "guild_uid", guild_uid }, { "guild_notice", guild_notice }, { "master_uid", PlayerId }, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::ChangeGuildJoinCondition(const BigInteger& guild_uid, int is_auto_join, const OnReply& onFinished)
{
    return Post("GameDB/Guild/ChangeGuildJoinCondition.php",
        { { "guild_uid", guild_uid }, { "is_auto_join", is_auto_join }, { "master_uid", PlayerId }, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::SetGuildNameInfo(const BigInteger& guild_uid, const std::string& guild_name, const OnReply& onFinished)
{
    return Book(
        "GameDB/Guild/SetGuildNameInfo.php", { PlayerId, { "guild_uid", guild_uid }, { "guild_name", guild_name }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::GetGuildFlagInfos(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Post(
        "GameDB/Guild/GetGuildFlagInfos.php", { PlayerId, { "guild_uid", guild_uid }, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::BuyGuildFlag(const BigInteger& guild_uid, int flag_id, const OnReply& onFinished)
{
    return Book("GameDB/Guild/BuyGuildFlag.php", { PlayerId, { "guild_uid", guild_uid }, { "flag_id", flag_id }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::SetGuildFlagInfo(const BigInteger& guild_uid, int flag_id, int shape_id, const OnReply& onFinished)
{
    return Ask("GameDB/Guild/SetGuildFlagInfo.php",
        { PlayerId, { "guild_uid", guild_uid }, { "flag_id", flag_id }, { "shape_id", shape_id }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::GetGuildBuffMasterInfo(const BigInteger& guild_uid, const OnReply& onFinished, RequestOptions options)
{
    return Post(
        "GameDB/Guild/GetGuildBuffMasterInfo.php", { PlayerId, { "guild_uid", guild_uid }, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::AddGuildBuffMasterLevel(const BigInteger& guild_uid, int buff_id, const OnReply& onFinished)
{
    return Ask(
        "GameDB/Guild/AddGuildBuffMasterLevel.php", { PlayerId, { "guild_uid", guild_uid }, { "buff_id", buff_id }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::ResetGuildBuffMasterLevel(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Book("GameDB/Guild/ResetGuildBuffMasterLevel.php", { PlayerId, { "guild_uid", guild_uid }, Token, Os, Version, DeviceId }, onFinished);
}

// --- attendance ------------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::GetTodayGuildAttendanceInfos(const BigInteger& guild_uid, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Guild/GetTodayGuildAttendanceInfos.php", { PlayerId, { "guild_uid", guild_uid }, Token, Os, Version, DeviceId }, onFinished,
        std::move(options));
}
Task<bool> NetworkAPI::GetYesterdayGuildAttendanceInfos(const BigInteger& guild_uid, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Guild/GetYesterdayGuildAttendanceInfos.php", { PlayerId, { "guild_uid", guild_uid }, Token, Os, Version, DeviceId }, onFinished,
        std::move(options));
}
Task<bool> NetworkAPI::GetGuildAttendanceInfo(const BigInteger& guild_uid, DateTime date, const OnReply& onFinished)
{
    return Post("GameDB/Guild/GetGuildAttendanceInfo.php",
        { PlayerId, { "guild_uid", guild_uid }, { "date", date.Text("yyyy-MM-dd") }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::SetGuildAttendanceInfo(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Book("GameDB/Guild/SetGuildAttendanceInfo.php", { PlayerId, { "guild_uid", guild_uid }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::ReceiveGuildMemberAttendanceReward(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Book("GameDB/Guild/ReceiveGuildMemberAttendanceReward.php", { PlayerId, { "guild_uid", guild_uid }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::AddGuildPoint(const BigInteger& guild_uid, int missionId, int missionAmount, const OnReply& onFinished)
{
    return Book("GameDB/Guild/AddGuildPoint.php",
        { { "guild_uid", guild_uid }, { "missionId", missionId }, { "missionAmount", missionAmount }, PlayerId, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::ReceiveGuildMemberMissionRewardInfo(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Book("GameDB/Guild/ReceiveGuildMemberMissionRewardInfo.php", { PlayerId, { "guild_uid", guild_uid }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::GetGuildVisitorInfo(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Post(
        "GameDB/Guild/GetGuildVisitorInfo.php", { PlayerId, { "guild_uid", guild_uid }, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::SetGuildVisitorInfo(const BigInteger& guild_uid, const std::string& body, const OnReply& onFinished)
{
    return Ask("GameDB/Guild/SetGuildVisitorInfo.php", { PlayerId, { "guild_uid", guild_uid }, { "body", body }, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::inPassing);
}

// --- the raid --------------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::GetGuildRaidInfo(const BigInteger& guild_uid, const OnReply& onFinished, RequestOptions options)
{
    return Post(
        "GameDB/Guild/GuildRaid/GetGuildRaidInfo.php", { PlayerId, { "guild_uid", guild_uid }, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::GetGuildRaidHistoryInfos(const BigInteger& guild_uid, int seasonId, const OnReply& onFinished)
{
    return Post("GameDB/Guild/GuildRaid/GetGuildRaidHistoryInfos.php",
        { PlayerId, { "guild_uid", guild_uid }, { "seasonId", seasonId }, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::CheckGuildRaidEnter(const BigInteger& guild_uid, int seasonId, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Guild/GuildRaid/CheckGuildRaidEnter.php",
        { PlayerId, { "guild_uid", guild_uid }, { "seasonId", seasonId }, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::SubmitGuildRaidResult(const BigInteger& guild_uid, double dealAmount, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Guild/GuildRaid/SubmitGuildRaidResult.php",
        { PlayerId, { "guild_uid", guild_uid }, { "dealAmount", dealAmount }, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::TakeGuildRaidReward(const BigInteger& guild_uid, int seasonId, const OnReply& onFinished)
{
    return Book("GameDB/Guild/GuildRaid/TakeGuildRaidReward.php",
        { PlayerId, { "guild_uid", guild_uid }, { "seasonId", seasonId }, Token, Os, Version, DeviceId }, onFinished);
}

// --- rankings --------------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::GetGuildRankInfos(const OnReply& onFinished)
{
    return Post("GameDB/GuildRank/GetGuildRankInfos.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::GetMyGuildRankInfo(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Post(
        "GameDB/GuildRank/GetMyGuildRankInfo.php", { { "guild_uid", guild_uid }, PlayerId, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::GetGuildRaidRankInfos(const OnReply& onFinished)
{
    return Post("GameDB/GuildRank/GetGuildRaidRankInfos.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::GetMyGuildRaidRankInfo(const BigInteger& guild_uid, const OnReply& onFinished)
{
    return Post("GameDB/GuildRank/GetMyGuildRaidRankInfo.php", { { "guild_uid", guild_uid }, PlayerId, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::CanReceiveGuildRankReward(const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Guild/CanReceiveGuildRankReward.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::ReceiveGuildWeeklyPointRankReward(const OnReply& onFinished)
{
    return Book("GameDB/Guild/ReceivePrevRankReward.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished);
}
