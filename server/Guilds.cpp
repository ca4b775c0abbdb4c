#include "server/Accounts.h"

using namespace GameServer;

static const SqlTables tables{ "guilds", {
    "CREATE TABLE guilds (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT UNIQUE COLLATE NOCASE, created TEXT, is_auto_join INTEGER DEFAULT 1, description TEXT, notice TEXT, "
    "flag INTEGER, shape INTEGER, exp INTEGER DEFAULT 0, point INTEGER DEFAULT 0, weekly_point INTEGER DEFAULT 0)",
    // role: 0 member, 1 and 2 its two deputies, 3 master
    "CREATE TABLE guild_members (player INTEGER PRIMARY KEY, guild INTEGER, role INTEGER DEFAULT 0, joined TEXT, point INTEGER DEFAULT 0, weekly_point INTEGER DEFAULT 0)",
    "CREATE INDEX guild_members_by_guild ON guild_members (guild, role)",
} };

namespace {
// As clients keep it.
Json GuildRow(Database& database, std::int64_t guild)
{
    const auto found = database.First("SELECT name, created, is_auto_join, description, notice, flag, shape, exp, point, weekly_point, (SELECT COUNT(*) FROM guild_members WHERE guild = g.id), "
                                      "(SELECT COUNT(*) FROM guilds o WHERE o.weekly_point > g.weekly_point) + 1 FROM guilds g WHERE id = ?", guild);
    if (!found)
        return {};
    const SqlRow& own = *found;
    Json row = Json::Object{ { "guild_uid", guild }, { "guild_name", own[0].Text() }, { "create_time", own[1].Text() }, { "create_date", own[1].Time().Date().Text() },
                             { "is_auto_join", own[2].Integer() }, { "guild_description", own[3].Text() }, { "guild_notice", own[4].Text() }, { "flag_id", own[5].Integer() },
                             { "shape_id", own[6].Integer() }, { "guild_exp", own[7].Integer() }, { "guild_point", own[8].Integer() }, { "weekly_point", own[9].Integer() },
                             { "member_count", own[10].Integer() }, { "guild_rank", own[11].Integer() } };
    const std::pair<const char*, const char*> roles[] = { { "sub_master1_uid", "sub_master1_nickname" }, { "sub_master2_uid", "sub_master2_nickname" }, { "master_uid", "master_nickname" } };
    for (int role = 1; role <= 3; role++) {
        const auto holder = database.First("SELECT player FROM guild_members WHERE guild = ? AND role = ?", guild, role);
        const std::int64_t player = holder ? (*holder)[0].Integer() : 0;
        row.Set(roles[role - 1].first, player);
        row.Set(roles[role - 1].second, player ? Accounts::Nickname(database, player) : "");
    }
    return row;
}

Reply GetMyGuildInfo(const Request& request)
{
    constexpr int noGuild = 428;
    const auto member = request.database.First("SELECT guild FROM guild_members WHERE player = ?", request.player.id);
    if (!member)
        throw Refusal("the player is in no guild", noGuild);
    return Json(Json::Array{ GuildRow(request.database, (*member)[0].Integer()) });
}

const Paths paths{ { "GameDB/Guild/GetMyGuildInfo.php", &GetMyGuildInfo, MayRepeat } };
}
