#include "server/Accounts.h"
#include "engine/Format.h"
#include "engine/Guid.h"
#include "server/Faults.h"
#include "server/Operator.h"
#include "server/PlayerRows.h"
#include "server/Settings.h"
#include "server/SignIn.h"
#include "server/Words.h"
#include <algorithm>
#include <random>

using namespace GameServer;

static const SqlTables tables{ "accounts",
    {
        R"(CREATE TABLE accounts (
        id INTEGER PRIMARY KEY AUTOINCREMENT, user_id TEXT UNIQUE, email TEXT, platform INTEGER, country TEXT,
        nickname TEXT UNIQUE COLLATE NOCASE, created TEXT, signed_in TEXT, device TEXT, has_confirmed_terms INTEGER DEFAULT 0, has_reviewed INTEGER DEFAULT 0,
        block_end TEXT, block_reason TEXT,
        first_server INTEGER, game_server INTEGER, epoch INTEGER DEFAULT 0, token TEXT UNIQUE, session TEXT, has_loaded INTEGER DEFAULT 0))",
        "INSERT INTO sqlite_sequence VALUES ('accounts', 100000)",
        "CREATE TABLE moves (player INTEGER, key TEXT, target INTEGER, PRIMARY KEY (player, key)) WITHOUT ROWID",
        "ALTER TABLE accounts ADD COLUMN weight INTEGER DEFAULT 0", // of all that he keeps
    } };

// --- who asks --------------------------------------------------------------------------------------------------------

Player Accounts::FindPlayer(Database& database, DateTime now, const Json& fields)
{
    std::string own;
    for (const char* name : { "playerId", "reporterPlayerId" })
        if (own.empty())
            own = fields[name].Plain();
    const Json &token = fields["token"], &session = fields["shardSession"];
    constexpr std::string_view columns = "SELECT id, game_server, has_loaded, block_end, session, device FROM accounts WHERE ";
    const auto row = token ? database.First(std::string(columns) + "token = ?", HashOf(token.Plain())) : database.First(std::string(columns) + "id = ?", own);
    if (token && (!row || (!own.empty() && own != (*row)[0].Text())))
        throw Refusal("this is not the token of the player's session", Refusal::WrongToken);
    if (!row)
        return {};
    if (session && (session.String().empty() || HashOf(session.String()) != (*row)[4].Text()))
        throw Refusal("the session is stale");
    if (!token && !session && fields["device_id"] && fields["device_id"].Plain() != (*row)[5].Text())
        throw Refusal("the player has signed in on another device");
    return { .id = (*row)[0].Integer(),
        .isProven = token || session,
        .gameServer = static_cast<int>((*row)[1].Integer()),
        .hasLoaded = (*row)[2].Integer() != 0,
        .isBlocked = (*row)[3].Time() > now };
}

std::string Accounts::Nickname(Database& database, std::int64_t player)
{
    const auto row = database.First("SELECT nickname FROM accounts WHERE id = ?", player);
    return row ? (*row)[0].Text() : "";
}

Json Accounts::Face(Database& database, std::int64_t player)
{
    const auto row = database.First(
        "SELECT a.nickname, r.data, g.name FROM accounts a "
        "LEFT JOIN player_rows r ON r.player = a.id AND r.game_server = a.game_server AND r.name = 'User_PlayerInfo' "
        "LEFT JOIN guild_members m ON m.player = a.id LEFT JOIN guilds g ON g.id = m.guild WHERE a.id = ?",
        player);
    const Json own = row ? Json::TryParse((*row)[1].Text()).value_or(Json()) : Json();
    Json face = Json::Object{ { "nickname", row ? (*row)[0].Text() : "" }, { "guild_name", row ? (*row)[2].Text() : "" } };
    for (const char* column : { "equipTitleId", "equipIconId", "equipFrameId", "level" })
        face.Set(column, own[column].Integer());
    return face;
}

static std::vector<SqlRow> TablesWith(Database& database, const char* column)
{
    return database.All("SELECT m.name FROM sqlite_master m JOIN pragma_table_info(m.name) c WHERE m.type = 'table' AND c.name = ?", column);
}

// Every table with a column `player` loses his rows.
void Accounts::Remove(Database& database, std::int64_t player)
{
    for (const SqlRow& table : TablesWith(database, "player"))
        database.Run("DELETE FROM " + table[0].Text() + " WHERE player = ?", player);
    database.Run("DELETE FROM accounts WHERE id = ?", player);
}

Json Accounts::Row(Database& database, DateTime now, std::int64_t player)
{
    const auto row = database.First(
        "SELECT created, country, nickname, user_id, has_confirmed_terms, block_end, block_reason, has_reviewed, first_server, game_server, epoch "
        "FROM accounts WHERE id = ?",
        player);
    if (!row)
        throw Refusal("there is no player " + std::to_string(player));
    const SqlRow& account = *row;
    const std::string id = std::to_string(player);
    return Json::Object{
        { "create_date", account[0].Text() },
        { "country", account[1].Text() },
        { "nickname", account[2].Text() },
        { "user_id", account[3].Text() },
        { "user_account_id", id },
        { "uid", id },
        { "isTosConfirm", account[4].Integer() != 0 },
        { "isBlock", account[5].Time() > now },
        { "block_end_date", account[5].Time().Text() },
        { "block_reason", account[6].Text() },
        { "isReview", account[7].Integer() != 0 },
        { "start_server_id", account[8].Integer() },
        { "current_server_id", account[9].Integer() },
        { "pending_server_id", 0 },
        { "server_session_epoch", account[10].Integer() },
    };
}

Player Accounts::Find(Database& database, const std::string& word)
{
    const auto row =
        word == "last" ? database.First("SELECT id, game_server FROM accounts ORDER BY signed_in DESC, id DESC LIMIT 1")
                       : database.First("SELECT id, game_server FROM accounts WHERE id = ?1 OR nickname = ?1 ORDER BY nickname = ?1 LIMIT 1", word);
    if (!row)
        throw std::invalid_argument("there is no player " + word);
    return { .id = (*row)[0].Integer(), .gameServer = static_cast<int>((*row)[1].Integer()) };
}

// --- the game servers ------------------------------------------------------------------------------------------------

namespace {
enum ServerState { Open, NoNewPlayers, UnderMaintenance, Closed }; // as clients know them

ServerState StateOf(Database& database, int gameServer)
{
    for (const Json& server : ServerSetting(database, "servers").Items())
        if (server["serverId"].Integer() == gameServer)
            if (const auto state = server["state"].Integer(); state >= Open && state < Closed) // an operator wrote it
                return static_cast<ServerState>(state);
    return Closed;
}

// As one player sees them: where he has played, and where he may go.
Json ServerList(const Request& request, const Player& player)
{
    Json list = Json::EmptyArray();
    for (Json server : ServerSetting(request.database, "servers").Items()) {
        const int id = static_cast<int>(server["serverId"].Integer());
        const auto state = static_cast<ServerState>(server["state"].Integer());
        server.Set("serverUrl", request.address + "/servers/" + std::to_string(id) + "/");
        server.Set("hasCharacter", player.gameServer == id ? 1 : 0);
        server.Set("canEnter", state == Open || state == NoNewPlayers ? 1 : 0);
        server.Set("canCreate", state == Open ? 1 : 0);
        server.Set("canMove", state == Open && player.gameServer != id ? 1 : 0);
        list.Add(server);
    }
    return list;
}

int ServerForNewPlayers(Database& database)
{
    for (const Json& server : ServerSetting(database, "servers").Items())
        if (server["state"].Integer() == Open)
            return static_cast<int>(server["serverId"].Integer());
    throw Refusal("no game server takes new players");
}

// --- signing in ------------------------------------------------------------------------------------------------------

std::int64_t MakeAccount(const Request& request, const std::string& userId)
{
    Database& database = request.database;
    const int gameServer = ServerForNewPlayers(database);
    database.Run("INSERT INTO accounts (user_id, created, first_server, game_server) VALUES (?, ?, ?, ?)", userId, request.now, gameServer, gameServer);
    const std::int64_t player = database.LastId();
    // Somebody may have taken the name already.
    std::string nickname = "Hero" + std::to_string(player);
    while (database.First("SELECT 1 FROM accounts WHERE nickname = ?", nickname))
        nickname += "x";
    database.Run("UPDATE accounts SET nickname = ? WHERE id = ?", nickname, player);
    PlayerRows(database, { .id = player, .gameServer = gameServer }).AddStartRows();
    return player;
}

int NewToken(Database& database)
{
    std::random_device chance;
    std::uniform_int_distribution<int> any(1, INT32_MAX);
    int token = any(chance);
    while (database.First("SELECT 1 FROM accounts WHERE token = ?", HashOf(std::to_string(token))))
        token = any(chance);
    return token;
}

Reply GetUserInfo(const Request& request)
{
    Database& database = request.database;
    const std::string userId = request.Text("userId");
    if (userId.empty() || request.user != userId)
        throw Refusal("the sign-in service knows no such user by this token");
    const auto known = database.First("SELECT id FROM accounts WHERE user_id = ?", userId);
    const std::int64_t player = known ? (*known)[0].Integer() : MakeAccount(request, userId);
    // Whoever played on this account until now has lost it.
    const int token = NewToken(database);
    database.Run("UPDATE accounts SET email = ?, platform = ?, country = ?, signed_in = ?, device = ?, token = ?, session = NULL, has_loaded = 0 WHERE id = ?",
        request.Text("email"), request.Integer("platform"), request.Text("country"), request.now, request.Text("device_id", ""), HashOf(std::to_string(token)),
        player);

    Json row = Accounts::Row(database, request.now, player);
    const Json &current = row["current_server_id"], &epoch = row["server_session_epoch"];
    Reply reply;
    reply.beside.Set("serverState",
        Json::Object{ { "startServerId", row["start_server_id"] }, { "currentServerId", current }, { "pendingServerId", 0 }, { "sessionEpoch", epoch } });
    reply.beside.Set("servers", ServerList(request, { .id = player, .gameServer = static_cast<int>(current.Integer()) }));
    row.Set("token", token);
    reply.returnValue = Json::Array{ row };
    reply.note = "player " + std::to_string(player);
    return reply;
}

Reply EnterServer(const Request& request)
{
    const Player& player = request.player;
    if (const ServerState state = StateOf(request.database, player.gameServer); state != Open && state != NoNewPlayers)
        throw Refusal("the game server is closed");
    const std::string session = NewGuid();
    request.database.Run("UPDATE accounts SET session = ?, epoch = epoch + 1, has_loaded = 0 WHERE id = ?", HashOf(session), player.id);
    const auto epoch = request.database.First("SELECT epoch FROM accounts WHERE id = ?", player.id);
    return Json(Json::Object{ { "shardSession", session }, { "serverId", player.gameServer }, { "sessionEpoch", (*epoch)[0].Integer() } });
}

// No token comes with it, so the device must be the one that has signed in.
Reply SetTosConfirm(const Request& request)
{
    if (!request.fields["device_id"] && !request.player.isProven)
        throw Refusal("nobody knows who confirms");
    request.database.Run("UPDATE accounts SET has_confirmed_terms = 1 WHERE id = ?", request.player.id);
    return Json(Json::Array{ Accounts::Row(request.database, request.now, request.player.id) });
}

// --- what becomes of an account --------------------------------------------------------------------------------------

void CheckUser(const Request& request, int errorCode = Refusal::Usual)
{
    if (!request.player.id || Accounts::Row(request.database, request.now, request.player.id)["user_id"].String() != request.Text("userId"))
        throw Refusal("the account belongs to another user", errorCode);
}

// What the sign-in service has linked to the account's user.
Reply ChangeUserAccount(const Request& request)
{
    constexpr int refused = 403;
    CheckUser(request, refused);
    if (request.user != request.Text("userId"))
        throw Refusal("the sign-in service knows no such user by this token", refused);
    request.database.Run("UPDATE accounts SET email = ?, platform = ? WHERE id = ?", request.Text("email"), request.Integer("platform"), request.player.id);
    return {};
}

Reply DeleteUserAccount(const Request& request)
{
    CheckUser(request);
    Accounts::Remove(request.database, request.player.id);
    return {};
}

// All that the player has goes along. A client that never heard of its success asks again with the same key.
Reply MoveToServer(const Request& request)
{
    Database& database = request.database;
    const Player& player = request.player;
    const std::string key = request.Text("idempotencyKey");
    const int target = request.Integer("targetServerId");
    if (target == player.gameServer && database.First("SELECT 1 FROM moves WHERE player = ? AND key = ?", player.id, key))
        return {};
    const ServerState state = StateOf(database, target);
    if (key.empty() || target == player.gameServer || state != Open) {
        static constexpr const char* texts[] = { "nobody moves to where he is", "serverStateCreateClosed", "serverStateMaintenance", "serverStateClosed" };
        throw Refusal(texts[state]); // his list may be hours old
    }
    for (const SqlRow& table : TablesWith(database, "game_server"))
        if (table[0].Text() != "accounts")
            database.Run(
                "UPDATE OR REPLACE " + table[0].Text() + " SET game_server = ? WHERE player = ? AND game_server = ?", target, player.id, player.gameServer);
    database.Run("INSERT OR REPLACE INTO moves VALUES (?, ?, ?)", player.id, key, target);
    database.Run("UPDATE accounts SET game_server = ?, token = NULL, session = NULL, has_loaded = 0 WHERE id = ?", target, player.id);
    return {};
}

Reply ChangeNickname(const Request& request)
{
    constexpr int taken = 302, mostLetters = 50;
    const std::string nickname = request.Text("changed_nickname");
    if (!IsName(nickname, mostLetters))
        throw Refusal("this is no nickname", 404);
    // His own is taken, too, unless he changes its capitals.
    if (request.database.First("SELECT 1 FROM accounts WHERE nickname = ?1 AND (id <> ?2 OR nickname = ?1 COLLATE BINARY)", nickname, request.player.id))
        throw Refusal("the nickname is taken", taken);
    request.database.Run("UPDATE accounts SET nickname = ? WHERE id = ?", nickname, request.player.id);
    PlayerRows(request.database, request.player).Pay({ { "item_nickname", 1 } });
    return {};
}

const Paths paths{
    { "UserDB/GetUserInfo.php", &GetUserInfo, MayRepeat | AnswersAlways | ForAnybody | ProvesUser },
    { "GameDB/Server/EnterServer.php", &EnterServer, MayRepeat | AnswersAlways },
    { "UserDB/SetTosConfirm.php", &SetTosConfirm, MayRepeat | ForAnybody },
    { "UserDB/ChangeUserAccount.php", &ChangeUserAccount, MayRepeat | ForAnybody | ProvesUser },
    { "UserDB/DeleteUserAccount.php", &DeleteUserAccount },
    { "UserDB/RequestServerMove.php", &MoveToServer },
    { "UserDB/ChangeUserServerMove.php", &MoveToServer },
    { "UserDB/ChangeUserNicknameUseItem.php", &ChangeNickname },
};

// --- operator commands -----------------------------------------------------------------------------------------------

std::string Status(Database& database, DateTime now, const Arguments&)
{
    const auto count = database.First("SELECT COUNT(user_id) FROM accounts");
    std::string text = Format("it is {0}; {1} players; {2}", now.Text(), (*count)[0].Integer(), Faults::List(database));
    for (const SqlRow& row :
        database.All("SELECT id, nickname, game_server, signed_in, token FROM accounts WHERE user_id IS NOT NULL ORDER BY signed_in DESC LIMIT 5"))
        text += Format("\n{0} {1} on server {2}, signed in at {3}{4}", row[0].Text(), row[1].Text(), row[2].Integer(), row[3].Text(),
            row[4].IsNull() ? ", no longer" : "");
    return text;
}
std::string Block(Database& database, DateTime now, const Arguments& arguments)
{
    const std::int64_t player = Accounts::Find(database, arguments.Text(0)).id;
    const DateTime end = now.AddDays(arguments.Number(1));
    if (arguments.Count() < 3)
        throw std::invalid_argument("the reason is missing, which the player reads");
    database.Run("UPDATE accounts SET block_end = ?, block_reason = ? WHERE id = ?", end, arguments.Rest(2), player);
    return Format("{0} is blocked until {1}", Accounts::Nickname(database, player), end.Text());
}
std::string Unblock(Database& database, DateTime, const Arguments& arguments)
{
    const std::int64_t player = Accounts::Find(database, arguments.Text(0)).id;
    database.Run("UPDATE accounts SET block_end = NULL WHERE id = ?", player);
    return Accounts::Nickname(database, player) + " may play";
}
std::string SetServerState(Database& database, DateTime, const Arguments& arguments)
{
    constexpr std::string_view names[] = { "open", "nonew", "maintenance", "closed" };
    const auto state = std::ranges::find(names, arguments.Text(1));
    Json servers = ServerSetting(database, "servers"), changed = Json::EmptyArray();
    bool isFound = false;
    for (Json server : servers.Items()) {
        if (server["serverId"].Integer() == static_cast<int>(arguments.Number(0))) {
            server.Set("state", static_cast<int>(state - names));
            isFound = true;
        }
        changed.Add(server);
    }
    if (!isFound || state == std::end(names))
        throw std::invalid_argument("there is no such server or state");
    ChangeServerSetting(database, "servers", changed);
    return "game server " + arguments.Text(0) + " is now " + arguments.Text(1);
}

const OperatorCommands commands{
    { "status", ": clock, faults and who has signed in last", &Status },
    { "block", "PLAYER DAYS REASON: he can't play until then; a player is an id, a nickname or \"last\"", &Block },
    { "unblock", "PLAYER", &Unblock },
    { "server", "ID open | nonew | maintenance | closed: the state of a listed game server", &SetServerState },
};
}
