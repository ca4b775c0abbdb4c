#pragma once
#include "engine/DateTime.h"
#include "engine/Json.h"
#include "server/Database.h"
#include <functional>
#include <optional>
#include <string>

struct PlayerTable;

// Keeps the accounts and the states of their players, and answers what clients ask. One request at a time, each in a
// transaction of its own: it is done wholly or not at all. A path is one row of the table in GameServer.cpp.
class GameServer {
public:
    // The tables that players download: their address and checksum.
    struct Download { std::string url, checksum; };

    GameServer(const std::string& databasePath, Download download);

    // The reply, or the refusal, which has `isSuccess` false. Never throws.
    Json Answer(const std::string& path, const Json& fields);
    // The reply has reached the client. Until then the same request again is the client's second attempt: it gets the same reply,
    // and nothing is done twice.
    void Delivered(const std::string& path, const Json& fields);
    // The sign-in service of this machine, in the form of the real one. `error` is a member of a refusal.
    Json SignIn(const std::string& operation, const Json& fields);

    // The user to whom a proof belongs, when another sign-in service has given it. None: this server's own.
    std::function<std::string(const std::string& idToken)> findUser;

    // What an operator may do; the answer says what has changed.
    //     clock HOURS                   forward only
    //     maintenance on|off
    //     version NUMBER                the lowest that may play
    //     contents ID on|off            a part of the game
    //     world ID open|full|maintenance|closed    a game server of the players' list
    //     block PLAYER DAYS REASON      0 days: no longer
    //     fault PATH KIND [VALUE]       for the next request: refuse CODE, delay SECONDS, empty, error, garbage, drop, or epoch (a reply of another session)
    //     rows PLAYER TABLE
    std::string Command(const std::string& line);

    // A fault that was ordered for this path, once.
    struct Fault { std::string kind; int value = 0; };
    std::optional<Fault> TakeFault(const std::string& path);

    DateTime Now(); // in Korea, plus what the clock was put forward

private:
    struct Account;
    friend struct Paths;

    Account Find(const Json& playerId);
    Account Check(const Json& fields); // the player whose present token they carry
    std::string Prove(const Json& userId, const Json& idToken); // the user whom the sign-in service has vouched for
    std::string FindProviderUser(const Json& fields);
    Json Row(const Account& account);
    Json MaintenanceRows();
    std::string Setting(const std::string& name, const std::string& otherwise);
    void Set(const std::string& name, const std::string& value);
    void Merge(const Account& account, const PlayerTable& table, const Json& row);
    Json Reject(const std::string& path, int code, const std::string& reason);

    Database database;
    Download download;
};
