#pragma once
#include <span>
#include <string_view>

// The tables of a player's state, as client and server know them: each record is a row, found by its key columns.
// In the order in which they are loaded.
struct PlayerTable {
    std::string_view name;
    std::string_view keys; // "equipType, itemId"; none: one row for each player
    enum Kind {
        Usual,
        StartRow,      // the server makes the first row for a new account
        ServerWritten, // the client reads it only
        SentAlone,     // its one row is saved as an object, not as a list
        Numbered,      // the server gives each new row a `uid` of its own and its `playerId`
    } kind = Usual;
    std::string_view serverColumn = {}; // that a save doesn't change
};
std::span<const PlayerTable> PlayerTables();
const PlayerTable* FindPlayerTable(std::string_view name);
