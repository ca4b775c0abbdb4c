#pragma once
#include "server/Server.h"
#include <memory>
#include <string>

namespace httplib {
class Server;
}

namespace GameServer {

// The sockets, for programs on this machine only: clients at one port, operators at the next one.
//     POST / with {"command":"clock 2d"} gives {"ok":true,"answer":"..."} or {"ok":false,"error":"..."}
class Listener {
public:
    // From now on clients wait for answers. Port 0 takes any two that are free. Throws when they are taken.
    explicit Listener(int port);
    ~Listener();

    std::string Address() const; // "http://127.0.0.1:24710"
    [[noreturn]] void Serve(Server& server);

private:
    std::unique_ptr<httplib::Server> clients, operators;
    int port;
};

}
