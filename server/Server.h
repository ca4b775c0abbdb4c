#pragma once
#include "server/Database.h"
#include "server/Request.h"
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>

namespace GameServer {

class Faults;

// The game server without its sockets: takes what clients and operators send and gives what they get. May be called from any
// thread; one request at a time is worked on.
class Server {
public:
    struct Options {
        std::string file;                          // the database
        std::string address;                       // "http://127.0.0.1:24710", as clients reach it
        std::function<std::int64_t()> utc = {};    // milliseconds; without it the machine's clock
        std::function<void(const std::string&)> log = {}; // a line for each request
    };
    explicit Server(Options options);

    struct Answer {
        int status = 200;
        std::string body;
        bool isLost = false; // the connection breaks in place of an answer
        std::string receipt; // whoever has one says what became of the answer
    };
    // "/game/ServerDB/GetVersion.php" with the content of the field "data".
    Answer Ask(const std::string& address, const std::string& data);
    // Around the sending of an answer. Until a client has got it, the same request again brings the same answer and no work.
    void Sending(const std::string& receipt);
    void Sent(const std::string& receipt, bool hasArrived);

    Answer AskSignIn(const std::string& path, const std::string& key, const Json& fields);
    std::string Operate(const std::string& command); // throws when it can't be done
    void RunJobs(); // those that are due; before each answer, too

private:
    struct Call;
    struct Outcome {
        std::string reply;  // as JSON, not yet enciphered
        std::string result; // for the log
        std::int64_t player = 0;
    };
    Outcome Do(const Call& call, const Faults& faults);
    Outcome Try(const Call& call, const Faults& faults);
    void Log(std::string_view path, std::int64_t player, std::string_view result, std::chrono::steady_clock::time_point start);
    DateTime Utc() const;
    void RunDueJobs();

    Options options;
    std::mutex mutex;
    Database database;
    DateTime nextJob; // none is due before
    std::map<std::string, std::shared_ptr<std::optional<Outcome>>> underWay; // equal requests share one outcome; by receipt
    std::set<std::string> sending;
    std::condition_variable sent;
};

}
