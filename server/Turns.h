#pragma once
#include <array>
#include <functional>
#include <mutex>
#include <string_view>

namespace GameServer {

// Who works with the database now: one at a time, and nobody twice while another one waits. What may take long waits apart, so that all others
// wait for one such request at most, however many there are:
//     const auto line = turns.StandApart(player);
//     auto turn = turns.Take(line);
class Turns {
public:
    using Line = std::unique_lock<std::mutex>;
    class Turn {
        friend Turns;
        std::unique_lock<std::mutex> amongLong, own;
    };

    // One behind the other of the same kind or player, until the line is destroyed. He keeps no more than one processor busy by that.
    [[nodiscard]] Line StandApart(std::string_view who) { return Line(lines[std::hash<std::string_view>()(who) % lines.size()]); }

    [[nodiscard]] Turn Take(const Line& line = {})
    {
        Turn turn;
        if (line)
            turn.amongLong = std::unique_lock(longOnes);
        const std::scoped_lock isNext(next); // a lock alone goes to whoever is awake: he who has just had it
        turn.own = std::unique_lock(work);
        return turn;
    }

private:
    std::array<std::mutex, 100> lines;
    std::mutex longOnes, next, work;
};

}
