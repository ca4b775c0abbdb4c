#pragma once

// Where the game server of this machine listens. The client asks there unless it was started with another address.
namespace LocalServer {
inline constexpr int port = 24710;
inline constexpr const char* baseUrl = "http://127.0.0.1:24710/game/";
}
