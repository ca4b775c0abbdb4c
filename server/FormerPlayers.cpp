/*
 * Copies a former database into the present one in a single transaction: sign-ins first, then
 * accounts, then each player's saved rows. A mark in former_players goes in with them, and finding
 * any mark ends later calls at once with 0.
 */
#include "server/FormerPlayers.h"
#include "server/PlayerRows.h"
#include <filesystem>

using namespace GameServer;

static const SqlTables tables{ "former_players", { "CREATE TABLE former_players (file TEXT PRIMARY KEY) WITHOUT ROWID" } }; // that have moved in

// Both servers keep the same hashes of refresh tokens, so everybody stays signed in.
static void AddSignIns(Database& database, DateTime utc)
{
    database.Run("INSERT INTO sign_in_users SELECT id, ?1, ?1 FROM former.users", utc);
    database.Run("INSERT INTO sign_in_tokens SELECT refresh, id, ?, NULL FROM former.users WHERE refresh IS NOT NULL", utc);
    // instr finds the first colon, so a later one would stay in the second part.
    database.Run("INSERT INTO sign_in_links SELECT substr(subject, 1, instr(subject, ':') - 1), substr(subject, instr(subject, ':') + 1), id, email "
                 "FROM former.users WHERE subject IS NOT NULL"); // "google.com:1234"
}

static void AddRows(Database& database, const Player& player)
{
    PlayerRows rows(database, player);
    rows.AddStartRows(); // they have columns that the first server left out
    // Rows go in by their old numbers, and names without a present table are passed over.
    for (const SqlRow& row : database.All("SELECT name, row FROM former.rows WHERE player = ? ORDER BY number", player.id))
        if (const PlayerTable* table = FindPlayerTable(row[0].Text()))
            rows.Merge(*table, Json::Parse(row[1].Text()));
}

int GameServer::AddFormerPlayers(Database& database, DateTime utc, const std::string& formerFile)
{
    if (!std::filesystem::exists(formerFile) || database.First("SELECT 1 FROM former_players"))
        return 0;
    database.Run("ATTACH ? AS former", formerFile);
    int count = 0;
    {
        Database::Transaction transaction(database);
        AddSignIns(database, utc);
        // signed_in starts as the creation time, and account 7 gets the nickname "Hero7".
        database.Run("INSERT INTO accounts (id, user_id, country, nickname, created, signed_in, device, has_confirmed_terms, block_end, block_reason, first_server, game_server, epoch) "
                     "SELECT id, userId, country, 'Hero' || id, created, created, device, isTosConfirm, blockEnd, blockReason, 1, home, epoch FROM former.accounts");
        for (const SqlRow& account : database.All("SELECT id, home FROM former.accounts")) {
            AddRows(database, { .id = account[0].Integer(), .gameServer = static_cast<int>(account[1].Integer()) });
            count++;
        }
        database.Run("INSERT INTO former_players VALUES (?)", formerFile);
        transaction.Commit();
    }
    // SQLite refuses to detach inside an open transaction, which is why the block above has to end
    // first.
    database.Run("DETACH former");
    return count;
}
