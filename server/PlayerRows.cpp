#include "server/PlayerRows.h"
#include "data/ItemTables.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/Suggest.h"
#include "server/Accounts.h"
#include "server/Limits.h"
#include "server/Operator.h"
#include <algorithm>
#include <unordered_map>

using namespace GameServer;

static const SqlTables tables{ "player_rows",
    {
        "CREATE TABLE player_rows (place INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, game_server INTEGER, name TEXT, row_key TEXT, data TEXT, "
        "UNIQUE (player, game_server, name, row_key))",
    } };

// Numbers count by their value, texts letter by letter: 3 is 3.0 and not "3".
static std::string KeyOf(const PlayerTable& table, const Json& row)
{
    Json key = Json::EmptyArray();
    for (std::string_view columns = table.keys; !columns.empty();) {
        const std::string_view column = TakeName(columns);
        const Json& value = row[column];
        if (!value.IsText() && !value.IsNumber() && !value.IsBool())
            throw Refusal(Format("a row of {0} has no {1}", table.name, column));
        const double number = value.IsBool() ? value.Bool() : value.Number();
        key.Add(value.IsReal() || value.IsBool() ? Json::Parse(PlainNumber(number)) : value);
    }
    return key.Text();
}

Json PlayerRows::Of(std::string_view table) const
{
    Json rows = Json::EmptyArray();
    for (const SqlRow& row :
        database.All("SELECT data FROM player_rows WHERE player = ? AND game_server = ? AND name = ? ORDER BY place", player.id, player.gameServer, table))
        rows.Add(Json::Parse(row[0].Text()));
    return rows;
}

PlayerRows::Texts PlayerRows::AllTexts() const
{
    return database.All("SELECT name, data FROM player_rows WHERE player = ? AND game_server = ? ORDER BY place", player.id, player.gameServer);
}
Json PlayerRows::Read(const Texts& texts)
{
    std::unordered_map<std::string, Json::Array> found;
    for (const SqlRow& row : texts)
        found[row[0].Text()].push_back(Json::Parse(row[1].Text()));
    Json::Object all;
    for (const PlayerTable& table : PlayerTables())
        all.emplace_back(table.name, Json::Object{ { "returnValue", std::move(found[std::string(table.name)]) } });
    return all;
}
std::int64_t PlayerRows::Weigh(const Texts& texts)
{
    std::int64_t weight = 0;
    for (const SqlRow& row : texts)
        weight += Limits::eachRow + row[1].Length();
    return weight;
}

void PlayerRows::Merge(const PlayerTable& table, const Json& row)
{
    if (!row.IsObject())
        throw Refusal("a row of " + std::string(table.name) + " is none");
    const std::string key = KeyOf(table, row);
    const auto stored = database.First(
        "SELECT place, data FROM player_rows WHERE player = ? AND game_server = ? AND name = ? AND row_key = ?", player.id, player.gameServer, table.name, key);
    Json merged = stored ? Json::Parse((*stored)[1].Text()) : Json::EmptyObject();
    for (const auto& [column, value] : row.Members())
        merged.Set(column, value);
    const std::string text = merged.Text();
    growth += static_cast<std::int64_t>(text.size()) + (stored ? -(*stored)[1].Length() : Limits::eachRow);
    if (stored) {
        database.Run("UPDATE player_rows SET data = ? WHERE place = ?", text, (*stored)[0].Integer());
        return;
    }
    database.Run(
        "INSERT INTO player_rows (player, game_server, name, row_key, data) VALUES (?, ?, ?, ?, ?)", player.id, player.gameServer, table.name, key, text);
    if (table.kind != PlayerTable::Numbered)
        return;
    const std::int64_t place = database.LastId();
    merged.Set("uid", place);
    merged.Set("playerId", std::to_string(player.id));
    database.Run("UPDATE player_rows SET data = ? WHERE place = ?", merged.Text(), place);
}

void PlayerRows::Remove(std::string_view table, const Json& key)
{
    database.Run("DELETE FROM player_rows WHERE player = ? AND game_server = ? AND name = ? AND row_key = ?", player.id, player.gameServer, table,
        KeyOf(*FindPlayerTable(table), key));
}

Json PlayerRows::Find(std::string_view table, const Json& key) const
{
    const auto stored = database.First("SELECT data FROM player_rows WHERE player = ? AND game_server = ? AND name = ? AND row_key = ?", player.id,
        player.gameServer, table, KeyOf(*FindPlayerTable(table), key));
    return stored ? Json::Parse((*stored)[0].Text()) : Json();
}
void PlayerRows::Add(std::string_view table, const Json& key, std::string_view column, double amount)
{
    Json changed = key;
    changed.Set(column, std::max(0.0, Find(table, key)[column].Number() + amount));
    Merge(table, changed);
}
void PlayerRows::AddPieces(std::string_view table, const Json& key, double count)
{
    Json piece = Find(table, key);
    if (!piece) {
        piece = key;
        piece.Set("level", 1);
        count--;
    }
    piece.Set("amount", piece["amount"].Number() + count);
    Merge(table, piece);
}
static Json ItemKey(Name dataId)
{
    const MetaItemInfo* row = FirstOf(MetaInfoManager::metaItemInfos, dataId, &MetaItemInfo::dataId);
    return Json::Object{ { "itemId", row ? row->id : -1 } };
}

namespace {
struct ItemPlace {
    const char* table;
    Json key;
    const char* column;
};
}
static ItemPlace PlaceOf(Name dataId)
{
    // These stand in the player's own row.
    static const std::pair<Name, const char*> own[] = { { "item_gold", "gold" }, { "item_dia", "dia" }, { "item_exp", "exp" } };
    if (const auto money = std::ranges::find(own, dataId, &std::pair<Name, const char*>::first); money != std::end(own))
        return { "User_PlayerInfo", Json::EmptyObject(), money->second };
    return { "User_ItemInfo", ItemKey(dataId), "itemAmount" };
}
double PlayerRows::AmountOf(Name dataId) const
{
    const ItemPlace place = PlaceOf(dataId);
    return Find(place.table, place.key)[place.column].Number();
}
void PlayerRows::AddItems(const ItemAmounts& goods)
{
    for (const ItemAmount& item : goods) {
        const ItemPlace place = PlaceOf(item.itemId);
        Add(place.table, place.key, place.column, item.amount);
    }
}
void PlayerRows::SetItem(Name dataId, double amount)
{
    Json row = ItemKey(dataId);
    row.Set("itemAmount", amount);
    Merge("User_ItemInfo", row);
}
void PlayerRows::Pay(const ItemAmounts& prices)
{
    for (const ItemAmount& price : prices) {
        if (AmountOf(price.itemId) < price.amount)
            throw Refusal(Format("the purse holds less than {0} {1}", PlainNumber(price.amount), price.itemId.Text()));
        AddItems({ { price.itemId, -price.amount } });
    }
}

// -1 where 0 is a thing of its own: the client gives a new player his first icon and frame. Resets that have never been
// run are due at once.
void PlayerRows::AddStartRows()
{
    constexpr std::string_view usual = R"({"day":0,"isReceiveToday":0})";
    const std::pair<std::string_view, std::string_view> startRows[] = {
        { "User_PlayerInfo",
            R"({"level":1,"exp":0,"gold":0,"dia":0,"currentStageLevel":1,"currentHighLevel":1,"savedStageLevel":0,"currentTacticsPreset":0,)"
            R"("isPrologue":0,"isInfluence":0,"lastSaveTime":"0001-01-01 00:00:00","lastAdShowTime":"0001-01-01 00:00:00","disconnectMaxDay":0,)"
            R"("selectEssencePreset":0,"selectPerkPreset":1,"selectContentsOptionPreset":1,"equipTitleId":-1,"equipIconId":-1,"equipFrameId":-1,)"
            R"("currArtifactSummonTime":0,"combat_point":0,"dealRankHighScore":0,"bisamuncheonRankHighScore":0})" },
        { "User_ContentsTimerInfo",
            R"({"prevDailyInitTime":"0001-01-01 00:00:00","prevWeeklyInitTime":"0001-01-01 00:00:00",)"
            R"("prevMonthlyInitTime":"0001-01-01 00:00:00","dailyReceiveTickets":"","firstReceiveTickets":""})" },
    };
    for (const PlayerTable& table : PlayerTables()) {
        if (table.kind != PlayerTable::StartRow)
            continue;
        const auto* own = std::ranges::find(startRows, table.name, &std::pair<std::string_view, std::string_view>::first);
        Merge(table, Json::Parse(own == std::end(startRows) ? usual : own->second));
    }
}

// --- operator commands -----------------------------------------------------------------------------------------------

static const PlayerTable& FindTable(const std::string& name)
{
    if (const PlayerTable* table = FindPlayerTable(name))
        return *table;
    std::vector<std::string_view> names;
    for (const PlayerTable& table : PlayerTables())
        names.push_back(table.name);
    throw std::invalid_argument("there is no table " + name + DidYouMean(name, names));
}

static std::string ShowOrSet(Database& database, DateTime, const Arguments& arguments)
{
    PlayerRows rows(database, Accounts::Find(database, arguments.Text(0)));
    if (arguments.Count() < 2) {
        std::string text;
        for (const auto& [table, stored] : PlayerRows::Read(rows.AllTexts()).Members())
            if (const std::size_t count = stored["returnValue"].Count())
                text += Format("{0}{1} {2}", text.empty() ? "" : "\n", table, count);
        return text;
    }
    const PlayerTable& table = FindTable(arguments.Text(1));
    if (arguments.Count() > 2)
        rows.Merge(table, Json::Parse(arguments.Rest(2)));
    return rows.Of(table.name).Text();
}

static std::string StateFile(const Arguments& arguments) { return "states/" + arguments.Text(1) + ".json"; }

static std::string KeepState(Database& database, DateTime, const Arguments& arguments)
{
    const Player player = Accounts::Find(database, arguments.Text(0));
    if (!Files::Write(StateFile(arguments), PlayerRows::Read(PlayerRows(database, player).AllTexts()).Text()))
        throw std::runtime_error("the file can't be written");
    return Format("the state of {0} is in {1}", Accounts::Nickname(database, player.id), Files::Path(StateFile(arguments)));
}

static std::string RestoreState(Database& database, DateTime, const Arguments& arguments)
{
    const Player player = Accounts::Find(database, arguments.Text(0));
    const auto text = Files::Read(StateFile(arguments));
    if (!text)
        throw std::invalid_argument("there is no state " + arguments.Text(1));
    const Json state = Json::Parse(*text);
    database.Run("DELETE FROM player_rows WHERE player = ? AND game_server = ?", player.id, player.gameServer);
    int count = 0;
    for (const auto& [name, table] : state.Members())
        for (const Json& row : table["returnValue"].Items()) {
            PlayerRows(database, player).Merge(FindTable(name), row);
            count++;
        }
    // His running game would save over it.
    database.Run("UPDATE accounts SET token = NULL, session = NULL, has_loaded = 0 WHERE id = ?", player.id);
    return Format("{0} has {1} other rows from now on and must sign in again", Accounts::Nickname(database, player.id), count);
}

static const OperatorCommands commands{
    { "rows", "PLAYER [TABLE [ROW]]: the saved rows; a ROW as JSON changes the one with its key or adds it", &ShowOrSet },
    { "keep", "PLAYER NAME: a copy of his state, in a file", &KeepState },
    { "restore", "PLAYER NAME: gives him that state, whoever's it was", &RestoreState },
};
