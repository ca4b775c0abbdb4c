#pragma once
#include "engine/DateTime.h"
#include "engine/Json.h"
#include "server/Database.h"
#include <functional>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace GameServer {

// Thrown by whoever can't or won't answer. All that the request has changed so far is undone, and the client learns the
// number. Some numbers mean the same everywhere.
struct Refusal : std::runtime_error {
    enum Everywhere { Usual = 500, Maintenance = 300, Blocked = 301, WrongToken = 400 };
    Refusal(const std::string& why, int errorCode = Usual, Json returnValue = {})
        : std::runtime_error(why), errorCode(errorCode), returnValue(std::move(returnValue))
    {
    }
    int errorCode;
    Json returnValue; // what the client tells of it
};

// The player who asks. Accounts.h tells more of him.
struct Player {
    std::int64_t id = 0;    // 0: the request names nobody
    bool isProven = false;  // by his session; else he is only named
    int gameServer = 0;     // that he plays on
    bool hasLoaded = false; // his data, in this session
    bool isBlocked = false;
};

// A question of a client, with all that it takes to answer. Fields are read by name. One that is missing or of another kind
// refuses the request by itself.
struct Request {
    Database& database;
    const DateTime now; // in Korea, as all dates of the game
    const DateTime utc; // of the machine, which operators can't move
    const Json fields;
    const Player player;
    const std::string address; // of this server: "http://127.0.0.1:24710"
    const Json maintenance;    // what players read of it while there is one
    const std::string user;    // whom the sign-in service knows by the request's idToken, at paths with ProvesUser

    std::string Text(std::string_view field) const;
    std::string Text(std::string_view field, std::string otherwise) const { return fields[field] ? Text(field) : std::move(otherwise); }
    int Integer(std::string_view field) const;     // also from its digits in a text
    std::int64_t Id(std::string_view field) const; // of a player, a guild, an artifact
    double Number(std::string_view field) const;
    std::vector<std::int64_t> Ids(std::string_view field) const; // "3,5,5"
};

struct Reply {
    Reply(Json returnValue = {}, int code = 200) : returnValue(std::move(returnValue)), code(code) {}
    Json returnValue; // missing: the reply goes without
    int code;
    Json beside = Json::EmptyObject();                    // members beside returnValue
    std::string note;                                     // for the log
    std::function<void(Json& returnValue)> complete = {}; // long work that needs nothing of the server, which answers others meanwhile; at paths with MayRepeat
};

// What a path does differently from most.
enum Manner {
    // Asked a second time, it's simply done again. All others are done once, however often a client that got no answer
    // repeats itself.
    MayRepeat = 1,
    AnswersAlways = 2, // during maintenance, too: the start-up up to the question for it
    ShowsTrouble = 4,  // its caller tells the player of maintenance and of a blocked account
    IsPlain = 8,       // neither request nor reply is enciphered
    ForAnybody = 16,   // without a session's token; a player is at most named
    ProvesUser = 32,   // its idToken tells who the user is
    MayTakeLong = 64,  // some players wait for each other then, all others for none but one of them
};

struct Path {
    std::string_view name;
    Reply (*answer)(const Request&);
    int manners = 0;
    bool Has(Manner manner) const { return manners & manner; }
};

// All that a new path takes is its row and its function:
//     static Reply GetCafeLink(const Request& request) { ... }
//     static const Paths paths{ { "ServerDB/GetCafeLink.php", &GetCafeLink, MayRepeat } };
// A path without a row is refused, with a line in the log.
struct Paths {
    Paths(std::initializer_list<Path> paths);
    static const Path* Find(std::string_view name);
    static std::vector<std::string_view> Names();
};

}
