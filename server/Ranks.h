#pragma once
#include "data/GuildTables.h"
#include "server/Request.h"

// Boards of any kind: each player has one score on one. Of equal ones the earlier stands first.
namespace GameServer::Ranks {
void Set(Database& database, std::string_view board, std::int64_t player, double score, DateTime time);
Json Row(Database& database, const SqlRow& score, std::int64_t place);               // of a player, his score and his second one
Json Best(Database& database, std::string_view board);                               // the first hundred, as clients list them
std::int64_t Place(Database& database, std::string_view board, std::int64_t player); // 0: none
Json Own(Database& database, std::string_view board, std::int64_t player);           // his row in a list, or an empty one
// What the places are worth comes by mail, once for each `due`. `letter` names its texts: "mail_rankStage".
void SendRewards(Database& database, DateTime due, std::string_view board, const MetaRows<MetaRankRewardInfo>& rewards, const std::string& letter);

// Boards that show the last counting. Until the next one a player's best result waits.
void Wait(Database& database, DateTime time, std::string_view waitingBoard, std::int64_t player, double score, double subScore = 0);
void CountAll(Database& database, DateTime now); // at once, without rewards
}
