#pragma once
#include <cstddef>
#include <tuple>
#include <unordered_map>
#include <utility>
#include <vector>

// Also of several values together.
template<class K>
struct KeyHash : std::hash<K> {};
template<class... K>
struct KeyHash<std::tuple<K...>> {
    std::size_t operator()(const std::tuple<K...>& keys) const
    {
        std::size_t hash = 0;
        std::apply([&](const K&... key) { ((hash = hash * 31 + std::hash<K>{}(key)), ...); }, keys);
        return hash;
    }
};

// The ordinary dictionary of the game: keeps the order in which keys were added.
template<class K, class V>
class OrderedMap {
public:
    V* Find(const K& key)
    {
        const auto found = places.find(key);
        return found == places.end() ? nullptr : &entries[found->second].second;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool Contains(const K& key) const { return places.contains(key); }
    V& operator[](const K& key)
    {
        const auto [place, isNew] = places.try_emplace(key, entries.size());
        if (isNew)
            entries.emplace_back(key, V{});
        return entries[place->second].second;
    }
    // False, with nothing changed, when the key is there already.
    bool TryAdd(const K& key, V value)
    {
        if (!places.try_emplace(key, entries.size()).second)
            return false;
        entries.emplace_back(key, std::move(value));
        return true;
    }
    // Linear: the later entries move up.
    bool Remove(const K& key)
    {
        const auto found = places.find(key);
        if (found == places.end())
            return false;
        const std::size_t place = found->second;
        places.erase(found);
        entries.erase(entries.begin() + place);
        for (auto& [other, at] : places)
            if (at > place)
                at--;
        return true;
    }
    void Clear()
    {
        entries.clear();
        places.clear();
    }
    std::size_t Count() const { return entries.size(); }
    bool IsEmpty() const { return entries.empty(); }
    const std::pair<K, V>& At(std::size_t place) const { return entries[place]; }

    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    std::vector<std::pair<K, V>> entries;
    std::unordered_map<K, std::size_t, KeyHash<K>> places;
};
