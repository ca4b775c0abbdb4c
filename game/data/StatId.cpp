#include "data/StatId.h"
#include <cassert>
#include <unordered_map>
#include <vector>

namespace {
// Like names, stats keep their index for the whole process.
struct KnownStats {
    std::vector<Name> keys{ Name() };
    std::unordered_map<Name, std::uint16_t> indexes{ { Name(), 0 } };
};
KnownStats& Known()
{
    static KnownStats& known = *new KnownStats; // outlives every static id
    return known;
}
}

StatId::StatId(Name key)
{
    const auto [found, isNew] = Known().indexes.try_emplace(key, static_cast<std::uint16_t>(Known().keys.size()));
    if (isNew) {
        assert(Known().keys.size() < UINT16_MAX);
        Known().keys.push_back(key);
    }
    index = found->second;
}

Name StatId::Key() const { return Known().keys[index]; }
std::size_t StatId::Count() { return Known().keys.size(); }
StatId StatId::At(std::size_t index) { return StatId(Known().keys[index]); }
