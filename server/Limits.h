#pragma once
#include "engine/Json.h"

// How much a request may hold and a player may keep. Games stay far below: in a month of play the largest save has 134 rows of 16 tables, and
// there are 1,600 rows in all with 100 KB. Whoever owns all that there is has some 4,700, and each year adds 1,500 for letters and seasons.
// More would be no game's, and everybody else would wait for it.
namespace GameServer::Limits {
inline constexpr std::size_t requestBytes = 2 << 20,         // as it comes in, enciphered
    usualRequestBytes = 50'000,                              // a larger one may take long
    text = 50'000, names = 100, members = 200,               // bytes of a text and of a field's name, fields of an object
    list = 100, rows = 5000;                                 // entries of a list, and of all tables that a save changes
inline constexpr std::int64_t kept = 3 << 20, eachRow = 100; // bytes of all a player's rows, and what each weighs beside its text
inline constexpr double number = 1e300;                      // no score and no damage comes near

bool AreKept(const Json& fields); // by all that a request sends
}
