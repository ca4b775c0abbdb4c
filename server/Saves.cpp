/*
 * Loads all data of a player at once and stores the rows that his client has changed. A load marks
 * the account as loaded, and a save is refused without that, so the load must come first in a
 * session. Both keep the account's weight, which limits how much one player may store. Static
 * objects in other files add watchers of saved tables and further lists to the load, and a short
 * history of saves is kept for an operator command.
 */
#include "server/Saves.h"
#include "engine/Format.h"
#include "server/Accounts.h"
#include "server/Limits.h"
#include "server/Operator.h"
#include "server/PlayerRows.h"

using namespace GameServer;

static const SqlTables tables{ "saves",
    {
        "CREATE TABLE saves (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, time TEXT, reason TEXT, changes TEXT)",
    } };

static std::multimap<std::string_view, SavedRowWatcher::Watch>& Watchers()
{
    // A multimap, since several features may watch the same table.
    static std::multimap<std::string_view, SavedRowWatcher::Watch> watchers;
    return watchers;
}
SavedRowWatcher::SavedRowWatcher(const char* table, Watch watch) { Watchers().emplace(table, watch); }

// The client asks for all of them, also for one whose feature gives nothing.
static std::map<std::string_view, LoadedList::Read>& LoadedLists()
{
    static std::map<std::string_view, LoadedList::Read> lists{ { "buildInfos", nullptr }, { "artifactInfos", nullptr }, { "artifactEquipInfo", nullptr } };
    return lists;
}
// Takes the place of a nullptr above or adds a new name. A name still without a function is
// answered with an empty array.
LoadedList::LoadedList(const char* name, Read read) { LoadedLists()[name] = read; }

static Reply GetAllDatas(const Request& request)
{
    const Player& player = request.player;
    if (!request.fields["shardSession"]) // a present token alone may come from before the player entered
        throw Refusal("the request names no session");
    const auto epoch = request.database.First("SELECT epoch FROM accounts WHERE id = ?", player.id);
    PlayerRows::Texts texts = PlayerRows(request.database, player).AllTexts();
    // A load weighs everything anew, while a save only adds its growth. The weighing must come
    // before the texts are moved away below.
    request.database.Run("UPDATE accounts SET has_loaded = 1, weight = ? WHERE id = ?", PlayerRows::Weigh(texts), player.id);
    Reply reply(Json::EmptyObject());
    // Parsing the rows is left for later, when the turn has been given back. The function owns the
    // texts and uses no database, since others work on that by then.
    reply.complete = [texts = std::move(texts)](Json& returnValue) { returnValue.Set("tableInfos", PlayerRows::Read(texts)); };
    for (const auto& [name, read] : LoadedLists())
        reply.returnValue.Set(name, read ? read(request.database, player) : Json::EmptyArray());
    reply.beside.Set("serverId", player.gameServer);
    reply.beside.Set("sessionEpoch", (*epoch)[0].Integer());
    return reply;
}

// All rows of the request or none. What can't be stored as it was meant is refused: the client keeps it for the next save,
// while a silent repair would lose progress that nobody sees.
static Reply UpdateAllDatas(const Request& request)
{
    const Player& player = request.player;
    if (!player.hasLoaded)
        throw Refusal("the player's data have not been loaded in this session");

    PlayerRows rows(request.database, player);
    std::string changes;
    for (const auto& [name, payload] : request.fields.Members()) {
        if (!payload.IsObject() && !payload.IsArray()) // who saves, and why
            continue;
        const PlayerTable* table = FindPlayerTable(name);
        const Json& sent = payload["serverData"];
        if (!table || (!sent.IsArray() && !sent.IsObject()))
            throw Refusal(table ? "no rows in " + name : "there is no table " + name);
        // Passed over and not refused, so the other tables of the request are still saved.
        // Watchers don't hear of these rows either.
        if (table->kind == PlayerTable::ServerWritten)
            continue;
        // A single row may come as a bare object and becomes a list of one. It is a copy, because
        // the loop takes a column out of rows whose request is const.
        Json::Array changed = sent.IsArray() ? sent.Items() : Json::Array{ sent };
        for (Json& row : changed) {
            if (!table->serverColumn.empty())
                row.Remove(table->serverColumn);
            rows.Merge(*table, row);
        }
        // Watchers run when all rows of their table are merged, but before the tables that follow
        // in the request. They see the rows without the server's column.
        for (auto [watcher, end] = Watchers().equal_range(table->name); watcher != end; ++watcher)
            watcher->second(request, changed);
        changes += Format("{0}{1} {2}", changes.empty() ? "" : ", ", name, changed.size());
    }
    if (request.fields["isOfflineSave"].Integer() == 1) {
        const DateTime saved = DateTime::Parse(request.Text("lastSaveTime"));
        if (saved.IsEmpty())
            throw Refusal("lastSaveTime is no date");
        rows.Merge("User_PlayerInfo", Json::Object{ { "lastSaveTime", saved.Text() } });
    }
    // RETURNING gives the sum after the change. Only a save that grows can be refused for it, so a
    // player above the limit can still store what keeps his data the same size or makes them
    // smaller. The refusal undoes this update, too.
    const auto weight = request.database.First("UPDATE accounts SET weight = weight + ? WHERE id = ? RETURNING weight", rows.Growth(), player.id);
    if (rows.Growth() > 0 && (*weight)[0].Integer() > Limits::kept)
        throw Refusal("nobody keeps so much");

    constexpr int most = 1000;
    const std::string reason = request.Text("url_name", "");
    request.database.Run("INSERT INTO saves (player, time, reason, changes) VALUES (?, ?, ?, ?)", player.id, request.now, reason, changes);
    // LastId is that of the insert above, so the order matters. After id 1500 all up to 500 go,
    // and 501 to 1500 stay: a thousand for all players together.
    request.database.Run("DELETE FROM saves WHERE id <= ?", request.database.LastId() - most);

    constexpr int stored = 201;
    Reply reply(Json::Object{ { "curr_server_time", request.now.Text() } }, stored);
    reply.note = reason + ": " + changes;
    return reply;
}

// Saving lacks MayRepeat, so its reply is kept and a save that is sent again under the same key
// isn't merged twice.
static const Paths paths{
    { "GameDB/GetAllDatas.php", &GetAllDatas, MayRepeat | MayTakeLong },
    { "GameDB/UpdateAllDatas.php", &UpdateAllDatas, ShowsTrouble },
};

static std::string LastSaves(Database& database, DateTime, const Arguments& arguments)
{
    std::string text;
    // Sorted by id and not by time, as ids grow with each save whatever the clock shows.
    for (const SqlRow& row :
        database.All("SELECT time, player, reason, changes FROM saves ORDER BY id DESC LIMIT ?", static_cast<int>(arguments.Number(0, 10))))
        text += Format(
            "{0}{1} {2} {3}: {4}", text.empty() ? "" : "\n", row[0].Text(), Accounts::Nickname(database, row[1].Integer()), row[2].Text(), row[3].Text());
    return text.empty() ? "nobody has saved yet" : text;
}
static const OperatorCommands commands{ { "saves", "[COUNT]: the last ones, newest first", &LastSaves } };
