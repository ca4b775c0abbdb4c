#pragma once
#include <map>
#include <string>
#include <vector>

namespace GameServer {
// The rows of a file in content/server, by the names that its first line gives its columns.
std::vector<std::map<std::string, std::string>> ReadWords(const char* file);
}
