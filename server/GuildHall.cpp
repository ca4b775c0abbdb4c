#include "data/ConstantTables.h"
#include "data/GuildRules.h"
#include "data/ResetRules.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "server/Accounts.h"
#include "server/Calendar.h"
#include "server/Guilds.h"
#include "server/Jobs.h"
#include "server/Mail.h"
#include "server/PlayerRows.h"
#include "server/Words.h"

using namespace GameServer;
using namespace GameServer::Guilds;

// What members do together: sign in, fulfil missions, raise drums, hang up banners, write into the guests' book.

// --- points ----------------------------------------------------------------------------------------------------------

void Guilds::AddPoints(Database& database, std::int64_t player, std::int64_t guild, int points, int exp)
{
    database.Run("UPDATE guild_members SET point = point + ?1, weekly_point = weekly_point + ?1 WHERE player = ?2", points, player);
    database.Run("UPDATE guilds SET point = point + ?1, weekly_point = weekly_point + ?1, exp = exp + ?2 WHERE id = ?3", points, exp, guild);
}

namespace {
int LevelOf(Database& database, std::int64_t guild)
{
    return GuildRules::ComputeLevel(static_cast<int>((*database.First("SELECT exp FROM guilds WHERE id = ?", guild))[0].Integer()));
}

// The client shows them as soon as it gets the answer, and they are his from now on.
GoodsText Grant(const Request& request, const ItemAmounts& goods)
{
    PlayerRows(request.database, request.player).AddItems(goods);
    return Write(goods);
}
void Remember(const Request& request, const char* column, const SqlValue& value)
{
    request.database.Run(
        Format("INSERT INTO guild_histories (player, {0}) VALUES (?1, ?2) ON CONFLICT DO UPDATE SET {0} = ?2", column), request.player.id, value);
}
Json MemberReward(const Request& request, const ItemAmounts& goods)
{
    const GoodsText text = Grant(request, goods);
    return Json::Object{ { "guild_member_info", MemberRow(request.database, request.now, request.player.id) },
        { "guild_history_info", History(request.database, request.player.id) }, { "reward_item_id", text.items }, { "reward_item_amount_sum", text.amounts } };
}

// --- signing in ------------------------------------------------------------------------------------------------------

Json CheckIns(const Request& request, DateTime day, std::int64_t wherever = 0)
{
    Json list = Json::EmptyArray();
    const std::int64_t guild = Own(request).guild;
    for (const SqlRow& row :
        request.database.All("SELECT player, time FROM guild_check_ins WHERE (guild = ? OR player = ?) AND day = ? AND time <= ? ORDER BY time", guild,
            wherever, day, request.now))
        list.Add(Json::Object{ { "guild_uid", guild }, { "playerId", row[0].Integer() }, { "attendance_type", 0 }, { "create_time", row[1].Text() },
            { "create_date", row[1].Time().Date().Text() } });
    return list;
}
// His own counts wherever it was: whoever was expelled can't sign in with another guild on the same day.
Reply GetTodayGuildAttendanceInfos(const Request& request) { return CheckIns(request, request.now.Date(), request.player.id); }
Reply GetYesterdayGuildAttendanceInfos(const Request& request) { return CheckIns(request, request.now.Date().AddDays(-1)); }

Reply SetGuildAttendanceInfo(const Request& request)
{
    constexpr int hasBeenHere = 453, noReward = 454;
    const std::int64_t guild = Own(request).guild;
    const MetaGuildAttendanceInfo* gives = FirstOf(MetaInfoManager::metaGuildAttendanceInfos,
        [level = LevelOf(request.database, guild)](const MetaGuildAttendanceInfo* row) { return row->guild_level == level && row->attendance_type == 0; });
    if (!gives)
        throw Refusal("nobody knows what signing in gives", noReward);
    if (!CheckIn(request.database, request.now, request.player.id, guild))
        throw Refusal("he has signed in today", hasBeenHere);
    const GoodsText text = Grant(request,
        { { "itemId_guildPoint", gives->guild_point + gives->guild_point_bonus }, { "itemId_guildExp", gives->guild_exp + gives->guild_exp_bonus },
            { "itemId_guildCoin", gives->guild_coin + gives->guild_coin_bonus },
            { "itemId_guildBuffCoin", gives->guild_buff_coin + gives->guild_buff_coin_bonus } });
    return Json(Json::Object{ { "reward_items", Json::Object{ { "itemIds", text.items }, { "itemAmounts", text.amounts } } } });
}

Reply ReceiveGuildMemberAttendanceReward(const Request& request)
{
    constexpr int nobodyCame = 457, tooFew = 458, hasTaken = 460;
    const auto came = CheckIns(request, request.now.Date().AddDays(-1)).Count();
    if (DateTime::Parse(History(request.database, request.player.id)["guild_attendance_reward_time"].String()).Date() == request.now.Date())
        throw Refusal("he has had today's reward", hasTaken);
    ItemAmounts goods;
    for (const MetaGuildAttendanceRewardInfo* row : MetaInfoManager::metaGuildAttendanceRewardInfos)
        if (row->attendance_count <= static_cast<int>(came))
            AddAmount(goods, { row->reward_item_id, row->reward_item_amount });
    if (goods.empty())
        throw Refusal("too few members signed in yesterday", came ? tooFew : nobodyCame);
    Remember(request, "attendance_reward", request.now);
    return MemberReward(request, goods);
}

// --- missions --------------------------------------------------------------------------------------------------------

// The points that the member's reward window shows are those that the guild gets. His game counts and takes the same.
Reply AddGuildPoint(const Request& request)
{
    constexpr int notAdded = 441;
    const std::int64_t guild = Own(request).guild;
    const int id = request.Integer("missionId"), count = request.Integer("missionAmount");
    const MetaGuildMissionInfo* mission = FirstOf(MetaInfoManager::metaGuildMissionInfos, id, &MetaGuildMissionInfo::id);
    const auto last = request.database.First("SELECT count, time FROM guild_missions WHERE player = ? AND mission = ?", request.player.id, id);
    const std::int64_t before = last && !ResetRules::IsNewWeek((*last)[1].Time(), request.now) ? (*last)[0].Integer() : 0;
    if (!mission || count < 1 || count + before > mission->maxClearAmount)
        throw Refusal("this mission can't be fulfilled so often", notAdded);
    request.database.Run("REPLACE INTO guild_missions VALUES (?, ?, ?, ?)", request.player.id, id, before + count, request.now);

    ItemAmounts goods = JoinAmounts(mission->rewardItemIds, mission->rewardItemAmounts);
    double points = 0;
    for (ItemAmount& item : goods) {
        item.amount *= count;
        points += item.itemId == Name("itemId_guildPoint") ? item.amount : 0;
    }
    AddPoints(request.database, request.player.id, guild, static_cast<int>(points), 0);
    PlayerRows rows(request.database, request.player);
    rows.AddItems(goods);
    rows.Add("User_GuildMissionReceiveInfo", Json::Object{ { "missionId", id } }, "receiveCount", count);
    return {};
}

Reply ReceiveGuildMemberMissionRewardInfo(const Request& request)
{
    constexpr int nothingReached = 459;
    const auto guild = request.database.First("SELECT weekly_point FROM guilds WHERE id = ?", Own(request).guild);
    int highest = static_cast<int>(History(request.database, request.player.id)["guild_mission_reward_id"].Integer());
    ItemAmounts goods;
    for (const MetaGuildMissionRewardInfo* row : MetaInfoManager::metaGuildMissionRewardInfos)
        if (row->guild_point_count <= (*guild)[0].Integer() && row->id > highest) {
            AddAmount(goods, { row->reward_item_id, row->reward_item_amount });
            highest = row->id;
        }
    if (goods.empty())
        throw Refusal("no new step is reached", nothingReached);
    Remember(request, "mission_reward", highest);
    return MemberReward(request, goods);
}

// --- drums -----------------------------------------------------------------------------------------------------------

Json BuffLevels(Database& database, std::int64_t guild)
{
    Json list = Json::EmptyArray();
    for (const SqlRow& row : database.All("SELECT buff, level FROM guild_buffs WHERE guild = ?", guild))
        list.Add(Json::Object{ { "guild_uid", guild }, { "buff_id", row[0].Integer() }, { "buff_level", row[1].Integer() } });
    return list;
}
Reply GetGuildBuffMasterInfo(const Request& request) { return BuffLevels(request.database, Own(request).guild); }
Reply AddGuildBuffMasterLevel(const Request& request)
{
    constexpr int noPointLeft = 462, atTheTop = 464;
    const std::int64_t guild = OwnAsMaster(request).guild;
    const MetaGuildBuffInfo* buff = FirstOf(MetaInfoManager::metaGuildBuffInfos, request.Integer("buff_id"), &MetaGuildBuffInfo::id);
    int used = 0, level = 0;
    for (const Json& row : BuffLevels(request.database, guild).Items()) {
        used += static_cast<int>(row["buff_level"].Integer());
        if (buff && row["buff_id"].Integer() == buff->id)
            level = static_cast<int>(row["buff_level"].Integer());
    }
    if (!buff || used >= LevelOf(request.database, guild))
        throw Refusal("no point is left", noPointLeft);
    if (buff->effectReinforceData.IsMaxLevel(level))
        throw Refusal("the buff can't rise any further", atTheTop);
    request.database.Run("INSERT INTO guild_buffs VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET level = level + 1", guild, buff->id);
    return BuffLevels(request.database, guild);
}
Reply ResetGuildBuffMasterLevel(const Request& request)
{
    const std::int64_t guild = OwnAsMaster(request).guild;
    if (!request.database.Run("DELETE FROM guild_buffs WHERE guild = ? AND level > 0", guild))
        throw Refusal("no drum has a level");
    Pay(request, MetaInfoManager::metaGuildConstantInfo->guildBuffResetPriceAmount);
    return BuffLevels(request.database, guild);
}

// --- the emblem ------------------------------------------------------------------------------------------------------

Json OwnedParts(Database& database, std::int64_t guild)
{
    Json list = Json::EmptyArray();
    for (const SqlRow& row : database.All("SELECT part FROM guild_parts WHERE guild = ?", guild))
        list.Add(Json::Object{ { "flag_id", row[0].Integer() } });
    return list;
}
const MetaGuildFlagInfo& FindPart(int id)
{
    const MetaGuildFlagInfo* part = FirstOf(MetaInfoManager::metaGuildFlagInfos, id, &MetaGuildFlagInfo::id);
    if (!part)
        throw Refusal("an emblem has no such part", NotTheMaster);
    return *part;
}
Reply GetGuildFlagInfos(const Request& request) { return OwnedParts(request.database, Own(request).guild); }
Reply BuyGuildFlag(const Request& request)
{
    const std::int64_t guild = OwnAsMaster(request).guild;
    const MetaGuildFlagInfo& part = FindPart(request.Integer("flag_id"));
    if (request.database.Run("INSERT OR IGNORE INTO guild_parts VALUES (?, ?)", guild, part.id))
        Pay(request, part.priceAmount);
    return OwnedParts(request.database, guild);
}
Reply SetGuildFlagInfo(const Request& request)
{
    const std::int64_t guild = OwnAsMaster(request).guild;
    const int flag = request.Integer("flag_id"), shape = request.Integer("shape_id");
    for (const auto& [id, type] : { std::pair(flag, FlagType::Flag), std::pair(shape, FlagType::Shape) }) {
        const MetaGuildFlagInfo& part = FindPart(id);
        const auto isBought = [&] { return request.database.First("SELECT 1 FROM guild_parts WHERE guild = ? AND part = ?", guild, id).has_value(); };
        if (part.flagType != type || (part.priceType != PriceType::FREE && !isBought()))
            throw Refusal("the guild doesn't own this part", NotTheMaster);
    }
    request.database.Run("UPDATE guilds SET flag = ?, shape = ? WHERE id = ?", flag, shape, guild);
    return Json(Json::Array{ Row(request.database, guild) });
}

// --- the guests' book ------------------------------------------------------------------------------------------------

Reply GetGuildVisitorInfo(const Request& request)
{
    Json lines = Json::EmptyArray();
    const std::int64_t guild = Own(request).guild;
    const auto latest = request.database.All(
        "SELECT * FROM (SELECT player, body, time, id FROM guild_book WHERE guild = ? AND time <= ? "
        "ORDER BY time DESC, id DESC LIMIT 30) ORDER BY time, id",
        guild, request.now);
    for (const SqlRow& row : latest) {
        Json line = Accounts::Face(request.database, row[0].Integer());
        line.Set("guild_uid", guild);
        line.Set("playerId", row[0].Integer());
        line.Set("body", row[1].Text());
        line.Set("create_time", row[2].Text());
        lines.Add(std::move(line));
    }
    return lines;
}
Reply SetGuildVisitorInfo(const Request& request)
{
    constexpr int longest = 100;
    const std::string body = request.Text("body");
    if (!IsReadable(body, longest))
        throw Refusal("this is no line for the book");
    request.database.Run("INSERT INTO guild_book (guild, player, body, time) VALUES (?, ?, ?, ?)", Own(request).guild, request.player.id, body, request.now);
    return GetGuildVisitorInfo(request);
}

// --- the week's ranking ----------------------------------------------------------------------------------------------

// Last week's places are kept for their reward, and everybody begins at nothing.
void BeginWeek(Database& database, DateTime)
{
    database.Run("UPDATE guilds SET last_place = 0");
    database.Run("UPDATE guilds SET last_place = place FROM guild_places WHERE guild = id");
    database.Run("UPDATE guilds SET weekly_point = 0");
    database.Run("UPDATE guild_members SET weekly_point = 0");
    database.Run("UPDATE guild_histories SET mission_reward = 0");
}
const Jobs jobs{ { "guildWeek", { .weekday = Weekday::Monday }, &BeginWeek } };

const MetaGuildRankRewardInfo& WaitingReward(const Request& request)
{
    constexpr int notTheTime = 443, none = 444;
    const Membership own = Of(request.database, request.player.id);
    if (!own.guild)
        throw Refusal("he has no guild", HasNone);
    const DateTime counted = MondayOf(request.now) + TimeSpan{ 5 * TimeSpan::minute };
    if (request.now < counted)
        throw Refusal("the week is still being counted", notTheTime);
    const auto guild = request.database.First("SELECT last_place FROM guilds WHERE id = ?", own.guild);
    const auto had = request.database.First("SELECT rank_reward FROM guild_histories WHERE player = ?", request.player.id);
    const auto place = guild ? (*guild)[0].Integer() : 0;
    const MetaGuildRankRewardInfo* reward = FirstOf(
        MetaInfoManager::metaGuildRankRewardInfos, [place](const MetaGuildRankRewardInfo* row) { return row->startRank <= place && place <= row->endRank; });
    if (!place || !reward || own.joined >= MondayOf(request.now) || (had && (*had)[0].Time() >= MondayOf(request.now)))
        throw Refusal("no reward waits for him", none);
    return *reward;
}
Reply CanReceiveGuildRankReward(const Request& request)
{
    WaitingReward(request);
    return {};
}
Reply ReceivePrevRankReward(const Request& request)
{
    const MetaGuildRankRewardInfo& reward = WaitingReward(request);
    Remember(request, "rank_reward", request.now);
    Grant(request, { { reward.rewardItemId, reward.rewardItemAmount } });
    return Json(Json::Array{ Json::Object{ { "startRank", reward.startRank }, { "endRank", reward.endRank }, { "guildRank", reward.guildRank.Text() },
        { "rewardItemId", reward.rewardItemId.Text() }, { "rewardItemAmount", reward.rewardItemAmount } } });
}

Json PointRanks(const Request& request, const std::string& only)
{
    Json list = Json::EmptyArray();
    for (const SqlRow& row : request.database.All("SELECT guild, place, points FROM guild_places WHERE ?1 = '' OR guild = ?1 ORDER BY place LIMIT 100", only))
        list.Add(RankRow(request.database, row[0].Integer(), row[1].Integer(), row[2].Number()));
    return list;
}
Reply GetGuildRankInfos(const Request& request) { return PointRanks(request, ""); }
Reply GetMyGuildRankInfo(const Request& request) { return PointRanks(request, std::to_string(Own(request).guild)); }

const Paths paths{
    { "GameDB/Guild/GetTodayGuildAttendanceInfos.php", &GetTodayGuildAttendanceInfos, MayRepeat },
    { "GameDB/Guild/GetYesterdayGuildAttendanceInfos.php", &GetYesterdayGuildAttendanceInfos, MayRepeat },
    { "GameDB/Guild/SetGuildAttendanceInfo.php", &SetGuildAttendanceInfo },
    { "GameDB/Guild/ReceiveGuildMemberAttendanceReward.php", &ReceiveGuildMemberAttendanceReward },
    { "GameDB/Guild/AddGuildPoint.php", &AddGuildPoint },
    { "GameDB/Guild/ReceiveGuildMemberMissionRewardInfo.php", &ReceiveGuildMemberMissionRewardInfo },
    { "GameDB/Guild/GetGuildBuffMasterInfo.php", &GetGuildBuffMasterInfo, MayRepeat },
    { "GameDB/Guild/AddGuildBuffMasterLevel.php", &AddGuildBuffMasterLevel },
    { "GameDB/Guild/ResetGuildBuffMasterLevel.php", &ResetGuildBuffMasterLevel },
    { "GameDB/Guild/GetGuildFlagInfos.php", &GetGuildFlagInfos, MayRepeat },
    { "GameDB/Guild/BuyGuildFlag.php", &BuyGuildFlag },
    { "GameDB/Guild/SetGuildFlagInfo.php", &SetGuildFlagInfo },
    { "GameDB/Guild/GetGuildVisitorInfo.php", &GetGuildVisitorInfo, MayRepeat },
    { "GameDB/Guild/SetGuildVisitorInfo.php", &SetGuildVisitorInfo },
    { "GameDB/GuildRank/GetGuildRankInfos.php", &GetGuildRankInfos, MayRepeat },
    { "GameDB/GuildRank/GetMyGuildRankInfo.php", &GetMyGuildRankInfo, MayRepeat },
    { "GameDB/Guild/CanReceiveGuildRankReward.php", &CanReceiveGuildRankReward, MayRepeat | ShowsTrouble },
    { "GameDB/Guild/ReceivePrevRankReward.php", &ReceivePrevRankReward },
};
}

bool Guilds::CheckIn(Database& database, DateTime time, std::int64_t player, std::int64_t guild)
{
    const MetaGuildAttendanceInfo* gives = FirstOf(MetaInfoManager::metaGuildAttendanceInfos, LevelOf(database, guild), &MetaGuildAttendanceInfo::guild_level);
    if (!database.Run("INSERT OR IGNORE INTO guild_check_ins VALUES (?, ?, ?, ?)", player, time.Date(), guild, time))
        return false;
    if (gives)
        AddPoints(database, player, guild, static_cast<int>(gives->guild_point + gives->guild_point_bonus),
            static_cast<int>(gives->guild_exp + gives->guild_exp_bonus));
    return true;
}

Json Guilds::RankRow(Database& database, std::int64_t guild, std::int64_t place, double score)
{
    const Json own = Row(database, guild);
    Json row = Json::Object{ { "ranking", place }, { "point", score },
        { "member_max_count", GuildRules::ComputeMaxMembers(static_cast<int>(own["guild_exp"].Integer())) } };
    for (const char* column : { "guild_uid", "guild_name", "guild_mark", "member_count", "master_nickname", "flag_id", "shape_id" })
        row.Set(column, own[column]);
    return row;
}
