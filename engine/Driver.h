#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Robot.h"
#include <functional>
#include <memory>
#include <string>
#include <vector>

// What the driver asks of the layers above.
struct OpenPopup {
    std::string name, depth;
};
struct PooledCount {
    std::string key;
    int total, active;
};
inline FeatureCall<std::vector<OpenPopup>()> openPopups{ "openPopups" }; // from back to front
inline FeatureCall<std::vector<PooledCount>()> pooledCounts{ "pooledCounts" };
// Gives the network so many seconds to bring an answer; false once no request waits for one.
inline FeatureCall<bool(double patience)> awaitAnswers{ "awaitAnswers" };

// Steers the running program from outside: takes a command a line, "tap confirmButton", and answers each with one line of
// JSON that says "ok" and what came of it, or why it can't be done. `help` lists the commands.
class Driver {
public:
    // `runFrame` runs one frame of 1/60 s, in the window if there is one. Requests take real time, so the clock stands still
    // while one is under way; else its time limit would pass before the server has answered.
    explicit Driver(std::function<void()> runFrame);
    ~Driver();

    std::string Answer(const std::string& line); // empty for comments (#)
    int FailureCount() const { return failures; }

    void Serve(std::istream& commands, std::ostream& answers); // until they end or the program quits
    bool Listen(int port);                                     // to programs on this machine only
    void ServeConnections(double patience = 0);                // answers what has come; waits at most so many seconds for it

    // Samples tell what frames cost, for looking at the processor's clock takes as long as a quiet frame: all for ten seconds, then each tenth.
    bool IsUpdateSampleDue() const;
    // Without a window nothing is drawn but samples: each second, in a long wait each minute. Watched, all is, pictures included.
    bool IsDrawingSampleDue() const;
    bool IsWatched() const { return isWatched; }
    // Processor time of a frame, for `stats`.
    void CountUpdate(double seconds);
    void CountDrawing(double seconds);

private:
    bool IsLongWait() const;
    struct Costs;
    struct Connection {
        int socket;
        std::string received;
    };
    Robot robot;
    bool isPatient = true; // with requests
    bool isWatched = false;
    std::unique_ptr<Costs> updates, drawings;
    double lastUpdate = 0, worstFrame = 0; // seconds; of those that were drawn since `stats`
    std::vector<Connection> connections;
    int listening = -1;
    int failures = 0;
    std::uint64_t askedAt = 0; // frame in which the present command began
    friend struct DriverCommand;
};
