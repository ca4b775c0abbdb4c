#pragma once
#include "server/Database.h"
#include "server/Request.h"
#include "server/Turns.h"
#include <chrono>
#include <functional>

namespace GameServer {

class Faults;

// The game server without its sockets: takes what clients and operators send and gives what they get. May be called from any
// thread; one request at a time is worked on.
class Server {
public:
    struct Options {
        std::string file;                                 // the database
        std::string address;                              // "http://127.0.0.1:24710", as clients reach it
        std::function<std::int64_t()> utc = {};           // milliseconds; without it the machine's clock
        std::function<void(const std::string&)> log = {}; // a line for each request
    };
    explicit Server(Options options);

    struct Answer {
        int status = 200;
        std::string body;
        bool isLost = false; // the connection breaks in place of an answer
    };
    // "/game/ServerDB/GetVersion.php" with the content of the field "data". A client that got no answer sends the request again with the same
    // key: that brings the same answer and no work.
    Answer Ask(const std::string& address, const std::string& data, const std::string& key = "");

    Answer AskSignIn(const std::string& path, const std::string& key, const Json& fields);
    std::string Operate(const std::string& command); // throws when it can't be done
    void RunJobs();                                  // those that are due; before each answer, too

private:
    struct Call;
    struct Outcome {
        std::function<std::string()> reply; // as JSON, not yet enciphered; written while others are answered
        std::string result;                 // for the log
        std::int64_t player = 0;
        std::int64_t commit = 0; // that must be settled before anybody hears of it
    };
    Outcome Do(const Call& call, const Faults& faults);
    Outcome Try(const Call& call, const Faults& faults);
    void Log(std::string_view path, std::int64_t player, std::string_view result, std::chrono::steady_clock::time_point start);
    DateTime Utc() const;
    void RunDueJobs();

    Options options;
    Turns turns;
    Database database;
    DateTime nextJob, lastLook; // no job is due before the one, unless the clock goes back behind the other
};

}
