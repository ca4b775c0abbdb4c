#pragma once
#include <optional>
#include <string>
#include <string_view>

// The file with all tables, as clients download it. The build packs it; its name holds its key.
namespace GameServer::TablesFile {
inline constexpr std::string_view folder = "/tables/"; // of its address
std::string Name();                                    // empty before the build has made it
std::optional<std::string> Read(std::string_view name);
}
