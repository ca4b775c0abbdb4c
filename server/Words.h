#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace GameServer {
// The rows of a file in content/server, by the names that its first line gives its columns. It is read once.
using Words = std::vector<std::map<std::string, std::string>>;
const Words& ReadWords(const char* file);

// What a player writes for others: at most so many letters, and none that would break up their lists. One line also shows something.
enum class Lines { One, Several };
bool IsReadable(std::string_view text, int mostLetters, Lines lines = Lines::One);
bool IsName(std::string_view text, int mostLetters); // readable, without spaces and hidden letters: with them it could look like another one
}
