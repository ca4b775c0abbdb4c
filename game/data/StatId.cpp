#include "data/StatId.h"
#include <cassert>
#include <deque>
#include <mutex>
#include <unordered_map>

namespace {
// Like names, stats keep their index for the whole process.
struct KnownStats {
    std::mutex mutex; // tables are read on other threads
    std::deque<Name> keys{ Name() };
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
    KnownStats& known = Known();
    const std::lock_guard lock(known.mutex);
    const auto [found, isNew] = known.indexes.try_emplace(key, static_cast<std::uint16_t>(known.keys.size()));
    if (isNew) {
        assert(known.keys.size() < UINT16_MAX);
        known.keys.push_back(key);
    }
    index = found->second;
}

Name StatId::Key() const
{
    const std::lock_guard lock(Known().mutex);
    return Known().keys[index];
}
std::size_t StatId::Count()
{
    const std::lock_guard lock(Known().mutex);
    return Known().keys.size();
}
StatId StatId::At(std::size_t index)
{
    StatId stat;
    stat.index = static_cast<std::uint16_t>(index);
    return stat;
}
