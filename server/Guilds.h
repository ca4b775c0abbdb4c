#pragma once
#include "server/Request.h"

// Who belongs to which guild and what he may do there.
namespace GameServer::Guilds {
enum Role { Plain, FirstDeputy, SecondDeputy, Master };

// The numbers of refusals, for which clients have a text each.
enum Refused {
    InGuildAlready = 410,
    NameTaken = 411,
    FoundingFailed = 412,
    HasApplied = 414,
    IsFull = 417,
    NotAllowed = 418,
    NotToExpel = 419,
    NotToRefuse = 420,
    CantLeave = 421,
    NoSuchGuild = 425,
    NotWithdrawn = 427,
    HasNone = 428,
    BadDescription = 429,
    BadNotice = 430,
    NoMembers = 431,
    DeputiesAreFull = 433,
    IsDeputy = 434,
    IsNoDeputy = 435,
    MembersRemain = 445,
    HeirIsNoDeputy = 448,
    HasGone = 449,
    NotTheMaster = 461,
    RenameTaken = 481
};

struct Membership {
    std::int64_t guild = 0; // 0: none
    Role role = Plain;
    DateTime joined;
    bool IsDeputy() const { return role == FirstDeputy || role == SecondDeputy; }
};
Membership Of(Database& database, std::int64_t player);
// Of the one who asks. Another guild than his own is refused.
Membership Own(const Request& request, int refusal = 442);
Membership OwnAsMaster(const Request& request, int refusal = NotTheMaster);
Membership OwnAsLeader(const Request& request); // or as one of the deputies

void Join(Database& database, DateTime now, std::int64_t player, std::int64_t guild, Role role = Plain);
// Of somebody who has applied. He hears of it by letter, whoever has answered him.
void Accept(Database& database, DateTime now, std::int64_t player, std::int64_t guild);
void Reject(Database& database, DateTime now, std::int64_t player, std::int64_t guild);
void Expel(Database& database, DateTime now, std::int64_t player); // he may join another one at once
void LetIn(Database& database, DateTime now);                      // whoever waits at the door of an open guild
// What the player's game takes out of his purse once it has the answer. His game may end before that.
void Pay(const Request& request, double diamonds);
bool CheckIn(Database& database, DateTime time, std::int64_t player, std::int64_t guild); // false: he has been there that day
void AddPoints(Database& database, std::int64_t player, std::int64_t guild, int points, int exp);
int RaidSeason(DateTime time);
// Of the invented members: what lies behind them when they are made, and a word for whoever joins.
void TellPast(Database& database, DateTime today);
void LookIn(Database& database, DateTime from, DateTime until); // within a day; who has been counted that day isn't again
void WriteBooks(Database& database, DateTime day);
void Greet(Database& database, DateTime now, std::int64_t newcomer, std::int64_t guild);
void Raid(Database& database, DateTime time, std::int64_t player, std::int64_t guild, int season, double damage);

// As clients keep them.
Json Row(Database& database, std::int64_t guild);
Json RankRow(Database& database, std::int64_t guild, std::int64_t place, double score);
Json MemberRow(Database& database, DateTime now, std::int64_t player);
Json History(Database& database, std::int64_t player); // which of the guild's rewards he has had
}
