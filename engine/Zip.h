#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Archives in memory.
namespace Zip {
struct Entry {
    std::string name; // with its folders: "tables/ItemInfo.json"
    std::string bytes;
};
// The files in the archive's order. Nothing when it is damaged or no archive at all.
std::optional<std::vector<Entry>> Read(std::string_view archive);
// The same entries always give the same archive.
std::string Write(const std::vector<Entry>& entries);
}
