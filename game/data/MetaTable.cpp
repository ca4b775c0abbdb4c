/*
 * Keeps the register of tables and containers, builds the indexes that answer lookups, and swaps
 * in newly loaded rows. Tables and containers register while they are constructed, and the `place`
 * they get is their position in LoadedTables. All of them must therefore exist before the first
 * LoadedTables, which takes its sizes from the register. Replace lets each container Build a new
 * index, for which the virtual Look supplies key, order and choice of each row.
 */
#include "data/MetaTable.h"
#include <algorithm>
#include <stdexcept>

namespace {
std::vector<const MetaTableBase*>& KnownTables()
{
    // Inside a function, so that the list exists as soon as the first table registers, whatever
    // the order in which source files set up their globals.
    static std::vector<const MetaTableBase*> tables;
    return tables;
}
std::size_t containerCount = 0;
}

MetaRowType::MetaRowType(std::size_t size, OnRow create, OnRow destroy, OnRow finish, void (*listColumns)(void* row, ColumnList& list))
    : size(size), create(create), destroy(destroy), finish(finish)
{
    // A sample row, made only to be measured: the columns are found from the addresses of its
    // fields, so it must live until they are listed.
    const auto place = std::make_unique<std::byte[]>(size);
    create(place.get());
    ColumnList list{ place.get(), {} };
    listColumns(place.get(), list);
    destroy(place.get());
    columns = std::move(list.columns);
}

MetaTableBase::MetaTableBase(const char* name, const MetaRowType& (*describe)())
    : name(name), describe(describe), place(KnownTables().size())
{
    KnownTables().push_back(this);
}

const std::vector<const MetaTableBase*>& MetaTableBase::All()
{
    // Sorted once, at the first call; a table that registers later would be missing.
    static const auto sorted = [] {
        auto tables = KnownTables();
        std::sort(tables.begin(), tables.end(), [](auto* a, auto* b) { return std::string_view(a->name) < b->name; });
        return tables;
    }();
    return sorted;
}

const std::vector<const void*>& MetaTableBase::Rows() const { return State<LoadedTables>().tables[place].rows; }

void MetaTableBase::Fail(const std::string& why) const
{
    throw std::runtime_error(std::string("[MetaInfoManager] ") + name + ", " + why);
}

const void* MetaIndex::Row(std::uint64_t key) const
{
    const auto found = rowByKey.find(key);
    return found == rowByKey.end() ? nullptr : found->second;
}

const MetaIndex::Rows& MetaIndex::Group(std::uint64_t key) const
{
    // Returned by reference, so the empty list has to outlive the call.
    static const Rows none;
    const auto found = groupByKey.find(key);
    return found == groupByKey.end() ? none : groups[found->second];
}

MetaContainer::MetaContainer(const MetaTableBase& table, Rule rule, bool hasTwoKeys, bool isSorted)
    : table(table), rule(rule), hasTwoKeys(hasTwoKeys), isSorted(isSorted), place(containerCount++)
{
    table.containers.push_back(this);
}

std::string MetaContainer::KeyText(const void* row) const
{
    // Finds the columns by the addresses of the key fields and writes them as the table would:
    // keys 2 and 3 become "2, 3".
    std::string text;
    for (const void* field : Look(row).keyFields)
        for (const MetaColumn& column : table.RowType().columns)
            if (field == static_cast<const char*>(row) + column.offset)
                text += (text.empty() ? "" : ", ") + column.type->write(*column.type, field);
    return text;
}

std::shared_ptr<const MetaIndex> MetaContainer::Build(const MetaIndex::Rows& rows) const
{
    auto index = std::make_shared<MetaIndex>();
    const auto addToGroup = [&](std::uint64_t key, const void* row) {
        // The size is the place of the group if the key is new, and is ignored otherwise. Keys 5,
        // 7, 5 give two groups: the first and third row, then the second.
        const auto [group, isNew] = index->groupByKey.try_emplace(key, index->groups.size());
        if (isNew)
            index->groups.emplace_back();
        index->groups[group->second].push_back(row);
    };
    for (std::size_t i = 0; i < rows.size(); i++) {
        const Facts facts = Look(rows[i]);
        if (!facts.isTaken)
            continue;
        if (rule == Rule::Groups) {
            addToGroup(facts.key, rows[i]);
            continue;
        }
        // Lists and single rows never reach try_emplace, so their keys may repeat. A repeat under
        // FirstOfEachKey is skipped before it can enter `rows` or a group.
        if ((rule == Rule::UniqueKeys || rule == Rule::FirstOfEachKey) && !index->rowByKey.try_emplace(facts.key, rows[i]).second) {
            if (rule == Rule::UniqueKeys)
                table.Fail("row " + std::to_string(i + 1) + ": same key " + KeyText(rows[i]));
            continue;
        }
        index->rows.push_back(rows[i]);
        // The upper half is the first key: 8589934595 >> 32 is 2.
        if (hasTwoKeys)
            addToGroup(facts.key >> 32, rows[i]);
    }
    // rowByKey needs no update, as it holds rows and not places. std::sort promises no order among
    // rows that compare equal.
    if (isSorted) {
        const auto isBefore = [this](const void* a, const void* b) { return Look(a).order < Look(b).order; };
        std::sort(index->rows.begin(), index->rows.end(), isBefore);
        for (auto& group : index->groups)
            std::sort(group.begin(), group.end(), isBefore);
    }
    return index;
}

LoadedTables::LoadedTables() : tables(KnownTables().size()), containers(containerCount)
{
    // Indexes without rows, so that lookups before the first load find nothing instead of a null
    // index.
    for (const MetaTableBase* table : KnownTables())
        for (const MetaContainer* container : table->containers)
            containers[container->place] = container->Build({});
}

void LoadedTables::Replace(std::vector<NewRows> loaded)
{
    // Build may throw, so all new indexes go into a copy first, and a failure leaves the present
    // ones untouched.
    auto next = containers;
    for (const auto& [table, rows, owner] : loaded)
        for (const MetaContainer* container : table->containers)
            if (!rows.empty() || container->rule != MetaContainer::Rule::SingleRow) // constants outlive an empty table
                next[container->place] = container->Build(rows);
    containers = std::move(next);
    // Moves the rows only now, since Build still had to read them. Earlier owners stay in the
    // list, which keeps row pointers from former loads valid.
    for (auto& [table, rows, owner] : loaded) {
        tables[table->place].rows = std::move(rows);
        tables[table->place].owners.push_back(std::move(owner));
    }
}
