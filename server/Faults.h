#pragma once
#include "engine/Fields.h"
#include "server/Database.h"

namespace GameServer {

// Faults that an operator brings up on purpose, for one path or all, for the next replies or until he ends them.
NAMED_ENUM(Fault,
    Maintenance, // to end in so many minutes
    WrongToken,
    Refuse,      // with this error code
    Delay,       // by so many seconds
    LostRequest, // the connection breaks before any work is done
    LostReply,   // the same once the work is done and stored
    HttpError,   // status 500, and no work
    EmptyReply,  // and no work
    Garbage,     // that nobody can decipher, and no work
    WrongEpoch)  // the player's data seem to come from another session

// Those that one request meets.
class Faults {
public:
    static Faults Take(Database& database, std::string_view path); // a counted one has one reply less to go
    bool Has(Fault fault) const;
    double Value(Fault fault) const;             // 0 without one
    static std::string List(Database& database); // all that are up, for operators

private:
    struct Met {
        Fault fault;
        double value;
    };
    std::vector<Met> met;
};

}
