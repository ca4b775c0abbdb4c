#include "guild/GuildUtils.h"
#include "data/GuildRules.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/OneAtATime.h"
#include "framework/PlayersTime.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "guild/GuildBuffUtils.h"
#include "guild/GuildInfoPanel.h"
#include "guild/GuildJoinPopup.h"
#include "guild/GuildPopup.h"
#include "guild/GuildRaidUtils.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "network/GrowthRequests.h"
#include "network/GuildRequests.h"
#include "network/RequestFields.h"
#include "player/ContentsBlockUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerRefusal.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>

static GuildState& Guild() { return State<GuildState>(); }

static const RightMenu::Fill button{ RightMenuButton::Guild, +[] { GuildUtils::OpenGuildContents().Forget(); } };
static const LoadSteps::Fill loading{ LoadStep::Guild, +[]() -> Task<> { co_await GuildUtils::RefreshMyGuildInfo(RequestOptions()); } };

static constexpr int isMember = 410, isNoMember = 442;

// --- what a refusal says ---------------------------------------------------------------------------------------------

// Whoever is refused may have been expelled, or leads no more: his pages show the guild as it was.
Task<> GuildUtils::ReadAgain()
{
    using Reading = OneAtATime<struct Rereading>;
    const Reading turn;
    if (!turn) { // these reads may be refused, too, and a page asks for several things at once
        co_await GameTime::Until([] { return !Reading::IsUnderWay(); });
        co_return;
    }
    GuildUtils::ResetRefreshMyGuildTime();
    co_await GuildUtils::RefreshMyGuildInfo();
    if (!GuildUtils::IsMyGuildExist())
        co_return;
    co_await GuildUtils::RefreshGuildMemberInfos();
    co_await GuildUtils::RefreshGuildWaitMemberInfos();
    EventUtils::TriggerEventListener(EventName::RefreshGuildInfo);
}

static Task<> Explain(const char* text)
{
    if (GuildUtils::IsMyGuildExist()) {
        co_await GuildUtils::ReadAgain();
        if (!GuildUtils::IsMyGuildExist())
            co_return; // that is the reason, and he knows it by now
    }
    if (text)
        ConfirmPopup::CreatePopup(text).Forget();
}

bool GuildUtils::ProcessErrorGuildAPI(const NetworkReturnObject& reply)
{
    static constexpr std::pair<int, const char*> texts[] = { { isMember, "error_already_register_guild" }, { 411, "error_exist_guild_name" },
        { 412, "error_guild_create_failed" }, { 413, "error_guild_member_insert_error" }, { 414, "error_already_join_submit_guild" },
        { 415, "error_guild_wait_unknown" }, { 416, "error_guild_join_unknown" }, { 417, "guild_member_max_error" }, { 418, "error_guild_authority" },
        { 419, "error_guild_ban_unknown" }, { 420, "error_guild_reject_unknown" }, { 421, "error_guild_leave_unknown" },
        { 422, "error_guild_change_master_unknown" }, { 423, "error_guild_change_sub_master_unknown" }, { 424, "error_guild_info_list_zero" },
        { 425, "error_guild_info_empty" }, { 426, "error_guild_submit_info_empty" }, { 427, "error_guild_submit_cancel_unknown" },
        { 428, "error_my_guild_info_empty" }, { 429, "error_guild_description_change_unknown" }, { 430, "error_guild_notice_change_unknown" },
        { 431, "ERROR_GUILD_MEMBER_INFO_EMPTY" }, { 432, "ERROR_GUILD_JOIN_CONDITION_CHANGE_UNKNOWN" }, { 433, "ERROR_GUILD_SUB_MASTER_IS_FULL" },
        { 434, "ERROR_GUILD_SUB_MASTER_ALREADY" }, { 435, "ERROR_IS_NOT_SUB_MASTER" }, { 436, "ERROR_GUILD_SUB_MASTER_REMOVE_UNKNOWN" },
        { 437, "ERROR_GUILD_MEMBER_LEAVE" }, { 438, "ERROR_GUILD_BAN_MEMBER" }, { 439, "ERROR_GUILD_DESTROY_UNKNOWN" },
        { 441, "ERROR_GUILD_POINT_ADD_UNKNOWN" }, { 442, "ERROR_NOT_REGISTED_GUILD" }, { 443, "ERROR_GUILD_RANK_REWARD_TIME" },
        { 444, "ERROR_GUILD_RANK_REWARD_UNKNOWN" }, { 445, "ERROR_GUILD_DESTROY_MEMBER_REMAIN" }, { 446, "ERROR_GUILD_LEAVE_TIME" },
        { 447, "ERROR_GUILD_MASTER_CHANGE_UNKNOWN" }, { 448, "ERROR_GUILD_MASTER_CHANGE_IS_NOT_SUB_MASTER" }, { 449, "error_guild_aleady_exit_member" },
        { 450, "error_set_guild_raid_notice" }, { 453, "error_guild_attendance_already_insert" }, { 454, "error_guild_attendance_insert_unknown" },
        { 455, "error_guild_member_attendance_reward_unknown" }, { 456, "error_guild_attendance_already_insert" },
        { 457, "error_guild_member_attendance_zero" }, { 458, "error_guild_attendance_low" }, { 459, "error_cant_receive_mission_reward" },
        { 460, "error_already_receive_guild_mission_reward" }, { 461, "ERROR_NOT_GUILD_MASTER" }, { 462, "ERROR_GUILD_BUFF_MAX_LEVEL" },
        { 464, "ERROR_GUILD_BUFF_SLOT_MAX_LEVEL" }, { 469, "ERROR_GET_GUILD_RAID_INFOS" }, { 470, "ERROR_GUILD_RAID_NOT_SEASON" },
        { 471, "ERROR_GUILD_RAID_RESULT_UNKNOWN" }, { 472, "ERROR_GUILD_RAID_BOSS_INFO" }, { 473, "ERROR_GUILD_RAID_NO_HISTORY" },
        { 474, "ERROR_GUILD_RAID_ALREADY_TAKEN_REWARD" }, { 475, "ERROR_GUILD_RAID_RESULT_UNKNOWN" }, { 477, "ERROR_GUILD_RAID_NOT_AVAILABLE_DAY" },
        { 478, "ERROR_GUILD_RAID_NOT_AVAILABLE_TIME" }, { 479, "ERROR_GUILD_RAID_REWARD_NOT_AVAILABLE_DAY" }, { 480, "ERROR_GUILD_RAID_JOINED_THIS_SEASON" },
        { 481, "ERROR_GUILD_NAME_DUPLICATE" }, { 482, "ERROR_GUILD_INFO" } };
    if (reply.isSuccess)
        return false;
    if (reply.errorCode == isNoMember && !IsMyGuildExist())
        return true; // he was asked for as a member, and has heard meanwhile that he was expelled
    const auto text = std::ranges::find(texts, reply.errorCode, &std::pair<int, const char*>::first);
    const bool hasWords = text != std::end(texts);
    if (reply.errorCode == isMember && !IsMyGuildExist())
        EnterNewGuild(text->second).Forget(); // let in while he went on searching
    else
        Explain(hasWords ? text->second : nullptr).Forget();
    return hasWords;
}

void GuildUtils::AnswerRefusal(const NetworkReturnObject& reply)
{
    if (!ProcessErrorGuildAPI(reply))
        tellRefusal(reply);
}

bool GuildUtils::MustWaitAfterLeaving(const NetworkReturnObject& reply)
{
    if (!reply.isSuccess || reply.code != CODE_GUILD_LEAVE_TIME_NOT_ENOUGH)
        return false;
    const DateTime left = JsonUtils::GetDateTime(reply.returnValue, "last_leave_time");
    ConfirmPopup::CreatePopup(Format(Text("guild_leave_time_not_enough"), PlayersTime::Text(left.AddDays(1)))).Forget();
    return true;
}

// --- the own guild ---------------------------------------------------------------------------------------------------

const ServerGuildInfo* GuildUtils::MyGuildInfo() { return Guild().myGuildInfo ? &*Guild().myGuildInfo : nullptr; }

static void TellOthers()
{
    EventUtils::TriggerEventListener(EventName::RefreshGuildBuff);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
}

static constexpr std::array rewardDots{ RedDotUtils::GUILD_MISSION_REWARD_RED_DOT, RedDotUtils::GUILD_RANK_REWARD_RED_DOT, RedDotUtils::GUILD_ATTENDANCE_REWARD,
    RedDotUtils::GUILD_RAID_REWARD };
bool GuildUtils::IsAnyRewardWaiting() { return std::ranges::any_of(rewardDots, &RedDotUtils::GetValue); }

void GuildUtils::LeaveMyGuild()
{
    const bool isRaidOpen = Guild().isGuildRaidOpend;
    Guild() = {};
    Guild().isGuildRaidOpend = isRaidOpen;
    GuildRaidUtils::Forget();
    GuildBuffUtils::Forget();
    for (const auto dot : rewardDots)
        RedDotUtils::ChangeValue(dot, false);
    RedDotUtils::ChangeValue(RedDotUtils::GUILD_APPLICANTS, false);
    TellOthers();
}

// Nothing in it can be used without a guild.
static void CloseHall() { PopupManager::Instance()->HidePopup("GuildPopup"); }

void GuildUtils::TakeMyGuildInfo(const NetworkReturnObject& reply)
{
    if (!reply.returnValue.Count())
        return;
    auto next = ReadRecord<ServerGuildInfo>(reply.returnValue[0]);
    if (!Guild().myGuildInfo || Guild().myGuildInfo->guild_uid != next.guild_uid) {
        LeaveMyGuild(); // nothing of another one counts here
        Guild().myGuildInfo = std::move(next);
        GuildBuffUtils::GetGuildBuffMasterInfo().Forget();
    } else
        *Guild().myGuildInfo = std::move(next);
    RedDotUtils::Refresh(RedDotSource::GuildMissions); // its points may have earned something
}

Task<bool> GuildUtils::RefreshMyGuildInfo(RequestOptions options)
{
    // Its leaders always see how it stands.
    const bool isForced = !IsMyGuildExist() || IsGuildLeader();
    return Guild().guildRead.Refresh([options](const OnReply& onReply) { return NetworkAPI::GetMyGuildInfo(onReply, options); },
        [](const NetworkReturnObject& reply) {
            if (reply.isSuccess && reply.returnValue.Count()) {
                TakeMyGuildInfo(reply);
                Guild().guildRead.Keep();
                Guild().farewell = nullptr;
                TellOthers();
            } else if (reply.isSuccess || reply.errorCode == CODE_NO_GUILD) { // else the server couldn't tell
                const std::string before = IsMyGuildExist() ? Label::Plain(MyGuildInfo()->guild_name) : "";
                const char* farewell = Guild().farewell;
                LeaveMyGuild();
                if (before.empty())
                    return;
                CloseHall();
                if (farewell)
                    ToastPopup::CreatePopup(farewell, { .isDone = true }).Forget();
                else if (reply.errorCode == CODE_NO_GUILD)
                    ConfirmPopup::CreatePopup(Format(Text("guild_expelled"), before)).Forget();
            }
        },
        isForced);
}
void GuildUtils::ResetRefreshMyGuildTime()
{
    Guild().guildRead.Forget();
    Guild().memberRead.Forget();
    Guild().pointRanking.Forget();
    Guild().raidRanking.Forget();
}

bool GuildUtils::IsMe(const BigInteger& player) { return player.Text() == UserUtils::GetPlayerId(); }

Task<bool> GuildUtils::RefreshGuildMemberInfos(RequestOptions options)
{
    if (!IsMyGuildExist())
        co_return false;
    const auto ask = [uid = MyGuildInfo()->guild_uid, options](const OnReply& onReply) { return NetworkAPI::GetGuildMemberInfos(uid, onReply, options); };
    co_return co_await Guild().memberRead.Refresh(
        ask,
        [](const NetworkReturnObject& reply) {
            if (reply.isSuccess) {
                Guild().myGuildMemberInfos = ReadRecords<ServerGuildMemberInfo>(reply.returnValue["guild_member_infos"]);
                Guild().myGuildHistoryInfo = ReadRecord<ServerGuildHistoryInfo>(reply.returnValue["guild_history_info"]);
            }
            for (ServerGuildMemberInfo& member : Guild().myGuildMemberInfos)
                if (IsMe(member.playerId)) // the server has his strength of the last save
                    member.combat_point = PlayerUtils::CurrServerInfo()->combat_point;
            if (IsMyGuildExist())
                SortGuildMembers(*MyGuildInfo(), Guild().myGuildMemberInfos);
            RefreshRedDots();
            ProcessErrorGuildAPI(reply);
        },
        IsGuildLeader());
}

Task<bool> GuildUtils::RefreshGuildWaitMemberInfos(RequestOptions options)
{
    const bool isRead = IsGuildLeader() && co_await AskMyGuild(&NetworkAPI::GetGuildWaitMemberInfos, Into(Guild().myGuildWaitMemberInfos), std::move(options));
    RefreshRedDots();
    co_return isRead;
}
Task<> GuildUtils::LookForApplicants()
{
    if (IsGuildLeader())
        co_await RefreshMyGuildInfo(NetworkHelper::unseen); // he may lead no more
    co_await RefreshGuildWaitMemberInfos(NetworkHelper::unseen);
}

Task<bool> GuildUtils::OpenGuildContents(std::string tabKey)
{
    static constexpr const char *hall = "guildContents", *raid = "guildRaidContents"; // the server's names
    if (ContentsBlockUtils::IsBlockContents(ContentsBlockUtils::CONTENTS_GUILD)) {
        ToastPopup::CreatePopup("contentsBlock").Forget();
        co_return false;
    }
    const bool isOpen = co_await NetworkAPI::CanEnterContents(hall, [](const NetworkReturnObject& reply) {
        if (!EndsGame(reply) && !reply.isSuccess)
            ToastPopup::CreatePopup("cant_enter_contents").Forget();
    });
    if (!isOpen)
        co_return false;
    Guild().isGuildRaidOpend = true;
    co_await NetworkAPI::CanEnterContents(
        raid, [](const NetworkReturnObject& reply) { Guild().isGuildRaidOpend = reply.isSuccess; }); // only the server closes it
    GuildRaidUtils::RefreshGuildRaidRedDots();
    co_await RefreshMyGuildInfo();
    if (IsMyGuildExist() && !co_await GetTodayGuildAttendanceInfos())
        co_await RefreshMyGuildInfo(); // expelled a moment ago
    if (IsMyGuildExist())
        co_await GuildPopup::CreatePopup(std::move(tabKey));
    else
        co_await GuildJoinPopup::CreatePopup();
    co_return true;
}

Task<> GuildUtils::EnterNewGuild(const char* news)
{
    const WindowsInTurn inTurn; // no offer opens before the hall does
    PopupManager::Instance()->HidePopup("GuildJoinPopup");
    PopupManager::Instance()->HidePopup<GuildJoinConfirmPopup>(); // the rankings open it, too
    ResetRefreshMyGuildTime();
    co_await OpenGuildContents();
    ConfirmPopup::CreatePopup(news).Forget();
}

// --- other guilds ----------------------------------------------------------------------------------------------------

Task<bool> GuildUtils::RefreshGuildInfos(GuildList list, std::string guildName, RequestOptions options)
{
    const OnReply take = [](const NetworkReturnObject& reply) { Guild().recommendGuildInfos = ReadRecords<ServerGuildInfo>(reply.returnValue); };
    switch (list) {
    case GuildList::Named: return NetworkAPI::GetGuildInfos(guildName, take, std::move(options));
    case GuildList::Best: return NetworkAPI::GetGuildOrderByRankInfos(take);
    default: return NetworkAPI::GetGuildInfos(take);
    }
}
Task<bool> GuildUtils::RefreshAppGuildInfos()
{
    return NetworkAPI::GetSubmitGuildInfos([](const NetworkReturnObject& reply) { Guild().appGuildInfos = ReadRecords<ServerGuildInfo>(reply.returnValue); });
}

Task<> GuildUtils::ShowGuild(BigInteger guild_uid)
{
    ServerGuildInfo guild;
    std::vector<ServerGuildMemberInfo> members;
    const bool isFound = co_await NetworkAPI::GetGuildInfo(guild_uid, [&guild](const NetworkReturnObject& reply) {
        if (reply.isSuccess && reply.returnValue.Count())
            guild = ReadRecord<ServerGuildInfo>(reply.returnValue[0]);
        AnswerRefusal(reply);
    });
    if (!isFound || guild.guild_uid != guild_uid)
        co_return;
    co_await NetworkAPI::GetGuildMemberInfos(guild_uid, [&members](const NetworkReturnObject& reply) {
        members = ReadRecords<ServerGuildMemberInfo>(reply.returnValue["guild_member_infos"]);
        AnswerRefusal(reply);
    });
    if (!members.empty())
        co_await PopupManager::ShowPopup<GuildInfoPopup>(std::move(guild), std::move(members));
}

static Task<> Decide(GuildUtils::GuildDecision decision, std::function<Task<bool>(const BigInteger&, const OnReply&)> request, Handler<> onDone)
{
    if (!GuildUtils::IsMyGuildExist())
        co_return;
    if (decision.isFarewell) {
        Guild().farewell = decision.done;
        GuildUtils::ResetRefreshMyGuildTime(); // without an answer the next look tells whether he has gone
    }
    if (!co_await request(GuildUtils::MyGuildInfo()->guild_uid, &GuildUtils::AnswerRefusal))
        co_return;
    Guild().farewell = nullptr;
    if (decision.done)
        ToastPopup::CreatePopup(decision.done, { .isDone = true }).Forget();
    if (decision.isFarewell) {
        GuildUtils::LeaveMyGuild();
        co_return CloseHall();
    }
    GuildUtils::ResetRefreshMyGuildTime();
    if (!co_await GuildUtils::RefreshMyGuildInfo() || !co_await GuildUtils::RefreshGuildMemberInfos())
        PopupManager::Instance()->HidePopup("GuildMemberInfoPopup"); // it would offer once more what is done
    EventUtils::TriggerEventListener(EventName::RefreshGuildInfo);
    onDone();
}
void GuildUtils::Ask(GuildDecision decision, std::function<Task<bool>(const BigInteger&, const OnReply&)> request, Handler<> onDone)
{
    auto act = [decision, request = std::move(request), onDone = std::move(onDone)] { Decide(decision, request, onDone).Forget(); };
    if (decision.question)
        YNPopup::CreatePopup(decision.question, std::move(act), {}, { .isWarning = decision.isWarning }).Forget();
    else
        act();
}

// --- levels and roles ------------------------------------------------------------------------------------------------

int GuildUtils::ComputeGuildLevel() { return IsMyGuildExist() ? GuildRules::ComputeLevel(MyGuildInfo()->guild_exp) : 0; }
double GuildUtils::ComputeGuildBuffEnhanceAmount() { return ComputeGuildLevel() - GuildBuffUtils::ComputeGuildBuffLevel(); }

GuildUtils::GuildExp GuildUtils::ComputeGuildExp(const ServerGuildInfo& guild)
{
    int reached = 0, next = 0;
    for (const MetaGuildLevelInfo* row : MetaInfoManager::metaGuildLevelInfos)
        if (row->require_level_up_exp <= guild.guild_exp)
            reached = std::max(reached, row->require_level_up_exp);
        else
            next = next ? std::min(next, row->require_level_up_exp) : row->require_level_up_exp;
    return { next || reached ? guild.guild_exp - reached : 0, next ? next - reached : 0 };
}

GuildUtils::GuildRole GuildUtils::RoleOf(const BigInteger& player, const ServerGuildInfo& guild)
{
    if (player == guild.master_uid)
        return GuildRole::Master;
    return player == guild.sub_master1_uid || player == guild.sub_master2_uid ? GuildRole::SubMaster : GuildRole::Member;
}
static GuildUtils::GuildRole MyRole()
{
    BigInteger me;
    ReadNumber(UserUtils::GetPlayerId(), me);
    return GuildUtils::IsMyGuildExist() ? GuildUtils::RoleOf(me, *GuildUtils::MyGuildInfo()) : GuildUtils::GuildRole::Member;
}
bool GuildUtils::IsGuildMaster() { return MyRole() == GuildRole::Master; }
bool GuildUtils::IsGuildSubMaster() { return MyRole() == GuildRole::SubMaster; }
bool GuildUtils::IsGuildLeader() { return MyRole() != GuildRole::Member; }
bool GuildUtils::HasAllSubMasters(const ServerGuildInfo& guild) { return guild.sub_master1_uid != 0 && guild.sub_master2_uid != 0; }
const char* GuildUtils::RoleText(GuildRole role)
{
    return role == GuildRole::Master ? "guild_master" : role == GuildRole::SubMaster ? "guild_sub_master" : "guild_meber";
}

void GuildUtils::SortGuildMembers(const ServerGuildInfo& guild, std::vector<ServerGuildMemberInfo>& members)
{
    std::ranges::stable_sort(members, std::greater(), [&guild](const ServerGuildMemberInfo& member) {
        const GuildRole role = RoleOf(member.playerId, guild);
        return std::pair(role, role == GuildRole::Member ? member.combat_point : 0);
    });
}

std::string GuildUtils::GetLastSaveTimeString(DateTime lastSaveTime)
{
    const std::int64_t ticks = (GameUtils::GetTime() - lastSaveTime).ticks, days = ticks / TimeSpan::day;
    if (days > 10000)
        return Text("guild_day_waiting");
    if (days >= 1)
        return Format(Text("guildPrevDayText"), days);
    if (ticks >= TimeSpan::hour)
        return Format(Text("guildPrevHourText"), ticks / TimeSpan::hour);
    return ticks < 31 * TimeSpan::minute ? Text("guildDayNow") : Format(Text("guildPrevMinuteText"), ticks / TimeSpan::minute);
}

// --- emblem, name and guests' book -----------------------------------------------------------------------------------

const MetaGuildFlagInfo* GuildUtils::FindGuildFlagInfo(int id, FlagType flagType)
{
    const MetaGuildFlagInfo* first = nullptr;
    for (const MetaGuildFlagInfo* row : MetaInfoManager::metaGuildFlagInfos)
        if (row->flagType == flagType) {
            if (row->id == id)
                return row;
            first = first ? first : row;
        }
    return first;
}
bool GuildUtils::IsOwnGuildFlag(const MetaGuildFlagInfo& row)
{
    const auto& bought = Guild().guildFlagInfos;
    return IsMyGuildExist() && (row.priceType == PriceType::FREE || (bought && std::ranges::count(*bought, row.id, &ServerGuildFlagInfo::flag_id)));
}
bool GuildUtils::IsGuildFlagForSale(const MetaGuildFlagInfo& row) { return Guild().guildFlagInfos && !IsOwnGuildFlag(row); }

void GuildUtils::Pay(Name itemId, double amount, const char* saveReason)
{
    ItemUtils::AddItemWithEvent(itemId, -amount);
    ServerSaveUtils::UpdateServerInfos(saveReason);
}

static void TakeFlags(const NetworkReturnObject& reply)
{
    if (reply.isSuccess)
        Guild().guildFlagInfos = ReadRecords<ServerGuildFlagInfo>(reply.returnValue);
    GuildUtils::ProcessErrorGuildAPI(reply);
}
Task<bool> GuildUtils::RefreshGuildFlagInfos() { co_return IsGuildMaster() && co_await AskMyGuild(&NetworkAPI::GetGuildFlagInfos, &TakeFlags); }
Task<bool> GuildUtils::BuyFlag(const MetaGuildFlagInfo* row)
{
    if (!IsGuildFlagForSale(*row) || !co_await AskMyGuild(&NetworkAPI::BuyGuildFlag, row->id, &TakeFlags))
        co_return false;
    Pay(row->priceId, row->priceAmount, "GuildFlag");
    co_return true;
}

// What a refusal leaves as it is: the guild, too.
static void TakeChangedGuild(const NetworkReturnObject& reply)
{
    GuildUtils::ProcessErrorGuildAPI(reply);
    if (!reply.isSuccess)
        return;
    GuildUtils::TakeMyGuildInfo(reply);
    KeptRead::ForgetNames();
    EventUtils::TriggerEventListener(EventName::RefreshGuildInfo);
}
Task<bool> GuildUtils::SetGuildFlagInfo(int flagId, int shapeId) { return AskMyGuild(&NetworkAPI::SetGuildFlagInfo, flagId, shapeId, &TakeChangedGuild); }
Task<bool> GuildUtils::SetGuildNameInfo(std::string guildName) { return AskMyGuild(&NetworkAPI::SetGuildNameInfo, std::move(guildName), &TakeChangedGuild); }

Task<bool> GuildUtils::GetGuildVisitorInfo() { return AskMyGuild(&NetworkAPI::GetGuildVisitorInfo, Into(Guild().guildVisitorInfos)); }
Task<bool> GuildUtils::SetGuildVisitorInfo(std::string body)
{
    return AskMyGuild(&NetworkAPI::SetGuildVisitorInfo, std::move(body), Into(Guild().guildVisitorInfos));
}

std::pair<ServerGuildInfo, std::vector<ServerGuildMemberInfo>> GuildUtils::Sample()
{
    ServerGuildInfo guild;
    guild.guild_uid = 1;
    guild.master_uid = 1;
    guild.sub_master1_uid = 2;
    guild.guild_name = "The Reed Guild";
    guild.master_nickname = "Old Shan of the Reeds";
    guild.guild_notice = "Raid at nine tonight! Sign in first, please. Mina counts who has fought.";
    guild.guild_exp = 12'340;
    guild.guild_point = 1'288'400;
    guild.weekly_point = 14'210;
    guild.guild_rank = 41;
    guild.flag_id = 2;
    guild.shape_id = 102;
    guild.guild_mark = "Epic";
    std::vector<ServerGuildMemberInfo> members(5);
    for (int i = 0; ServerGuildMemberInfo & member : members) {
        member.playerId = ++i;
        member.nickname = "Ren of the Reeds";
        member.guild_point = 98'600 / i;
        member.weekly_point = 6'400 / i;
        member.combat_point = 4.2e15 / i;
        member.currentHighLevel = 500;
        member.lastSaveTime = GameUtils::GetTime() - TimeSpan{ i * i * i * TimeSpan::hour };
    }
    guild.member_count = static_cast<int>(members.size());
    return { guild, members };
}
