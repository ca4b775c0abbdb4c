#include "data/MasteryTables.h"
#include "data/OptionTables.h"
#include "data/SharedEnums.h"
#include "engine/Device.h"
#include "engine/StartOptions.h"
#include "network/EventRequests.h"
#include "network/GrowthRequests.h"
#include "network/GuildRequests.h"
#include "network/NetworkAPI.h"
#include "network/RankRequests.h"
#include "network/ServerContext.h"
#include "network/SocialRequests.h"
#include "tests/network/TestServer.h"
#include <cmath>

using namespace NetworkAPI;

namespace {
BigInteger Id(const char* digits)
{
    BigInteger id;
    ReadNumber(digits, id);
    return id;
}
const BigInteger guild = Id("900719925474099312345"), member = Id("18");

struct SignedIn : TestServer {
    SignedIn()
    {
        State<StartOptions>().deviceId = "phone";
        State<StartOptions>().language = "ko";
        State<NetworkSession>().playerId = "17";
        State<NetworkSession>().token = 5;
        State<ServerContext>().ShardSession = "shard";
    }
    Fill<std::string()> nickname{ accountNickname, +[] { return std::string("Ryn"); } };

    // What a request sends. A name alone has its usual value.
    static std::string Fields(const Json& data)
    {
        const Json usual = Json::Object{ { "playerId", "17" }, { "token", 5 }, { "os", 0 }, { "version", GetVersion() }, { "device_id", "phone" },
            { "nickname", "Ryn" }, { "shardSession", "shard" }, { "domain", Device::PackageId() }, { "guild_uid", guild.Text() } };
        std::string text;
        for (const auto& [name, value] : data.Members())
            text += " " + name + (usual[name] == value ? "" : "=" + value.Text());
        return data ? text : " GET";
    }
    // What is unlike the usual way: an indicator, three attempts 30 s apart, and a message that ends the game.
    std::string Manner() const
    {
        const double pause = requests.size() > 1 ? requests[1].time - requests[0].time : 30;
        std::string text = requests[0].isPlain ? " | plain" : "";
        if (!seen.showedIndicator)
            text += " | unseen";
        if (requests.size() != 3)
            text += " | " + std::to_string(requests.size()) + " attempts";
        if (std::lround(pause) != 30)
            text += " | every " + std::to_string(std::lround(pause)) + " s";
        if (seen.messages.empty())
            text += " | no message";
        return text;
    }
};
}

TEST_CASE_FIXTURE(SignedIn, "Every request has its path, its fields in their order, and its manner")
{
    answer = [] { return Status(500); };
    struct {
        Task<bool> (*call)();
        const char* expected;
    } cases[] = {
        { [] { return GetChartFiles(); }, "ChartFiles/GetChartFiles.php os version device_id" },
        { [] { return GetContentsBlockInfos(); }, "GameDB/GetContentsBlockInfo.php os version device_id | every 4 s" },
        { [] { return GetVersion({}); }, "ServerDB/GetVersion.php device_id version os | every 4 s" },
        { [] { return GetUserInfo("user", "mail", PlatformType::Guest, "proof"); },
            R"(UserDB/GetUserInfo.php userId="user" email="mail" platform=3 country="Korean" device_id version os idToken="proof")" },
        { [] { return EnterServer(); }, "GameDB/Server/EnterServer.php playerId token" },
        { [] { return GetMaintenanceInfo(); }, "GameDB/Server/GetServerMaintenance.php device_id version os" },
        { [] { return GetServerTime({}, { .connectTrySecond = 4 }); }, "Utils/GetCurrTime.php GET | every 4 s" },
        { [] { return GetAllDatas(); }, "GameDB/GetAllDatas.php playerId device_id version os shardSession" },
        { [] { return SetTosConfirm(); }, "UserDB/SetTosConfirm.php playerId device_id version os | unseen | every 0 s" },
        { [] { return UpdateTableInfo("GameDB/UpdateAllDatas.php", Json::Object{ { "b", 1 }, { "a", 2 } }); },
            "GameDB/UpdateAllDatas.php b=1 a=2 | unseen | every 0 s" },
        { [] { return DeleteUserAccount("8", "user", 5); }, R"(UserDB/DeleteUserAccount.php playerId="8" userId="user" token | no message)" },
        { [] { return ChangeUserAccount("user", "mail", PlatformType::Apple, "proof"); },
            R"(UserDB/ChangeUserAccount.php playerId userId="user" email="mail" platform=1 device_id version os domain idToken="proof")" },
        { [] { return RequestServerMove(7, "key"); }, R"(UserDB/RequestServerMove.php playerId token targetServerId=7 idempotencyKey="key")" },
        { [] { return ChangeUserServerMove(7, "key"); }, R"(UserDB/ChangeUserServerMove.php playerId token targetServerId=7 idempotencyKey="key")" },
        { [] { return IsConnectNetwork(); }, "ServerDB/CheckConnect.php GET | unseen | every 1 s | no message" },
        { [] { return GetInbox({}, { .isShowIndicator = false }); }, "GameDB/Inbox/GetInbox.php GET | unseen" },
        { [] { return GetPrivateInbox(); }, "GameDB/Inbox/GetPrivateInbox.php playerId token os version device_id" },
        { [] { return UseCoupon(" ab c\r\n12\u200B"); }, R"(UserDB/Coupon/UseCoupon.php CouponName="ABC12" playerId nickname token device_id version os)" },
        { [] { return IsCouponOn(); }, "UserDB/Coupon/IsCouponOn.php GET" },
        { [] { return ChangeUserNicknameUseItem("New"); },
            R"(UserDB/ChangeUserNicknameUseItem.php playerId changed_nickname="New" token os version device_id)" },
        { [] { return RequestReviewReward(); }, "GameDB/Event/RequestReviewReward.php playerId token os version device_id | every 0 s | no message" },
        { [] { return RemoveBlockUser("Foe"); },
            R"(GameDB/RemoveBlockInfo.php playerId token os version device_id blockUserNickname="Foe" | every 0 s | no message)" },
        { [] { return ReportUser(31, "spam", "Foe"); },
            R"(ServerDB/ReportUser.php reporterPlayerId="17" reporterNickname="Ryn" nickname="Foe" chatId=31 reason="spam" token os version device_id | every 0 s | no message)" },
        { [] { return GetNoticeInfo(); }, R"(GameDB/Notice/GetNoticeInfo.php language="ko")" },
        { [] { return GetLiveNotice(); }, R"(GameDB/Server/GetLiveNotice.php language="ko" | unseen | no message)" },
        { [] { return GetCafeLink(); }, "ServerDB/GetCafeLink.php os version device_id | every 0 s | no message" },
        { [] { return GetUserProfile("Foe"); },
            R"(GameDB/Server/GetUserProfile.php playerId target_nickname="Foe" device_id version os token | every 0 s | no message)" },
        { [] { return ReceiveChat(); }, "ServerDB/ReceiveChat.php chatId=-1 | plain | unseen | 1 attempts | no message" },
        { [] { return SendChat("Hello", 1); },
            R"(ServerDB/SendChat.php playerId nickname chat="Hello" isNotice=1 device_id version os token | unseen | every 0 s | no message)" },
        { [] { return AddWhiteListUser("tool", "18", "other", 7, ""); },
            R"(GameDB/Server/AddWhiteListUser.php playerId token tool_key="tool" target_player_id="18" target_device_id="other" serverId=7 tag="" os version device_id | unseen)" },
        { [] { return GetEventContent(); }, "GameDB/Event/GetEventContent.php GET" },
        { [] { return GetEventGameInfo(); }, "GameDB/Event/GetEventGame.php GET" },
        { [] { return GetEventGameRank(240304); }, "GameDB/Event/GetEventGameRank.php date_key=240304 playerId token os version device_id" },
        { [] { return GetEventCollectionRank(3); },
            "GameDB/Event/GetEventCollectionRank.php collection_id=3 playerId token os version device_id | every 0 s | no message" },
        { [] { return GetMyEventCollectionRank(3); },
            "GameDB/Event/GetMyEventCollectionRank.php collection_id=3 playerId token os version device_id | every 0 s | no message" },
        { [] { return GetCollectionRank(3); },
            "GameDB/Event/GetCollectionRank.php collection_id=3 playerId token os version device_id | every 0 s | no message" },
        { [] { return GetNewbieAttendanceInfo(2); },
            "GameDB/Attendnace/GetNewbieAttendanceInfo.php playerId attendance_type=2 token os version device_id | every 0 s | no message" },
        { [] { return SetNewbieAttendanceInfo(2, 4, true); },
            "GameDB/Attendnace/SetNewbieAttendanceInfo.php playerId attendance_type=2 day=4 isReceiveToday=1 token os version device_id" },
        { [] { return GetGuildInfos(); }, "GameDB/Guild/GetGuildInfos.php playerId token os version device_id | every 0 s | no message" },
        { [] { return GetGuildInfos("Reed"); }, R"(GameDB/Guild/GetGuildInfoName.php guild_name="Reed" playerId token os version device_id)" },
        { [] { return GetGuildOrderByRankInfos(); }, "GameDB/Guild/GetGuildOrderByRankInfos.php playerId token os version device_id | every 0 s | no message" },
        { [] { return GetGuildInfo(guild); }, "GameDB/Guild/GetGuildInfo.php guild_uid token os version device_id | every 0 s | no message" },
        { [] { return GetMyGuildInfo(); }, "GameDB/Guild/GetMyGuildInfo.php playerId token os version device_id" },
        { [] { return CreateGuild("Reed", false); },
            R"(GameDB/Guild/CreateGuild.php playerId nickname guild_name="Reed" is_auto_join=0 token os version device_id)" },
        { [] { return JoinGuild(guild); }, "GameDB/Guild/JoinGuild.php playerId guild_uid token nickname os version device_id | every 0 s | no message" },
        { [] { return GetSubmitGuildInfos(); }, "GameDB/Guild/GetSubmitGuildInfos.php playerId token os version device_id | every 0 s | no message" },
        { [] { return GuildSubmitCancel(guild); },
            "GameDB/Guild/GuildSubmitCancel.php guild_uid playerId token os version device_id | every 0 s | no message" },
        { [] { return GetGuildMemberInfos(guild); },
            "GameDB/Guild/GetGuildMemberInfos.php guild_uid playerId token os version device_id | every 0 s | no message" },
        { [] { return GetGuildWaitMemberInfos(guild); },
            R"(GameDB/Guild/GetGuildWaitMemberInfos.php guild_uid master_uid="17" token os version device_id | every 0 s | no message)" },
        { [] { return GuildMemberAcceptSubmit(guild, member, "Foe"); },
            R"(GameDB/Guild/GuildMemberAcceptSubmit.php guild_uid master_uid="17" member_nickname="Foe" wait_member_uid="18" token os version device_id | every 0 s | no message)" },
        { [] { return GuildMemberRejectSubmit(guild, member); },
            R"(GameDB/Guild/GuildMemberRejectSubmit.php guild_uid master_uid="17" wait_member_uid="18" token os version device_id | every 0 s | no message)" },
        { [] { return GuildMemberChangeMaster(guild, member, "Foe"); },
            R"(GameDB/Guild/GuildMemberChangeMaster.php guild_uid master_uid="17" member_nickname="Foe" member_uid="18" token os version device_id | every 0 s | no message)" },
        { [] { return GuildMemberSetSubMaster(guild, member, "Foe"); },
            R"(GameDB/Guild/GuildMemberSetSubMaster.php guild_uid member_uid="18" member_nickname="Foe" master_uid="17" token os version device_id | every 0 s | no message)" },
        { [] { return GuildRemoveSubMaster(guild, member); },
            R"(GameDB/Guild/GuildRemoveSubMaster.php guild_uid member_uid="18" master_uid="17" token os version device_id | every 0 s | no message)" },
        { [] { return GuildMemberBan(guild, member); },
            R"(GameDB/Guild/GuildMemberBan.php guild_uid master_uid="17" member_uid="18" token os version device_id | every 0 s | no message)" },
        { [] { return GuildMemberLeave(guild); },
            R"(GameDB/Guild/GuildMemberLeave.php guild_uid member_uid="17" token os version device_id | every 0 s | no message)" },
        { [] { return GuildDestroy(guild); },
            R"(GameDB/Guild/GuildDestroy.php guild_uid master_uid="17" token os version device_id | every 0 s | no message)" },
        { [] { return ChangeGuildDescription(guild, "We fight"); },
            R"(GameDB/Guild/ChangeGuildDescription.php guild_uid guild_description="We fight" master_uid="17" token os version device_id | every 0 s | no message)" },
        { [] { return ChangeGuildNotice(guild, "Tonight"); },
            R"(GameDB/Guild/ChangeGuildNotice.php guild_uid guild_notice="Tonight" master_uid="17" token os version device_id | every 0 s | no message)" },
        { [] { return ChangeGuildJoinCondition(guild, 1); },
            R"(GameDB/Guild/ChangeGuildJoinCondition.php guild_uid is_auto_join=1 master_uid="17" token os version device_id | every 0 s | no message)" },
        { [] { return SetGuildNameInfo(guild, "Reed"); },
            R"(GameDB/Guild/SetGuildNameInfo.php playerId guild_uid guild_name="Reed" token os version device_id)" },
        { [] { return GetTodayGuildAttendanceInfos(guild); }, "GameDB/Guild/GetTodayGuildAttendanceInfos.php playerId guild_uid token os version device_id" },
        { [] { return GetYesterdayGuildAttendanceInfos(guild); },
            "GameDB/Guild/GetYesterdayGuildAttendanceInfos.php playerId guild_uid token os version device_id" },
        { [] { return GetGuildAttendanceInfo(guild, DateTime::Of(2024, 3, 5, 23, 59)); },
            R"(GameDB/Guild/GetGuildAttendanceInfo.php playerId guild_uid date="2024-03-05" token os version device_id)" },
        { [] { return SetGuildAttendanceInfo(guild); }, "GameDB/Guild/SetGuildAttendanceInfo.php playerId guild_uid token os version device_id" },
        { [] { return ReceiveGuildMemberAttendanceReward(guild); },
            "GameDB/Guild/ReceiveGuildMemberAttendanceReward.php playerId guild_uid token os version device_id" },
        { [] { return GetGuildBuffMasterInfo(guild); }, "GameDB/Guild/GetGuildBuffMasterInfo.php playerId guild_uid token os version device_id" },
        { [] { return AddGuildBuffMasterLevel(guild, 6); },
            "GameDB/Guild/AddGuildBuffMasterLevel.php playerId guild_uid buff_id=6 token os version device_id | every 0 s | no message" },
        { [] { return ResetGuildBuffMasterLevel(guild); }, "GameDB/Guild/ResetGuildBuffMasterLevel.php playerId guild_uid token os version device_id" },
        { [] { return GetGuildFlagInfos(guild); },
            "GameDB/Guild/GetGuildFlagInfos.php playerId guild_uid token os version device_id | every 0 s | no message" },
        { [] { return BuyGuildFlag(guild, 8); }, "GameDB/Guild/BuyGuildFlag.php playerId guild_uid flag_id=8 token os version device_id" },
        { [] { return SetGuildFlagInfo(guild, 8, 9); },
            "GameDB/Guild/SetGuildFlagInfo.php playerId guild_uid flag_id=8 shape_id=9 token os version device_id | every 0 s | no message" },
        { [] { return GetGuildVisitorInfo(guild); },
            "GameDB/Guild/GetGuildVisitorInfo.php playerId guild_uid token os version device_id | every 0 s | no message" },
        { [] { return SetGuildVisitorInfo(guild, "Hello"); },
            R"(GameDB/Guild/SetGuildVisitorInfo.php playerId guild_uid body="Hello" token os version device_id | unseen | every 0 s | no message)" },
        { [] { return AddGuildPoint(guild, 11, 2); },
            "GameDB/Guild/AddGuildPoint.php guild_uid missionId=11 missionAmount=2 playerId token os version device_id" },
        { [] { return ReceiveGuildMemberMissionRewardInfo(guild); },
            "GameDB/Guild/ReceiveGuildMemberMissionRewardInfo.php playerId guild_uid token os version device_id" },
        { [] { return GetGuildRaidInfo(guild); }, "GameDB/Guild/GuildRaid/GetGuildRaidInfo.php playerId guild_uid token os version device_id" },
        { [] { return GetGuildRaidHistoryInfos(guild, -1); },
            "GameDB/Guild/GuildRaid/GetGuildRaidHistoryInfos.php playerId guild_uid seasonId=-1 token os version device_id | every 0 s | no message" },
        { [] { return CheckGuildRaidEnter(guild, -1); },
            "GameDB/Guild/GuildRaid/CheckGuildRaidEnter.php playerId guild_uid seasonId=-1 token os version device_id" },
        { [] { return SubmitGuildRaidResult(guild, 1e20); },
            "GameDB/Guild/GuildRaid/SubmitGuildRaidResult.php playerId guild_uid dealAmount=1e+20 token os version device_id" },
        { [] { return TakeGuildRaidReward(guild, -1); },
            "GameDB/Guild/GuildRaid/TakeGuildRaidReward.php playerId guild_uid seasonId=-1 token os version device_id" },
        { [] { return GetGuildRankInfos(); }, "GameDB/GuildRank/GetGuildRankInfos.php playerId token os version device_id | every 0 s | no message" },
        { [] { return GetMyGuildRankInfo(guild); },
            "GameDB/GuildRank/GetMyGuildRankInfo.php guild_uid playerId token os version device_id | every 0 s | no message" },
        { [] { return GetGuildRaidRankInfos(); }, "GameDB/GuildRank/GetGuildRaidRankInfos.php playerId token os version device_id | every 0 s | no message" },
        { [] { return GetMyGuildRaidRankInfo(guild); },
            "GameDB/GuildRank/GetMyGuildRaidRankInfo.php guild_uid playerId token os version device_id | every 0 s | no message" },
        { [] { return ReceiveGuildWeeklyPointRankReward(); }, "GameDB/Guild/ReceivePrevRankReward.php playerId token os version device_id" },
        { [] { return CanReceiveGuildRankReward(); }, "GameDB/Guild/CanReceiveGuildRankReward.php playerId token os version device_id" },
        { [] { return GetMyConquestRanks(); }, "GameDB/Conquest/GetMyConquestRanks.php playerId token os version device_id" },
        { [] { return GetConquestNodeRanks(12, 50); },
            "GameDB/Conquest/GetConquestNodeRanks.php playerId nodeId=12 limit=50 token os version device_id | every 0 s | no message" },
        { [] { return GetConquestExpectedRank(12, 1.5); },
            "GameDB/Conquest/GetConquestExpectedRank.php playerId nodeId=12 score=1.5 token os version device_id | every 1 s | no message" },
        { [] { return GetMyConquestWaitRanks(); }, "GameDB/Conquest/GetMyConquestWaitRanks.php playerId token os version device_id" },
        { [] { return CancelConquestOccupying(12); },
            "GameDB/Conquest/CancelConquestOccupying.php playerId nodeId=12 token os version device_id | every 0 s | no message" },
        { [] { return GetConquestAvailableReward(); }, "GameDB/Conquest/GetConquestAvailableReward.php playerId token os version device_id" },
        { [] { return TakeConquestReward({ { 12, 1.5 } }); },
            R"(GameDB/Conquest/TakeConquestReward.php playerId nodeAmountList=[{"nodeId":12,"amount":1.5}] token os version device_id)" },
        { [] { return GetConquestWeeklyRanks(); }, "GameDB/Conquest/GetConquestWeeklyRanks.php playerId token os version device_id | every 0 s | no message" },
        { [] { return RecordConquestRank(12, 1.5, "Foe"); },
            R"(GameDB/Conquest/RecordConquestRank.php playerId nodeId=12 score=1.5 nickname="Foe" token os version device_id)" },
        { [] { return GetConquestGuildNodeRanks(guild, { { 12, 3 }, { 12, 4 } }); },
            R"(GameDB/Conquest/GetConquestGuildNodeRanks.php playerId guildUid=900719925474099312345 nodeMaxRankList=[{"nodeId":12,"maxRank":3},{"nodeId":12,"maxRank":4}] token os version device_id | every 0 s | no message)" },
        { [] { return RecordWorldBoss(1, 2, 1e20); },
            "GameDB/WorldBoss/RecordWorldBoss.php playerId worldBossType=1 recordLevel=2 recordDamage=1e+20 token os version device_id shardSession" },
        { [] { return GetWorldBossRecordInfos(); }, "GameDB/WorldBoss/GetWorldBossRecordInfos.php playerId token os version device_id shardSession" },
        { [] { return GetWorldBossTotalInfos({}, NetworkHelper::unseen); },
            "GameDB/WorldBoss/GetWorldBossTotalInfos.php playerId token os version device_id shardSession | unseen | no message" },
        { [] { return GetWorldBossSeasonRanks(1); },
            "GameDB/WorldBoss/GetWorldBossSeasonRanks.php playerId token worldBossType=1 os version device_id shardSession" },
        { [] { return GetLeaderboard("RankWeeklyStageInfo"); },
            R"(GameDB/RankInfo/GetRankInfo.php rankName="RankWeeklyStageInfo" device_id version os | unseen | every 0 s | no message)" },
        { [] { return UpdateLeaderboard("RankWeeklyStageWaitInfo", "Foe", 1.5, 2.5); },
            R"(GameDB/RankInfo/UpdateRankInfo.php playerId rankWaitName="RankWeeklyStageWaitInfo" nickname="Foe" score=1.5 sub_score_1=2.5 token device_id version os)" },
        { [] { return GetMyRank("RankWeeklyStageInfo"); },
            R"(GameDB/RankInfo/GetMyRank.php playerId rankName="RankWeeklyStageInfo" device_id version os | unseen | every 0 s | no message)" },
        { [] { return GetMyRankWaitInfo("RankWeeklyStageWaitInfo"); },
            R"(GameDB/RankInfo/GetMyRankWaitInfo.php playerId rankWaitName="RankWeeklyStageWaitInfo")" },
        { [] { return MakeArtifact(5); },
            "GameDB/Artifact/MakeArtifact.php playerId makeLevel=5 token device_id version os | unseen | 86 attempts | every 2 s" },
        { [] { return TakeArtifacts({ 70000000001, 2 }); },
            R"(GameDB/Artifact/TakeArtifacts.php playerId artifact_uid_list="70000000001,2" token device_id version os)" },
        { [] { return EquipArtifact(4, 70000000001); },
            "GameDB/Artifact/EquipArtifact.php playerId artifact_part=4 artifact_uid=70000000001 token device_id version os | every 0 s | no message" },
        { [] { return EquipArtifacts({ 4, 5 }, { 70000000001, 2 }); },
            R"(GameDB/Artifact/EquipArtifacts.php playerId artifact_part_list="4,5" artifact_uid_list="70000000001,2" token device_id version os | every 0 s | no message)" },
        { [] { return DisassembleArtifact(70000000001, 1.5); },
            "GameDB/Artifact/DisassembleArtifact.php playerId artifact_uid=70000000001 artifactShardAmount=1.5 token device_id version os" },
        { [] { return DisassembleArtifacts({ 70000000001, 2 }, 1.5); },
            R"(GameDB/Artifact/DisassembleArtifacts.php playerId artifact_uid_list="70000000001,2" artifactShardAmount=1.5 token device_id version os)" },
        { [] { return AddBuildingLevel(BuildType::BlackSmith, true); },
            "GameDB/AjitoBuildInfo/AddBuildingLevel.php playerId buildType=1 isFastLevelUp=1 token os version device_id" },
        { [] { return SetBuildingLevelUp(BuildType::BlackSmith); },
            "GameDB/AjitoBuildInfo/SetBuildingLevelUp.php playerId buildType=1 token os version device_id" },
        { [] { return GetBuildingReward(BuildType::BlackSmith); },
            "GameDB/AjitoBuildInfo/GetBuildingReward.php playerId buildType=1 token os version device_id" },
        { [] { return GetAllBuildingReward(); }, "GameDB/AjitoBuildInfo/GetAllBuildingReward.php playerId token os version device_id" },
        { [] { return SummonEquipment(EquipType::Sword, 10); },
            "GameDB/Server/SummonEquipment.php playerId amount=10.0 token device_id version equip_type=5 os" },
        { [] { return SummonTactics(TacticsType::Stele, "event", 21, 10); },
            R"(GameDB/Server/SummonTactics.php playerId amount=10.0 token device_id version tactics_type=4 event_key="event" pickupItemId=21 os)" },
        { [] { return SelectStelePickup("event", 21); },
            R"(GameDB/Server/SelectStelePickup.php playerId token device_id version event_key="event" pickupItemId=21 os)" },
        { [] { return ChangeEquipItem(EquipType::Sword, 22); }, "GameDB/Equip/EquipItem.php playerId equipType=5 equipId=22 token device_id version os" },
        { [] { return ChooseSkillPattern(EquipPresetType::Costume, 1, 23, true, 1, 2, 3); },
            "GameDB/SkillPattern/ChooseSkillPattern.php playerId preset_type=1 preset_sub_type=1 itemId=23 isTop=1 p0=1 p1=2 p2=3 token os version device_id" },
        { [] { return ChangeContentsOption(ContentsOptionType::Blood, 1, 2, 23, { 0, 2 }, 3); },
            R"(GameDB/Server/ChangeContentsOption.php playerId token os version device_id itemId=23 slotIndexes="0,2" optionType=1 optionPresetId=1 optionIndex=2 tryAmount=3 | 2 attempts | every 0 s | no message)" },
        { [] { return CanEnterContents("guildContents"); },
            R"(GameDB/Server/CanEnterContents.php playerId contentsId="guildContents" token os version device_id | every 0 s | no message)" },
    };
    for (const auto& [call, expected] : cases) {
        requests.clear();
        seen = {};
        const Task<bool> task = call();
        while (!task.IsDone())
            Loop::RunFrame(0.05);
        const std::string path = requests.at(0).url.substr(std::string_view("http://127.0.0.1:24710/game/").size());
        CHECK(path + Fields(requests[0].data) + Manner() == std::string(expected));
    }
}
