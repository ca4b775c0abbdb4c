#pragma once
#include "data/Columns.h"
#include "engine/Context.h"
#include <cstdint>
#include <iterator>
#include <utility>

// The static tables. A table is declared beside its row class, together with the containers that find its rows:
//
//     namespace MetaInfoManager {
//     inline const MetaTable<MetaPetInfo> META_PET_INFO{ "PetInfo" };
//     inline const MetaList metaPetInfos{ META_PET_INFO };
//     inline const MetaMap metaPetInfos2{ META_PET_INFO, &MetaPetInfo::dataId };
//     }
//
//     for (const MetaPetInfo* row : MetaInfoManager::metaPetInfos) ...
//     if (const MetaPetInfo* row = MetaInfoManager::metaPetInfos2.Find("pet_1")) ...
//
// From then on the loader, `do table` and the content checker know it. A feature may declare containers of its own for a
// table in the same way; its .cpp then includes MetaTableMake.h. Rows never change, and they stay valid for the whole run,
// also when the tables are loaded again.

struct MetaRowType;
class MetaContainer;

class MetaTableBase {
public:
    MetaTableBase(const MetaTableBase&) = delete;

    const char* const name;
    const MetaRowType& RowType() const { return describe(); }
    const std::vector<const void*>& Rows() const; // in table order

    static const std::vector<const MetaTableBase*>& All(); // by name

protected:
    MetaTableBase(const char* name, const MetaRowType& (*describe)());

private:
    friend class MetaContainer;
    friend struct LoadedTables;
    const MetaRowType& (*describe)();
    std::size_t place;
    mutable std::vector<const MetaContainer*> containers; // each adds itself
};
template<class Row>
class MetaTable : public MetaTableBase {
public:
    explicit MetaTable(const char* name) : MetaTableBase(name, &Describe) {}

private:
    static const MetaRowType& Describe();
};

// Rows one after another.
template<class Row>
class MetaRows {
public:
    class Iterator {
    public:
        using difference_type = std::ptrdiff_t;
        using value_type = const Row*;
        Iterator() = default;
        explicit Iterator(const void* const* at) : at(at) {}
        const Row* operator*() const { return static_cast<const Row*>(*at); }
        Iterator& operator++()
        {
            ++at;
            return *this;
        }
        Iterator operator++(int) { return Iterator(at++); }
        friend bool operator==(Iterator, Iterator) = default;

    private:
        const void* const* at = nullptr;
    };

    MetaRows(const std::vector<const void*>& rows) : first(rows.data()), count(rows.size()) {}
    Iterator begin() const { return Iterator(first); }
    Iterator end() const { return Iterator(first + count); }
    std::size_t Count() const { return count; }
    std::size_t size() const { return Count(); } // as of any list
    bool IsEmpty() const { return count == 0; }
    const Row* operator[](std::size_t place) const { return static_cast<const Row*>(first[place]); }

private:
    const void* const* first;
    std::size_t count;
};

// What all containers share, without the row class. Keys are numbers: of an id its index, of two keys both.
class MetaContainer {
public:
    MetaContainer(const MetaContainer&) = delete;

protected:
    enum class Rule { List, SingleRow, UniqueKeys, FirstOfEachKey, Groups };
    MetaContainer(const MetaTableBase& table, Rule rule, bool hasTwoKeys, bool isSorted);
    ~MetaContainer() = default;

    using Rows = std::vector<const void*>;
    const Rows& AllRows() const;
    const void* FindRow(std::uint64_t key) const;
    const std::vector<Rows>& AllGroups() const; // rows with the same key; in a map by two keys, with the same first key
    const Rows& FindGroup(std::uint64_t key) const;

    // What only the row class can tell.
    struct Facts {
        bool isTaken = true;
        std::pair<int, int> order;
        std::uint64_t key = 0;
        const void* keyFields[2] = {};
    };
    virtual Facts Look(const void* row) const = 0;

private:
    friend struct LoadedTables;
    const MetaTableBase& table;
    Rule rule;
    bool hasTwoKeys, isSorted;
    std::size_t place;
};

// Which rows enter a container, and their order where it isn't the table's.
template<class Row>
struct MetaChoice {
    bool (*only)(const Row& row) = nullptr;
    int Row::* sortBy = nullptr;
    int Row::* thenBy = nullptr;
};

struct NoKey {};
inline std::uint32_t KeyNumber(int key) { return static_cast<std::uint32_t>(key); }
inline std::uint32_t KeyNumber(Name key) { return key.Index(); }
inline std::uint32_t KeyNumber(StatId key) { return key.Index(); }
template<NamedEnum E>
std::uint32_t KeyNumber(E key)
{
    return static_cast<std::uint32_t>(key);
}

template<class Row, class K = NoKey, class K2 = NoKey>
class MetaFinder : public MetaContainer {
protected:
    static constexpr bool hasTwoKeys = !std::is_same_v<K2, NoKey>;
    MetaFinder(const MetaTable<Row>& table, Rule rule, MetaChoice<Row> choice, K Row::* key = nullptr, K2 Row::* key2 = nullptr)
        : MetaContainer(table, rule, hasTwoKeys, choice.sortBy), choice(choice), key(key), key2(key2)
    {
    }

    static std::uint64_t Number(K key) { return KeyNumber(key); }
    static std::uint64_t Number(K key, K2 key2) { return Number(key) << 32 | KeyNumber(key2); }

private:
    Facts Look(const void* row) const override;

    MetaChoice<Row> choice;
    K Row::* key;
    K2 Row::* key2;
};

template<class Row>
class MetaList : public MetaFinder<Row> {
public:
    explicit MetaList(const MetaTable<Row>& table, MetaChoice<Row> choice = {}) : MetaList::MetaFinder(table, MetaList::Rule::List, choice) {}

    MetaRows<Row> Rows() const { return this->AllRows(); }
    auto begin() const { return Rows().begin(); }
    auto end() const { return Rows().end(); }
    std::size_t Count() const { return Rows().Count(); }
    const Row* operator[](std::size_t place) const { return Rows()[place]; }
};

// The one row of a table of constants. While there is none, every column has its first value.
template<class Row>
class MetaSingle : public MetaFinder<Row> {
public:
    explicit MetaSingle(const MetaTable<Row>& table) : MetaSingle::MetaFinder(table, MetaSingle::Rule::SingleRow, {}) {}

    const Row& operator*() const
    {
        static const Row none;
        const MetaRows<Row> rows = this->AllRows();
        return rows.IsEmpty() ? none : *rows[0];
    }
    const Row* operator->() const { return &**this; }
};

// Rows by one key or by two. Loading fails when a key repeats, unless the first row of each key is to be kept.
enum class Repeats { Fail, KeepFirst };
template<class Row, class K, class K2 = NoKey>
class MetaMap : public MetaFinder<Row, K, K2> {
public:
    template<class R>
    MetaMap(const MetaTable<Row>& table, K R::* key, Repeats repeats = Repeats::Fail) : MetaMap::MetaFinder(table, RuleOf(repeats), {}, key)
    {
    }
    template<class R, class R2>
    MetaMap(const MetaTable<Row>& table, K R::* key, K2 R2::* key2, Repeats repeats = Repeats::Fail)
        : MetaMap::MetaFinder(table, RuleOf(repeats), {}, key, key2)
    {
    }

    const Row* Find(K key) const
        requires(!MetaMap::hasTwoKeys)
    {
        return static_cast<const Row*>(this->FindRow(this->Number(key)));
    }
    const Row* Find(K key, K2 key2) const { return static_cast<const Row*>(this->FindRow(this->Number(key, key2))); }
    MetaRows<Row> Under(K key) const // all with this first key
        requires MetaMap::hasTwoKeys
    {
        return this->FindGroup(this->Number(key));
    }
    MetaRows<Row> Rows() const { return this->AllRows(); }
    auto begin() const { return Rows().begin(); }
    auto end() const { return Rows().end(); }
    std::size_t Count() const { return Rows().Count(); }

private:
    static auto RuleOf(Repeats repeats) { return repeats == Repeats::Fail ? MetaMap::Rule::UniqueKeys : MetaMap::Rule::FirstOfEachKey; }
};

// The rows of each key, in the table's order or sorted.
template<class Row, class K, class K2 = NoKey>
class MetaGroups : public MetaFinder<Row, K, K2> {
public:
    template<class R>
    MetaGroups(const MetaTable<Row>& table, K R::* key, MetaChoice<Row> choice = {}) : MetaGroups::MetaFinder(table, MetaGroups::Rule::Groups, choice, key)
    {
    }
    template<class R, class R2>
    MetaGroups(const MetaTable<Row>& table, K R::* key, K2 R2::* key2, MetaChoice<Row> choice = {})
        : MetaGroups::MetaFinder(table, MetaGroups::Rule::Groups, choice, key, key2)
    {
    }

    // Empty when no row has the key.
    MetaRows<Row> Find(K key) const
        requires(!MetaGroups::hasTwoKeys)
    {
        return this->FindGroup(this->Number(key));
    }
    MetaRows<Row> Find(K key, K2 key2) const { return this->FindGroup(this->Number(key, key2)); }
    std::size_t Count() const { return this->AllGroups().size(); }
    MetaRows<Row> operator[](std::size_t place) const { return this->AllGroups()[place]; } // in order of their first rows
};
