/*
 * Answers game requests and sign-ins from one SQLite file. Answer looks the path up in the table
 * of Paths, opens a transaction and calls the handler, which reads and writes through the private
 * methods of GameServer; a thrown Refused becomes a refusal and leaves the transaction
 * uncommitted. A client signs in through SignIn, trades the proof for a token in UserInfo, opens a
 * session in Enter and fetches its state in AllDatas, and only then does Save accept rows.
 * Requests that must not be carried out twice have their reply stored until Delivered is called.
 */
#include "server/GameServer.h"
#include "engine/Crypto.h"
#include "engine/Guid.h"
#include "network/LocalServer.h"
#include "network/OsCrypto.h"
#include "network/PlayerTables.h"
#include <chrono>
#include <cmath>
#include <cstdio>
#include <map>
#include <random>

namespace {
// The order of the numbers counts: Answer stores a reply only when its code is below maintenance,
// so 200 and 201 are kept for a second attempt, while 300 and 301 are worked out anew.
constexpr int success = 200, saved = 201, maintenance = 300, blocked = 301, wrongToken = 400, wrongRequest = 401, otherUser = 403, notBuilt = 404, broken = 500;
constexpr int proofSeconds = 3600;
constexpr int serverCount = 2; // on the list; they share this process and its file

// Presets count from 1. What isn't worn yet is -1, for which the client gives the first icon and frame; 0 would be a thing of its own.
const Json newPlayer = Json::Object{ { "level", 1 }, { "currentStageLevel", 1 }, { "currentHighLevel", 1 }, { "selectPerkPreset", 1 }, { "selectContentsOptionPreset", 1 },
                                     { "equipTitleId", -1 }, { "equipIconId", -1 }, { "equipFrameId", -1 } };

// Thrown by the methods and handlers below to end a request. It doesn't derive from
// std::exception, so Answer needs a catch of its own for it, and there the code and reason go into
// the refusal.
struct Refused { int code; std::string reason; };

// Of a secret only this is kept.
std::string Seal(const std::string& secret) { return Crypto::ToHex(Crypto::Sha256(secret)); }

// Unix time by the real clock. The ends of proofs are reckoned in it, so the operator's clock
// setting, which moves Now, neither lengthens nor shortens a sign-in.
std::int64_t Milliseconds()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

// isSuccess stays true even with the codes for maintenance and blocked; only the code tells those
// replies from a success. Refusals come from Reject instead.
Json Reply(Json value, int code = success) { return Json::Object{ { "isSuccess", true }, { "message", "" }, { "code", code }, { "errorCode", 0 }, { "returnValue", std::move(value) } }; }
Json List(Json item) { return Json::Array{ std::move(item) }; }

// Numbers are the same key when they have the same value, texts when they are the same.
std::string KeyText(std::string_view columns, const Json& row, std::string_view table)
{
    // Each value is followed by a line break, so that the pairs 1, 23 and 12, 3 give different
    // keys. A table without key columns gives an empty key and thus has at most one row for each
    // player.
    std::string key;
    while (!columns.empty()) {
        const std::size_t end = std::min(columns.find(','), columns.size());
        const std::string_view column = columns.substr(0, end);
        // Skips the comma and blanks before the next name. After the last one nothing is found,
        // and the smaller of npos and the size empties the view, which ends the loop.
        columns.remove_prefix(std::min(columns.find_first_not_of(", ", end), columns.size()));
        const Json& value = row[column];
        if (!value)
            throw Refused{ wrongRequest, std::string(table) + " without " + std::string(column) };
        const double number = value.Number();
        // A client may send 7 once and 7.0 the next time; both must give the key 7. Below 1e15 a
        // double holds whole numbers exactly, so the conversion changes nothing, while 7.5 keeps
        // its own text.
        const bool isWhole = value.IsReal() && number == std::floor(number) && std::abs(number) < 1e15;
        key += (isWhole ? Json(static_cast<std::int64_t>(number)) : value).Text() + '\n';
    }
    return key;
}
}

// One row of accounts as it was when Find read it. Later updates don't reach this copy, so a
// handler that changes a column and replies with it must adjust the value itself. The token and
// shardSession are kept as hashes, and the order of the members is that of the columns in Find.
struct GameServer::Account {
    std::int64_t id = 0;
    std::string userId, country, created, token, device, shardSession, blockEnd, blockReason;
    bool isTosConfirm = false;
    bool isLoaded = false; // this token has been given the player's state
    int epoch = 0;
    int home = 1;          // the game server it plays on
    std::string lastMove;  // the client's key of the last move between them
};

GameServer::GameServer(const std::string& path, Download download) : database(path), download(std::move(download))
{
    database.Run("CREATE TABLE IF NOT EXISTS settings (name TEXT PRIMARY KEY, value TEXT)");
    // SQLite takes no two NULLs for equal, so any number of guests can be without a subject
    // although the column is UNIQUE.
    database.Run("CREATE TABLE IF NOT EXISTS users (id TEXT PRIMARY KEY, refresh TEXT, proof TEXT, ends INTEGER, email TEXT, subject TEXT UNIQUE)");
    // AUTOINCREMENT never gives the id of a deleted account to a new one, which matters because
    // DeleteUser leaves that player's rows in replies.
    database.Run("CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY AUTOINCREMENT, userId TEXT UNIQUE, country TEXT, created TEXT, token TEXT, device TEXT,"
                 " shardSession TEXT, blockEnd TEXT, blockReason TEXT, isTosConfirm INTEGER, isLoaded INTEGER, epoch INTEGER, home INTEGER, lastMove TEXT)");
    // In the order in which they were first stored.
    database.Run("CREATE TABLE IF NOT EXISTS rows (number INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, name TEXT, key TEXT, row TEXT, UNIQUE (player, name, key))");
    // The last request of each player and path. Whatever was in it, only its hash is kept.
    database.Run("CREATE TABLE IF NOT EXISTS replies (player TEXT, path TEXT, request TEXT, reply TEXT, isDelivered INTEGER, PRIMARY KEY (player, path))");
    database.Run("CREATE TABLE IF NOT EXISTS faults (number INTEGER PRIMARY KEY AUTOINCREMENT, path TEXT, kind TEXT, value INTEGER)");
}

DateTime GameServer::Now()
{
    constexpr int korea = 9;
    return DateTime::FromUnixMilliseconds(Milliseconds()) + TimeSpan{ (korea + std::stoll(Setting("clock", "0"))) * TimeSpan::hour };
}

// --- who asks --------------------------------------------------------------------------------------------------------

GameServer::Account GameServer::Find(const Json& playerId)
{
    // The id is compared as text, so a playerId that is no number finds nobody instead of failing.
    // The columns are read by position below; a new one has to be added to the SELECT, to Account
    // and to the return together.
    const auto rows = database.Run("SELECT id, userId, country, created, token, device, shardSession, blockEnd, blockReason, isTosConfirm, isLoaded, epoch, home, lastMove FROM accounts"
                                   " WHERE CAST(id AS TEXT) = ?", { playerId.Plain() });
    if (rows.empty())
        throw Refused{ wrongRequest, "no such player" };
    const Database::Row& row = rows[0];
    return { std::stoll(row[0]), row[1], row[2], row[3], row[4], row[5], row[6], row[7], row[8], row[9] == "1", row[10] == "1", std::stoi(row[11]), std::stoi(row[12]), row[13] };
}

GameServer::Account GameServer::Check(const Json& fields)
{
    Account account = Find(fields["playerId"]);
    if (account.token != Seal(fields["token"].Plain()))
        throw Refused{ wrongToken, "another sign-in has followed" };
    return account;
}

std::string GameServer::Prove(const Json& userId, const Json& idToken)
{
    const std::string proven = findUser ? findUser(idToken.String())
        : database.Find("SELECT id FROM users WHERE proof = ? AND ends > ?", { Seal(idToken.String()), Milliseconds() });
    // Find gives an empty text for an unknown or expired proof. That is refused by itself, because
    // it would otherwise equal an empty userId.
    if (proven.empty() || proven != userId.String())
        throw Refused{ wrongRequest, "not signed in" };
    return userId.String();
}

Json GameServer::Row(const Account& account)
{
    const std::string id = std::to_string(account.id);
    // Worked out at each call, so a block ends by itself when its date has passed. As Now includes
    // the clock setting, putting the clock forward shortens blocks.
    const bool isBlock = DateTime::Parse(account.blockEnd) > Now();
    return Json::Object{ { "user_account_id", id }, { "user_id", account.userId }, { "uid", id }, { "nickname", "Hero" + id }, { "country", account.country },
                         { "create_date", account.created }, { "isTosConfirm", account.isTosConfirm }, { "isBlock", isBlock }, { "block_end_date", account.blockEnd },
                         { "block_reason", account.blockReason }, { "isReview", false }, { "start_server_id", 1 }, { "current_server_id", account.home }, { "pending_server_id", 0 },
                         { "server_session_epoch", account.epoch } };
}

static Json SignInError(const char* word) { return Json::Object{ { "error", Json::Object{ { "message", word } } } }; }

// "id_token=...&providerId=google.com&...": the stand-in for a provider proves itself by the key that client and server share.
// Gives the user who belongs to that account, after linking the guest whose token came along.
std::string GameServer::FindProviderUser(const Json& fields)
{
    // From "id_token=X&providerId=google.com&a=b", where X decrypts to a person with the sub 1234,
    // comes the subject "google.com:1234".
    const std::string body = fields["postBody"].String(), begin = "id_token=", middle = "&providerId=";
    const std::size_t end = body.find(middle);
    if (!body.starts_with(begin) || end == std::string::npos)
        return {};
    const Json person = Json::Parse(Ostrelle::OsCrypto::DecryptData(body.substr(begin.size(), end - begin.size())));
    const std::size_t provider = end + middle.size();
    // Without a further "&" the count becomes npos less provider, still far more than what is
    // left, and substr stops at the end of the body.
    const std::string subject = body.substr(provider, body.find('&', provider) - provider) + ":" + person["sub"].String();
    std::string id = database.Find("SELECT id FROM users WHERE subject = ?", { subject });
    if (fields["idToken"]) {
        const std::string guest = database.Find("SELECT id FROM users WHERE proof = ? AND ends > ?", { Seal(fields["idToken"].String()), Milliseconds() });
        // The guest's proof must still hold, and the provider's account must belong to nobody or
        // to this same guest, so linking a second time succeeds. An empty result makes SignIn
        // answer with an error.
        if (guest.empty() || (!id.empty() && id != guest))
            return {};
        id = guest;
    } else if (id.empty())
        database.Run("INSERT INTO users (id) VALUES (?)", { id = NewGuid() });
    database.Run("UPDATE users SET subject = ?, email = ? WHERE id = ?", { subject, person["email"].String(), id });
    return id;
}

Json GameServer::SignIn(const std::string& operation, const Json& fields)
{
    try {
        std::string id;
        if (operation == "accounts:signUp")
            database.Run("INSERT INTO users (id) VALUES (?)", { id = NewGuid() });
        else if (operation == "accounts:signInWithIdp") {
            id = FindProviderUser(fields);
            if (id.empty())
                return SignInError(fields["idToken"] ? "FEDERATED_USER_ID_ALREADY_LINKED" : "INVALID_IDP_RESPONSE");
        }
        else if (operation == "token")
            id = database.Find("SELECT id FROM users WHERE refresh = ?", { Seal(fields["refresh_token"].String()) });
        else if (operation == "accounts:delete")
            id = database.Find("SELECT id FROM users WHERE proof = ? AND ends > ?", { Seal(fields["idToken"].String()), Milliseconds() });
        else
            return SignInError("OPERATION_NOT_ALLOWED");
        if (id.empty())
            return SignInError("INVALID_ID_TOKEN");
        if (operation == "accounts:delete") {
            // This ends the sign-in alone. The player's account and rows stay until DeleteUser is
            // asked.
            database.Run("DELETE FROM users WHERE id = ?", { id });
            return Json::EmptyObject();
        }
        // A refresh token stays good, so that a lost reply costs nobody his account.
        const std::string proof = NewGuid() + NewGuid(), refresh = operation == "token" ? fields["refresh_token"].String() : NewGuid() + NewGuid();
        // There is one proof for each user, so a new one ends the former at once, even if its hour
        // wasn't over. Proofs last 3600 * 1000 = 3,600,000 milliseconds.
        database.Run("UPDATE users SET refresh = ?, proof = ?, ends = ? WHERE id = ?", { Seal(refresh), Seal(proof), Milliseconds() + proofSeconds * 1000LL, id });
        const std::string lifetime = std::to_string(proofSeconds);
        if (operation == "token")
            return Json::Object{ { "user_id", id }, { "id_token", proof }, { "refresh_token", refresh }, { "expires_in", lifetime } };
        const std::string email = database.Find("SELECT email FROM users WHERE id = ?", { id });
        return Json::Object{ { "localId", id }, { "email", email }, { "idToken", proof }, { "refreshToken", refresh }, { "expiresIn", lifetime } };
    } catch (const std::exception& error) {
        std::fprintf(stderr, "sign-in: %s\n", error.what());
        return SignInError("INTERNAL_ERROR");
    }
}

// --- the player's state ----------------------------------------------------------------------------------------------

// Columns that weren't sent keep their values.
void GameServer::Merge(const Account& account, const PlayerTable& table, const Json& row)
{
    if (!row.IsObject())
        throw Refused{ wrongRequest, std::string(table.name) + " has a row that is none" };
    const std::string name(table.name), key = KeyText(table.keys, row, table.name);
    const std::string before = database.Find("SELECT row FROM rows WHERE player = ? AND name = ? AND key = ?", { account.id, name, key });
    // Stored {"id":1,"gold":5,"level":2} and sent {"id":1,"gold":9} give
    // {"id":1,"gold":9,"level":2}.
    Json whole = before.empty() ? Json::EmptyObject() : Json::Parse(before);
    for (const auto& [column, value] : row.Members())
        whole.Set(column, value);
    // Updating on conflict keeps the row's number, by which AllDatas sorts. INSERT OR REPLACE
    // would delete the row and add it with a new number at the end.
    database.Run("INSERT INTO rows (player, name, key, row) VALUES (?, ?, ?, ?) ON CONFLICT (player, name, key) DO UPDATE SET row = excluded.row",
                 { account.id, name, key, whole.Text() });
}

std::string GameServer::Setting(const std::string& name, const std::string& otherwise)
{
    const std::string value = database.Find("SELECT value FROM settings WHERE name = ?", { name });
    return value.empty() ? otherwise : value;
}
void GameServer::Set(const std::string& name, const std::string& value) { database.Run("INSERT OR REPLACE INTO settings VALUES (?, ?)", { name, value }); }

Json GameServer::MaintenanceRows()
{
    if (Setting("maintenance", "off") != "on")
        return Json::EmptyArray();
    return List(Json::Object{ { "maintenance_message", "서버 점검 중입니다." }, { "maintenance_message_en", "The server is under maintenance." },
                              { "maintenance_message_zhcht", "伺服器維護中。" } });
}

// --- the paths -------------------------------------------------------------------------------------------------------

struct Paths {
    using Fields = const Json&;
    enum When { Always, UnlessMaintenance };
    enum Again { Harmless, Once }; // may the same request be carried out a second time?
    struct Path { Json (*answer)(GameServer&, Fields); When when = UnlessMaintenance; Again again = Harmless; };

    static Json Connect(GameServer&, Fields) { return Reply(nullptr); }
    static Json ContentsBlocks(GameServer& server, Fields)
    {
        constexpr std::string_view begin = "contents ";
        Json rows = Json::EmptyArray();
        // Only parts that are switched off are listed; "contents 12" with the value off gives the
        // contentsId "12". A part without a setting doesn't appear.
        for (const Database::Row& row : server.database.Run("SELECT name FROM settings WHERE name LIKE 'contents %' AND value = 'off'"))
            rows.Add(Json::Object{ { "country", "KR" }, { "contentsId", row[0].substr(begin.size()) }, { "enabled", false } });
        return Reply(rows);
    }
    static Json Version(GameServer& server, Fields) { return Reply(List(Json::Object{ { "android_version", server.Setting("version", "1.0.0") } })); }
    static Json Coupons(GameServer& server, Fields)
    {
        return Reply(Json::Object{ { "android_version", server.Setting("version", "1.0.0") }, { "isiOSCouponOn", true }, { "is_web_shop", false } });
    }
    static Json Time(GameServer& server, Fields) { return Reply(Json::Object{ { "currTime", server.Now().Text() } }); }
    static Json ChartFiles(GameServer& server, Fields)
    {
        return Reply(Json::Object{ { "game_data_url", server.download.url }, { "game_data_checksum", server.download.checksum } });
    }
    static Json Maintenance(GameServer& server, Fields)
    {
        const Json rows = server.MaintenanceRows();
        return Reply(rows, rows.Count() ? maintenance : success);
    }

    // A new token: whoever had the last one is out.
    static Json UserInfo(GameServer& server, Fields fields)
    {
        const std::string userId = server.Prove(fields["userId"], fields["idToken"]);
        Database& database = server.database;
        std::string id = database.Find("SELECT id FROM accounts WHERE userId = ?", { userId });
        if (id.empty()) {
            database.Run("INSERT INTO accounts (userId, country, created, blockEnd, blockReason, isTosConfirm, epoch, home) VALUES (?, ?, ?, ?, '', 0, 0, 1)",
                         { userId, fields["country"].Plain(), server.Now().Text(), DateTime().Text() });
            id = std::to_string(database.LastId());
            const GameServer::Account account = server.Find(id);
            // Apart from User_PlayerInfo, start rows are empty objects. Such a table must have no
            // key columns: KeyText would refuse, and the new account would go with the uncommitted
            // transaction.
            for (const PlayerTable& table : PlayerTables())
                if (table.kind == PlayerTable::StartRow)
                    server.Merge(account, table, table.name == "User_PlayerInfo" ? newPlayer : Json::EmptyObject());
        }
        std::random_device random;
        const int token = std::uniform_int_distribution(1, INT32_MAX)(random);
        // Clearing the session and isLoaded makes the new client go through Enter and AllDatas
        // before Save takes anything from it.
        database.Run("UPDATE accounts SET token = ?, device = ?, shardSession = '', isLoaded = 0 WHERE id = ?", { Seal(std::to_string(token)), fields["device_id"].Plain(), std::stoll(id) });

        const GameServer::Account account = server.Find(id);
        Json row = server.Row(account);
        row.Set("token", token);
        Json reply = Reply(List(row));
        reply.Set("serverState", Json::Object{ { "startServerId", 1 }, { "currentServerId", account.home }, { "pendingServerId", 0 }, { "sessionEpoch", account.epoch } });
        Json servers = Json::EmptyArray();
        for (int id = 1; id <= serverCount; id++) {
            // A server without a setting has the state 0, which Move also demands of its target.
            // With home 1 and no settings, server 1 has the character, and server 2 is recommended
            // and can be moved to.
            const int state = std::stoi(server.Setting("world " + std::to_string(id), "0"));
            servers.Add(Json::Object{ { "serverId", id }, { "serverName", "Quorvane " + std::to_string(id) }, { "state", state }, { "openDate", account.created }, { "serverUrl", LocalServer::baseUrl },
                                      { "isRecommend", int{ id == serverCount } }, { "hasCharacter", int{ id == account.home } }, { "canEnter", 1 }, { "canCreate", 1 }, { "canMove", int{ id != account.home && state == 0 } } });
        }
        reply.Set("servers", servers);
        return reply;
    }
    static Json DeleteUser(GameServer& server, Fields fields)
    {
        const GameServer::Account account = server.Check(fields);
        if (account.userId != fields["userId"].String())
            throw Refused{ wrongRequest, "the account is another user's" };
        // Rows and account go in one transaction. The stored reply stays behind in replies, so a
        // second attempt is answered from there although Check would no longer find the player.
        server.database.Run("DELETE FROM rows WHERE player = ?", { account.id });
        server.database.Run("DELETE FROM accounts WHERE id = ?", { account.id });
        return Reply(nullptr);
    }
    // A guest has become the account of a provider, under the same user id.
    static Json ChangeUser(GameServer& server, Fields fields)
    {
        // No token is asked for: the proof of the user id takes its place. Nothing is written, as
        // the account already carries that id.
        const GameServer::Account account = server.Find(fields["playerId"]);
        if (server.Prove(fields["userId"], fields["idToken"]) != account.userId)
            throw Refused{ otherUser, "the account is another user's" };
        return Reply(List(server.Row(account)));
    }
    // The player takes everything along. His session ends: the next start signs in over there.
    static Json Move(GameServer& server, Fields fields)
    {
        const GameServer::Account account = server.Check(fields);
        const std::string key = fields["idempotencyKey"].Plain();
        const std::int64_t target = fields["targetServerId"].Integer();
        // Must come before the tests of the target: after a move from 1 to 2 the same request
        // would fail, since 2 is now home. Two paths lead here and replies are kept by path, so
        // this also catches a second attempt by the other path.
        if (!key.empty() && key == account.lastMove) // its reply was lost
            return Reply(nullptr);
        if (key.empty() || target < 1 || target > serverCount || target == account.home || server.Setting("world " + std::to_string(target), "0") != "0")
            throw Refused{ wrongRequest, "no move to server " + std::to_string(target) };
        server.database.Run("UPDATE accounts SET home = ?, lastMove = ?, shardSession = '', isLoaded = 0 WHERE id = ?", { target, key, account.id });
        return Reply(nullptr);
    }
    static Json Terms(GameServer& server, Fields fields)
    {
        GameServer::Account account = server.Find(fields["playerId"]);
        if (account.device != fields["device_id"].Plain()) // no token comes with it
            throw Refused{ wrongRequest, "signed in on another device" };
        server.database.Run("UPDATE accounts SET isTosConfirm = 1 WHERE id = ?", { account.id });
        account.isTosConfirm = true;
        return Reply(List(server.Row(account)));
    }

    static Json Enter(GameServer& server, Fields fields)
    {
        const GameServer::Account account = server.Check(fields);
        const std::string session = NewGuid();
        // A new session replaces the last one, and the epoch counts them. The copy in account
        // still has the old number: with 4 there, 5 is stored and 5 is sent.
        server.database.Run("UPDATE accounts SET shardSession = ?, epoch = epoch + 1, isLoaded = 0 WHERE id = ?", { Seal(session), account.id });
        return Reply(Json::Object{ { "shardSession", session }, { "serverId", account.home }, { "sessionEpoch", account.epoch + 1 } });
    }
    static Json AllDatas(GameServer& server, Fields fields)
    {
        const GameServer::Account account = server.Find(fields["playerId"]);
        // Enter stored the hash of the session it gave out. A later Enter, UserInfo or Move
        // overwrites it, and the older session fails here.
        if (account.shardSession != Seal(fields["shardSession"].String()))
            throw Refused{ wrongRequest, "a newer session has begun" };
        std::map<std::string, Json> rows;
        for (const Database::Row& row : server.database.Run("SELECT name, row FROM rows WHERE player = ? ORDER BY number", { account.id }))
            rows[row[0]].Add(Json::Parse(row[1]));
        Json::Object tables;
        // Goes by the list of tables and not by what is stored: a table without rows is sent as an
        // empty array, and stored rows whose name isn't on the list are left out.
        for (const PlayerTable& table : PlayerTables()) {
            const auto found = rows.find(std::string(table.name));
            tables.emplace_back(table.name, Json::Object{ { "returnValue", found == rows.end() ? Json::EmptyArray() : found->second } });
        }
        server.database.Run("UPDATE accounts SET isLoaded = 1 WHERE id = ?", { account.id });
        Json reply = Reply(Json::Object{ { "tableInfos", std::move(tables) } });
        reply.Set("serverId", account.home);
        reply.Set("sessionEpoch", account.epoch);
        return reply;
    }
    static Json Save(GameServer& server, Fields fields)
    {
        const GameServer::Account account = server.Check(fields);
        // Save is open during maintenance so that it can send these rows. Neither this reply nor
        // the one for a block is stored by Answer, so the same save is tried afresh when sent
        // again.
        if (const Json rows = server.MaintenanceRows(); rows.Count())
            return Reply(rows, maintenance);
        if (DateTime::Parse(account.blockEnd) > server.Now())
            return Reply(List(server.Row(account)), blocked);
        if (!account.isLoaded) // an empty client would save its emptiness
            throw Refused{ wrongRequest, "a save before the state was loaded" };
        std::string summary;
        // Members that are objects are taken for tables; token, playerId and other plain values
        // are passed over. A refusal in the middle also undoes the tables already merged, because
        // Answer never reaches its Commit.
        for (const auto& [name, table] : fields.Members()) {
            if (!table.IsObject())
                continue;
            const PlayerTable* known = FindPlayerTable(name);
            if (!known)
                throw Refused{ wrongRequest, "there is no table " + name };
            // What the client sends for such a table is dropped without a refusal, so the rest of
            // the save still counts.
            if (known->kind == PlayerTable::ServerWritten)
                continue;
            const Json& data = table["serverData"];
            const Json rows = data.IsObject() ? List(data) : data;
            if (!rows.IsArray())
                throw Refused{ wrongRequest, name + " without rows" };
            for (const Json& row : rows.Items())
                server.Merge(account, *known, row);
            summary += " " + name + " " + std::to_string(rows.Count());
        }
        if (fields["isOfflineSave"].Plain() == "1" || fields["isOfflineSave"].Bool())
            server.Merge(account, *FindPlayerTable("User_PlayerInfo"), Json::Object{ { "lastSaveTime", fields["lastSaveTime"] } });
        std::fprintf(stderr, "player %lld saves (%s):%s\n", static_cast<long long>(account.id), fields["url_name"].Plain().c_str(), summary.c_str());
        return Reply(Json::Object{ { "curr_server_time", server.Now().Text() } }, saved);
    }

    static const Path* Find(const std::string& path)
    {
        // Built once and not changed afterwards, so the pointer that Find returns stays good.
        // Enter is open to repetition, as a second run just begins a newer session.
        static const std::map<std::string, Path> paths{
            { "ServerDB/CheckConnect.php", { &Connect, Always } },
            { "ServerDB/GetVersion.php", { &Version, Always } },
            { "ChartFiles/GetChartFiles.php", { &ChartFiles, Always } },
            { "GameDB/GetContentsBlockInfo.php", { &ContentsBlocks, Always } },
            { "GameDB/Server/GetServerMaintenance.php", { &Maintenance, Always } },
            { "GameDB/Server/EnterServer.php", { &Enter, Always } },
            { "Utils/GetCurrTime.php", { &Time, Always } },
            { "UserDB/GetUserInfo.php", { &UserInfo, Always } },
            { "UserDB/SetTosConfirm.php", { &Terms } },
            { "UserDB/Coupon/IsCouponOn.php", { &Coupons } },
            { "UserDB/ChangeUserAccount.php", { &ChangeUser } },
            { "UserDB/DeleteUserAccount.php", { &DeleteUser, UnlessMaintenance, Once } },
            { "UserDB/RequestServerMove.php", { &Move, UnlessMaintenance, Once } },
            { "UserDB/ChangeUserServerMove.php", { &Move, UnlessMaintenance, Once } },
            { "GameDB/GetAllDatas.php", { &AllDatas } },
            { "GameDB/UpdateAllDatas.php", { &Save, Always, Once } }, // says itself why it can't
        };
        const auto found = paths.find(path);
        return found == paths.end() ? nullptr : &found->second;
    }
};

Json GameServer::Reject(const std::string& path, int code, const std::string& reason)
{
    std::fprintf(stderr, "%s refused: %s\n", path.c_str(), reason.c_str());
    return Json::Object{ { "isSuccess", false }, { "message", reason }, { "code", code }, { "errorCode", code }, { "errorKey", "" }, { "returnValue", nullptr } };
}

Json GameServer::Answer(const std::string& path, const Json& fields)
{
    try {
        const Paths::Path* known = Paths::Find(path);
        if (!known)
            return Reject(path, notBuilt, "nobody answers this path yet");
        // Opened before the tests, so that what they read and what the handler writes belong
        // together. A return or throw without Commit leaves nothing changed.
        Database::Transaction transaction(database);
        if (known->when == Paths::UnlessMaintenance && MaintenanceRows().Count())
            return Reject(path, maintenance, "maintenance");
        if (known->again == Paths::Harmless) {
            const Json reply = known->answer(*this, fields);
            transaction.Commit(); // first, so that nothing is promised and then lost
            return reply;
        }
        // The whole text of the fields is hashed, so a difference in any of them makes it another
        // request.
        const std::string player = fields["playerId"].Plain(), request = Seal(fields.Text());
        // Only an undelivered reply is given again; once Delivered has marked it, the same request
        // is carried out anew.
        const std::string before = database.Find("SELECT reply FROM replies WHERE player = ? AND path = ? AND request = ? AND isDelivered = 0", { player, path, request });
        if (!before.empty())
            return Json::Parse(before);
        const Json reply = known->answer(*this, fields);
        // One reply is kept for each player and path, and a newer request replaces it. Storing it
        // in the handler's transaction means that a change and its reply exist together or not at
        // all.
        if (reply["code"].Integer() < maintenance) // from there on nothing was done
            database.Run("INSERT OR REPLACE INTO replies VALUES (?, ?, ?, ?, 0)", { player, path, request, reply.Text() });
        transaction.Commit();
        return reply;
    } catch (const Refused& refused) {
        return Reject(path, refused.code, refused.reason);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", path.c_str(), error.what());
        return Reject(path, broken, "internal error");
    }
}

void GameServer::Delivered(const std::string& path, const Json& fields)
{
    // Path and fields must be those given to Answer, as the hash is made anew from them. If a
    // newer request has replaced the reply, nothing matches and nothing changes.
    if (const Paths::Path* known = Paths::Find(path); known && known->again == Paths::Once)
        database.Run("UPDATE replies SET isDelivered = 1 WHERE player = ? AND path = ? AND request = ?", { fields["playerId"].Plain(), path, Seal(fields.Text()) });
}
