#include "server/Guilds.h"
#include "data/ConstantTables.h"
#include "data/GuildRules.h"
#include "engine/Format.h"
#include "server/Accounts.h"
#include "server/Mail.h"
#include "server/PlayerRows.h"
#include "server/Words.h"
#include <algorithm>

using namespace GameServer;
using namespace GameServer::Guilds;

static const SqlTables tables{ "guilds",
    {
        "CREATE TABLE guilds (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT UNIQUE COLLATE NOCASE, created TEXT, is_auto_join INTEGER DEFAULT 1, description TEXT, notice TEXT, "
        "flag INTEGER, shape INTEGER, exp INTEGER DEFAULT 0, point INTEGER DEFAULT 0, weekly_point INTEGER DEFAULT 0)",
        // role: 0 member, 1 and 2 its two deputies, 3 master
        "CREATE TABLE guild_members (player INTEGER PRIMARY KEY, guild INTEGER, role INTEGER DEFAULT 0, joined TEXT, point INTEGER DEFAULT 0, weekly_point INTEGER DEFAULT 0)",
        "CREATE INDEX guild_members_by_guild ON guild_members (guild, role)",
        "ALTER TABLE guilds ADD COLUMN last_place INTEGER DEFAULT 0", // in last week's ranking; 0: none
        "CREATE TABLE guild_applications (player INTEGER, guild INTEGER, time TEXT, PRIMARY KEY (player, guild)) WITHOUT ROWID",
        // What stays with a player when he changes his guild, so that no reward comes twice.
        "CREATE TABLE guild_histories (player INTEGER PRIMARY KEY, left TEXT, attendance_reward TEXT, mission_reward INTEGER DEFAULT 0, rank_reward TEXT)",
        // A guild always has a master, whatever takes him away, and ends with its last member.
        "CREATE TRIGGER guild_heir AFTER DELETE ON guild_members WHEN old.role = 3 BEGIN "
        "UPDATE guild_members SET role = 3 WHERE player = (SELECT player FROM guild_members WHERE guild = old.guild ORDER BY role = 0, role, joined, player LIMIT 1); "
        "DELETE FROM guilds WHERE id = old.guild AND NOT EXISTS (SELECT 1 FROM guild_members WHERE guild = old.guild); END",
        "CREATE TABLE guild_check_ins (player INTEGER, day TEXT, guild INTEGER, time TEXT, PRIMARY KEY (player, day)) WITHOUT ROWID",
        "CREATE INDEX guild_check_ins_by_day ON guild_check_ins (guild, day, time)",
        "CREATE TABLE guild_buffs (guild INTEGER, buff INTEGER, level INTEGER, PRIMARY KEY (guild, buff)) WITHOUT ROWID",
        "CREATE TABLE guild_parts (guild INTEGER, part INTEGER, PRIMARY KEY (guild, part)) WITHOUT ROWID",
        "CREATE TABLE guild_book (id INTEGER PRIMARY KEY AUTOINCREMENT, guild INTEGER, player INTEGER, body TEXT, time TEXT)",
        "CREATE INDEX guild_book_by_guild ON guild_book (guild, time)",
        "CREATE TABLE guild_raids (season INTEGER, player INTEGER, guild INTEGER, damage REAL, time TEXT, is_paid INTEGER DEFAULT 0, PRIMARY KEY (season, player)) WITHOUT ROWID",
        "CREATE INDEX guild_raids_by_guild ON guild_raids (season, guild)",
        "CREATE TRIGGER guild_end AFTER DELETE ON guilds BEGIN DELETE FROM guild_applications WHERE guild = old.id; DELETE FROM guild_buffs WHERE guild = old.id; "
        "DELETE FROM guild_parts WHERE guild = old.id; DELETE FROM guild_book WHERE guild = old.id; END",
        // Fulfilled in the week of the last time.
        "CREATE TABLE guild_missions (player INTEGER, mission INTEGER, count INTEGER, PRIMARY KEY (player, mission)) WITHOUT ROWID",
        "ALTER TABLE guild_missions ADD COLUMN time TEXT",
        // Each guild's book keeps its latest lines: more than are shown, for some are of the coming evening.
        "CREATE TRIGGER guild_book_latest AFTER INSERT ON guild_book BEGIN DELETE FROM guild_book WHERE guild = new.guild "
        "AND id <= (SELECT id FROM guild_book WHERE guild = new.guild ORDER BY id DESC LIMIT 1 OFFSET 100); END",
        // This week's ranking. Who has no points stands nowhere.
        "CREATE VIEW guild_places AS SELECT id AS guild, weekly_point AS points, ROW_NUMBER() OVER (ORDER BY weekly_point DESC, point DESC, id) AS place FROM guilds WHERE weekly_point > 0",
        // What a guild was founded with is its own, also where others would have to buy it.
        "CREATE TRIGGER guild_first_parts AFTER INSERT ON guilds BEGIN INSERT OR IGNORE INTO guild_parts VALUES (new.id, new.flag), (new.id, new.shape); END",
        "INSERT OR IGNORE INTO guild_parts SELECT id, flag FROM guilds UNION SELECT id, shape FROM guilds",
    } };

// --- who is who ------------------------------------------------------------------------------------------------------

Membership Guilds::Of(Database& database, std::int64_t player)
{
    const auto row = database.First("SELECT guild, role, joined FROM guild_members WHERE player = ?", player);
    return row ? Membership{ (*row)[0].Integer(), static_cast<Role>((*row)[1].Integer()), (*row)[2].Time() } : Membership{};
}
Membership Guilds::Own(const Request& request, int refusal)
{
    // Whoever leads says so himself; the session tells who he is.
    if (const Json& leader = request.fields["master_uid"]; leader && leader.Plain() != std::to_string(request.player.id))
        throw Refusal("he acts as somebody else", NotAllowed);
    const Membership own = Of(request.database, request.player.id);
    if (!own.guild || request.fields["guild_uid"].Plain() != std::to_string(own.guild))
        throw Refusal("the player isn't in this guild", refusal);
    return own;
}
Membership Guilds::OwnAsMaster(const Request& request, int refusal)
{
    const Membership own = Own(request);
    if (own.role != Master)
        throw Refusal("only the master may do this", refusal);
    return own;
}
Membership Guilds::OwnAsLeader(const Request& request)
{
    const Membership own = Own(request, NotAllowed);
    if (own.role == Plain)
        throw Refusal("a plain member may not do this", NotAllowed);
    return own;
}

// The stone beside its name follows last week's place.
static const char* MarkOf(std::int64_t place)
{
    constexpr std::pair<int, const char*> marks[] = { { 1, "Myth" }, { 3, "Legend" }, { 10, "Epic" }, { 100, "Rare" } };
    for (const auto& [last, mark] : marks)
        if (place >= 1 && place <= last)
            return mark;
    return "Common";
}

Json Guilds::Row(Database& database, std::int64_t guild)
{
    const auto found = database.First(
        "SELECT name, created, is_auto_join, description, notice, flag, shape, exp, point, weekly_point, last_place, "
        "(SELECT COUNT(*) FROM guild_members WHERE guild = g.id), "
        "(SELECT place FROM guild_places WHERE guild = g.id) FROM guilds g WHERE id = ?",
        guild);
    if (!found)
        throw Refusal("there is no such guild", NoSuchGuild);
    const SqlRow& own = *found;
    Json row = Json::Object{ { "guild_uid", guild }, { "guild_name", own[0].Text() }, { "create_time", own[1].Text() },
        { "create_date", own[1].Time().Date().Text() }, { "is_auto_join", own[2].Integer() }, { "guild_description", own[3].Text() },
        { "guild_notice", own[4].Text() }, { "flag_id", own[5].Integer() }, { "shape_id", own[6].Integer() }, { "guild_exp", own[7].Integer() },
        { "guild_point", own[8].Integer() }, { "weekly_point", own[9].Integer() }, { "guild_mark", MarkOf(own[10].Integer()) },
        { "member_count", own[11].Integer() }, { "guild_rank", own[12].Integer() } };
    const std::pair<const char*, const char*> roles[] = { { "sub_master1_uid", "sub_master1_nickname" }, { "sub_master2_uid", "sub_master2_nickname" },
        { "master_uid", "master_nickname" } };
    for (int role = FirstDeputy; role <= Master; role++) {
        const auto holder = database.First("SELECT player FROM guild_members WHERE guild = ? AND role = ?", guild, role);
        const std::int64_t player = holder ? (*holder)[0].Integer() : 0;
        row.Set(roles[role - 1].first, player);
        row.Set(roles[role - 1].second, player ? Accounts::Nickname(database, player) : "");
    }
    return row;
}

// With how far he is and when he was last seen.
static Json PersonRow(Database& database, std::int64_t player)
{
    const auto saved = database.First(
        "SELECT r.data FROM accounts a JOIN player_rows r ON r.player = a.id AND r.game_server = a.game_server "
        "AND r.name = 'User_PlayerInfo' WHERE a.id = ?",
        player);
    const Json own = saved ? Json::Parse((*saved)[0].Text()) : Json::EmptyObject();
    Json row = Accounts::Face(database, player);
    row.Set("playerId", player);
    row.Set("currentHighLevel", own["currentHighLevel"].Integer());
    row.Set("combat_point", own["combat_point"].Number());
    row.Set("lastSaveTime", own["lastSaveTime"] ? own["lastSaveTime"] : Json(DateTime().Text()));
    return row;
}

// Invented players save nothing, but they have been there.
static void Seen(Json& person, DateTime time)
{
    if (time > DateTime::Parse(person["lastSaveTime"].String()))
        person.Set("lastSaveTime", time.Text());
}

Json Guilds::MemberRow(Database& database, DateTime now, std::int64_t player)
{
    const auto found = database.First(
        "SELECT guild, joined, point, weekly_point, (SELECT MAX(time) FROM guild_check_ins c WHERE c.player = m.player AND time <= ?) "
        "FROM guild_members m WHERE player = ?",
        now, player);
    if (!found)
        return {};
    const SqlRow& own = *found;
    Json row = PersonRow(database, player);
    row.Set("user_member_uid", player);
    row.Set("guild_uid", own[0].Integer());
    row.Set("create_time", own[1].Text());
    row.Set("create_date", own[1].Time().Date().Text());
    row.Set("guild_point", own[2].Integer());
    row.Set("weekly_point", own[3].Integer());
    row.Set("weekly_score", own[3].Integer());
    Seen(row, std::max(own[1].Time(), own[4].Time()));
    return row;
}

Json Guilds::History(Database& database, std::int64_t player)
{
    const auto row = database.First("SELECT attendance_reward, mission_reward FROM guild_histories WHERE player = ?", player);
    return Json::Object{ { "playerId", player }, { "guild_attendance_reward_time", (row ? (*row)[0].Time() : DateTime()).Text() },
        { "guild_mission_reward_id", row ? (*row)[1].Integer() : 0 }, { "guild_raid_enter_count", 0 } };
}

// --- coming and going ------------------------------------------------------------------------------------------------

static bool HasRoom(Database& database, std::int64_t guild)
{
    const auto row = database.First("SELECT exp, (SELECT COUNT(*) FROM guild_members WHERE guild = g.id) FROM guilds g WHERE id = ?", guild);
    return row && (*row)[1].Integer() < GuildRules::ComputeMaxMembers(static_cast<int>((*row)[0].Integer()));
}

void Guilds::Join(Database& database, DateTime now, std::int64_t player, std::int64_t guild, Role role)
{
    if (role != Master && !HasRoom(database, guild))
        throw Refusal("the guild is full", IsFull);
    database.Run("INSERT INTO guild_members (player, guild, role, joined) VALUES (?, ?, ?, ?)", player, guild, role, now);
    database.Run("DELETE FROM guild_applications WHERE player = ?", player);
    if (role != Master)
        Greet(database, now, player, guild);
}

static void WriteTo(Database& database, DateTime now, std::int64_t player, const std::string& letter)
{
    Send(database, now, { .player = player, .title = letter + "_title", .body = letter + "_body" });
}
static void Remove(Database& database, std::int64_t player) { database.Run("DELETE FROM guild_members WHERE player = ?", player); }
void Guilds::Expel(Database& database, DateTime now, std::int64_t player)
{
    Remove(database, player);
    WriteTo(database, now, player, "mail_guildExpelled");
}
void Guilds::Accept(Database& database, DateTime now, std::int64_t player, std::int64_t guild)
{
    Join(database, now, player, guild);
    WriteTo(database, now, player, "mail_guildAccepted");
}
void Guilds::Reject(Database& database, DateTime now, std::int64_t player, std::int64_t guild)
{
    database.Run("DELETE FROM guild_applications WHERE player = ? AND guild = ?", player, guild);
    WriteTo(database, now, player, "mail_guildRefused");
}

void Guilds::Pay(const Request& request, double diamonds) { PlayerRows(request.database, request.player).Pay({ { "item_dia", diamonds } }); }

static void Leave(Database& database, DateTime now, std::int64_t player)
{
    Remove(database, player);
    database.Run("INSERT INTO guild_histories (player, left) VALUES (?1, ?2) ON CONFLICT DO UPDATE SET left = ?2", player, now);
}

namespace {
// Whoever has left a guild waits for a day.
std::optional<Reply> MustWait(const Request& request)
{
    constexpr int tooEarly = 254;
    const auto row = request.database.First("SELECT left FROM guild_histories WHERE player = ?", request.player.id);
    if (!row || request.now >= (*row)[0].Time().AddDays(1))
        return {};
    return Reply(Json::Object{ { "last_leave_time", (*row)[0].Text() } }, tooEarly);
}

std::string Written(const Request& request, const char* field, int refusal)
{
    constexpr int most = 200;
    std::string text = request.Text(field);
    if (!IsReadable(text, most, Lines::Several))
        throw Refusal("nobody could read this", refusal);
    return text;
}
std::string NewName(const Request& request, int isTaken, int isBad, std::int64_t own = 0)
{
    std::string name = request.Text("guild_name");
    if (!IsName(name, MetaInfoManager::metaGuildConstantInfo->guildNameMaxLength))
        throw Refusal("this is no name", isBad);
    // Its own is taken, too, unless its capitals change.
    if (request.database.First("SELECT 1 FROM guilds WHERE name = ?1 AND (id <> ?2 OR name = ?1 COLLATE BINARY)", name, own))
        throw Refusal("there is a guild of that name", isTaken);
    return name;
}

Reply CreateGuild(const Request& request)
{
    if (Of(request.database, request.player.id).guild)
        throw Refusal("he has a guild already", InGuildAlready);
    if (const auto wait = MustWait(request))
        return *wait;
    request.database.Run("INSERT INTO guilds (name, created, is_auto_join, description, notice, flag, shape) VALUES (?, ?, ?, '', '', 1, 101)",
        NewName(request, NameTaken, FoundingFailed), request.now, request.Integer("is_auto_join") != 0);
    Join(request.database, request.now, request.player.id, request.database.LastId(), Master);
    Pay(request, MetaInfoManager::metaGuildConstantInfo->guildCreatePriceAmount);
    return {};
}

Reply JoinGuild(const Request& request)
{
    constexpr int hasApplied = 211, hasJoined = 212;
    Database& database = request.database;
    const std::int64_t player = request.player.id;
    const auto guild = database.First("SELECT id, is_auto_join FROM guilds WHERE id = ?", request.fields["guild_uid"].Plain());
    if (!guild || Of(database, player).guild)
        throw Refusal("he can't join this guild", guild ? InGuildAlready : NoSuchGuild);
    if (const auto wait = MustWait(request))
        return *wait;
    if ((*guild)[1].Integer()) {
        Join(database, request.now, player, (*guild)[0].Integer());
        return Reply({}, hasJoined);
    }
    if (!HasRoom(database, (*guild)[0].Integer()))
        throw Refusal("the guild is full", IsFull);
    if (!database.Run("INSERT OR IGNORE INTO guild_applications VALUES (?, ?, ?)", player, (*guild)[0].Integer(), request.now))
        throw Refusal("he has applied already", HasApplied);
    return Reply({}, hasApplied);
}
Reply GuildSubmitCancel(const Request& request)
{
    constexpr int withdrawn = 220;
    if (!request.database.Run("DELETE FROM guild_applications WHERE player = ? AND guild = ?", request.player.id, request.fields["guild_uid"].Plain()))
        throw Refusal("there is nothing to withdraw", NotWithdrawn);
    return Reply({}, withdrawn);
}
Reply GuildMemberLeave(const Request& request)
{
    if (request.fields["member_uid"].Plain() != std::to_string(request.player.id))
        throw Refusal("he acts as somebody else", NotAllowed);
    if (Own(request, CantLeave).role == Master)
        throw Refusal("a master can't leave", CantLeave);
    Leave(request.database, request.now, request.player.id);
    return {};
}
Reply GuildDestroy(const Request& request)
{
    const Membership own = OwnAsMaster(request, NotAllowed);
    if ((*request.database.First("SELECT COUNT(*) FROM guild_members WHERE guild = ?", own.guild))[0].Integer() > 1)
        throw Refusal("there are members left", MembersRemain);
    Leave(request.database, request.now, request.player.id); // and the guild ends
    return {};
}

// --- lists -----------------------------------------------------------------------------------------------------------

template<class... A>
Json ListOf(Database& database, const char* guilds, const A&... values)
{
    Json list = Json::EmptyArray();
    for (const SqlRow& row : database.All(guilds, values...))
        list.Add(Row(database, row[0].Integer()));
    return list;
}
Reply GetGuildInfos(const Request& request)
{
    Json list = Json::EmptyArray(), full = Json::EmptyArray();
    const Json all = ListOf(request.database, "SELECT id FROM guilds ORDER BY is_auto_join DESC, weekly_point DESC, id LIMIT 50");
    for (const Json& row : all.Items())
        (HasRoom(request.database, row["guild_uid"].Integer()) ? list : full).Add(row);
    for (const Json& row : full.Items())
        list.Add(row);
    return list;
}
Reply GetGuildInfoName(const Request& request)
{
    return ListOf(
        request.database, "SELECT id FROM guilds WHERE instr(lower(name), lower(?)) ORDER BY length(name), name LIMIT 50", request.Text("guild_name"));
}
Reply GetGuildOrderByRankInfos(const Request& request)
{
    return ListOf(request.database, "SELECT id FROM guilds ORDER BY weekly_point DESC, point DESC, id LIMIT 50");
}
Reply GetSubmitGuildInfos(const Request& request)
{
    return ListOf(request.database, "SELECT guild FROM guild_applications WHERE player = ? ORDER BY time", request.player.id);
}
Reply GetGuildInfo(const Request& request) { return Json(Json::Array{ Row(request.database, request.Integer("guild_uid")) }); }
Reply GetMyGuildInfo(const Request& request)
{
    const Membership own = Of(request.database, request.player.id);
    if (!own.guild)
        throw Refusal("the player is in no guild", HasNone);
    return Json(Json::Array{ Row(request.database, own.guild) });
}

Reply GetGuildMemberInfos(const Request& request)
{
    Json members = Json::EmptyArray();
    for (const SqlRow& row :
        request.database.All("SELECT player FROM guild_members WHERE guild = ? ORDER BY role DESC, joined, player", request.fields["guild_uid"].Plain())) {
        Json member = MemberRow(request.database, request.now, row[0].Integer());
        if (row[0].Integer() == request.player.id)
            Seen(member, request.now); // his last save may be from yesterday
        members.Add(std::move(member));
    }
    if (!members.Count())
        throw Refusal("there is no such guild", NoSuchGuild);
    return Json(Json::Object{ { "guild_member_infos", std::move(members) }, { "guild_history_info", History(request.database, request.player.id) } });
}
Reply GetGuildWaitMemberInfos(const Request& request)
{
    Json applicants = Json::EmptyArray();
    const std::int64_t guild = OwnAsLeader(request).guild;
    for (const SqlRow& row :
        request.database.All("SELECT player, time FROM guild_applications WHERE guild = ? AND time <= ? ORDER BY time", guild, request.now)) {
        Json applicant = PersonRow(request.database, row[0].Integer());
        Seen(applicant, row[1].Time());
        applicant.Set("guild_uid", guild);
        applicant.Set("state", 0);
        applicants.Add(std::move(applicant));
    }
    return applicants;
}

// --- what masters and deputies decide --------------------------------------------------------------------------------

std::int64_t Applicant(const Request& request, std::int64_t guild, int refusal)
{
    const std::int64_t player = request.Id("wait_member_uid");
    if (!request.database.First("SELECT 1 FROM guild_applications WHERE player = ? AND guild = ?", player, guild))
        throw Refusal("there is no such applicant", refusal);
    return player;
}
Reply GuildMemberAcceptSubmit(const Request& request)
{
    const std::int64_t guild = OwnAsLeader(request).guild, player = Applicant(request, guild, HasGone);
    if (Of(request.database, player).guild)
        throw Refusal("the applicant has found another guild", HasGone);
    Accept(request.database, request.now, player, guild);
    return {};
}
Reply GuildMemberRejectSubmit(const Request& request)
{
    const std::int64_t guild = OwnAsLeader(request).guild;
    Reject(request.database, request.now, Applicant(request, guild, NotToRefuse), guild);
    return {};
}

struct Subject {
    std::int64_t player;
    Membership in;
};
Subject Member(const Request& request, std::int64_t guild, int refusal)
{
    const std::int64_t player = request.Id("member_uid");
    const Membership found = Of(request.database, player);
    if (found.guild != guild || player == request.player.id)
        throw Refusal("there is no such member", refusal);
    return { player, found };
}
void SetRole(const Request& request, std::int64_t player, Role role)
{
    request.database.Run("UPDATE guild_members SET role = ? WHERE player = ?", role, player);
}

Reply GuildMemberChangeMaster(const Request& request)
{
    const Subject heir = Member(request, OwnAsMaster(request, NotAllowed).guild, HeirIsNoDeputy);
    if (!heir.in.IsDeputy())
        throw Refusal("only a deputy can become master", HeirIsNoDeputy);
    SetRole(request, request.player.id, heir.in.role);
    SetRole(request, heir.player, Master);
    return {};
}
Reply GuildMemberSetSubMaster(const Request& request)
{
    const Membership own = OwnAsMaster(request, NotAllowed);
    const Subject member = Member(request, own.guild, NoMembers);
    if (member.in.IsDeputy())
        throw Refusal("he is a deputy already", IsDeputy);
    for (const Role role : { FirstDeputy, SecondDeputy })
        if (!request.database.First("SELECT 1 FROM guild_members WHERE guild = ? AND role = ?", own.guild, role)) {
            SetRole(request, member.player, role);
            return {};
        }
    throw Refusal("there are two deputies", DeputiesAreFull);
}
Reply GuildRemoveSubMaster(const Request& request)
{
    const Subject member = Member(request, OwnAsMaster(request, NotAllowed).guild, IsNoDeputy);
    if (!member.in.IsDeputy())
        throw Refusal("he is no deputy", IsNoDeputy);
    SetRole(request, member.player, Plain);
    return {};
}
Reply GuildMemberBan(const Request& request)
{
    const Subject member = Member(request, OwnAsLeader(request).guild, NotToExpel);
    if (member.in.role != Plain)
        throw Refusal("only plain members can be expelled", NotToExpel);
    Guilds::Expel(request.database, request.now, member.player);
    return {};
}

Reply ChangeGuildDescription(const Request& request)
{
    request.database.Run(
        "UPDATE guilds SET description = ? WHERE id = ?", Written(request, "guild_description", BadDescription), OwnAsMaster(request, NotAllowed).guild);
    return {};
}
Reply ChangeGuildNotice(const Request& request)
{
    request.database.Run("UPDATE guilds SET notice = ? WHERE id = ?", Written(request, "guild_notice", BadNotice), OwnAsMaster(request, NotAllowed).guild);
    return {};
}
Reply ChangeGuildJoinCondition(const Request& request)
{
    request.database.Run("UPDATE guilds SET is_auto_join = ? WHERE id = ?", request.Integer("is_auto_join") != 0, OwnAsMaster(request, NotAllowed).guild);
    LetIn(request.database, request.now);
    return {};
}
Reply SetGuildNameInfo(const Request& request)
{
    const std::int64_t guild = OwnAsMaster(request).guild;
    request.database.Run("UPDATE guilds SET name = ? WHERE id = ?", NewName(request, RenameTaken, RenameTaken, guild), guild);
    Pay(request, MetaInfoManager::metaGuildConstantInfo->guildNameChangePriceAmount);
    return Json(Json::Array{ Row(request.database, guild) });
}

const Paths paths{
    { "GameDB/Guild/GetGuildInfos.php", &GetGuildInfos, MayRepeat },
    { "GameDB/Guild/GetGuildInfoName.php", &GetGuildInfoName, MayRepeat },
    { "GameDB/Guild/GetGuildOrderByRankInfos.php", &GetGuildOrderByRankInfos, MayRepeat },
    { "GameDB/Guild/GetGuildInfo.php", &GetGuildInfo, MayRepeat },
    { "GameDB/Guild/GetMyGuildInfo.php", &GetMyGuildInfo, MayRepeat },
    { "GameDB/Guild/CreateGuild.php", &CreateGuild },
    { "GameDB/Guild/JoinGuild.php", &JoinGuild },
    { "GameDB/Guild/GetSubmitGuildInfos.php", &GetSubmitGuildInfos, MayRepeat },
    { "GameDB/Guild/GuildSubmitCancel.php", &GuildSubmitCancel },
    { "GameDB/Guild/GetGuildMemberInfos.php", &GetGuildMemberInfos, MayRepeat },
    { "GameDB/Guild/GetGuildWaitMemberInfos.php", &GetGuildWaitMemberInfos, MayRepeat },
    { "GameDB/Guild/GuildMemberAcceptSubmit.php", &GuildMemberAcceptSubmit },
    { "GameDB/Guild/GuildMemberRejectSubmit.php", &GuildMemberRejectSubmit },
    { "GameDB/Guild/GuildMemberChangeMaster.php", &GuildMemberChangeMaster },
    { "GameDB/Guild/GuildMemberSetSubMaster.php", &GuildMemberSetSubMaster },
    { "GameDB/Guild/GuildRemoveSubMaster.php", &GuildRemoveSubMaster },
    { "GameDB/Guild/GuildMemberBan.php", &GuildMemberBan },
    { "GameDB/Guild/GuildMemberLeave.php", &GuildMemberLeave },
    { "GameDB/Guild/GuildDestroy.php", &GuildDestroy },
    { "GameDB/Guild/ChangeGuildDescription.php", &ChangeGuildDescription },
    { "GameDB/Guild/ChangeGuildNotice.php", &ChangeGuildNotice },
    { "GameDB/Guild/ChangeGuildJoinCondition.php", &ChangeGuildJoinCondition },
    { "GameDB/Guild/SetGuildNameInfo.php", &SetGuildNameInfo },
};
}
