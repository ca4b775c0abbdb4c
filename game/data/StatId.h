#pragma once
#include "engine/Name.h"
#include <cstdint>

// A stat of the hero, such as atkRate_altar. Index() counts the stats from 1 without gaps, so that sums of stats are
// arrays. Make it where the text enters; the default is no stat.
class StatId {
public:
    StatId() = default;
    explicit StatId(Name key);
    explicit StatId(std::string_view key) : StatId(Name(key)) {}
    explicit StatId(const std::string& key) : StatId(Name(key)) {}
    explicit StatId(const char* key) : StatId(Name(key)) {}

    Name Key() const;
    std::uint16_t Index() const { return index; }
    explicit operator bool() const { return index != 0; }
    static std::size_t Count(); // one more than the highest index so far
    static StatId At(std::size_t index);

    friend bool operator==(StatId, StatId) = default;

private:
    std::uint16_t index = 0;
};

template<>
struct std::hash<StatId> {
    std::size_t operator()(StatId stat) const noexcept { return stat.Index(); }
};
