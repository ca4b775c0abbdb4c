#include "engine/Name.h"
#include <deque>
#include <mutex>
#include <unordered_map>

namespace {
// Ids are made at static initialisation too, hence the function-local table.
template<class Entry>
struct Table {
    std::mutex mutex; // tables are read on other threads
    std::deque<Entry> entries;
    std::unordered_map<std::string_view, const Entry*> byText;

    const Entry* Find(std::string_view text)
    {
        const std::lock_guard lock(mutex);
        if (auto found = byText.find(text); found != byText.end())
            return found->second;
        Entry& added = entries.emplace_back(Entry{ std::string(text), static_cast<std::uint32_t>(entries.size()) });
        byText.emplace(added.text, &added);
        return &added;
    }
    static Table& Get()
    {
        static Table& table = *new Table; // outlives every static id
        return table;
    }
};
}

const Name::Entry* Name::Empty()
{
    static const Entry* empty = Table<Entry>::Get().Find("");
    return empty;
}

Name::Name(std::string_view text) : entry(text.empty() ? Empty() : (Empty(), Table<Entry>::Get().Find(text))) {}

Name Name::Existing(std::string_view text)
{
    auto& table = Table<Entry>::Get();
    const std::lock_guard lock(table.mutex);
    const auto found = table.byText.find(text);
    Name name;
    if (found != table.byText.end())
        name.entry = found->second;
    return name;
}
