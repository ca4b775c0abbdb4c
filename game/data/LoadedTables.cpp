/*
 * Keeps the registry of tables and containers, and the rows loaded for them. Tables and containers
 * register during static initialization and each gets a place, the index of its slot in
 * LoadedTables. Replace takes freshly loaded rows, lets Fill build the lists, key maps and groups
 * that each container asks for, and then puts them in use. Lookups go through State to the current
 * LoadedTables by place. MetaRowType and ColumnList work out which column name belongs to which
 * offset in a row.
 */
#include "data/LoadedTables.h"
#include "engine/Context.h"
#include <algorithm>
#include <stdexcept>

// --- tables and containers make themselves known when the program starts ---------------------------------------------

namespace {
std::vector<const MetaTableBase*>& KnownTables()
{
    // Lives inside the function so that it exists as soon as the first table registers, whichever
    // source file that table is initialized from.
    static std::vector<const MetaTableBase*> tables;
    return tables;
}
// Initialized with a constant, so it is 0 before any container's constructor counts it up.
std::size_t containerCount = 0;
}

// The place is taken before the table is added, so it equals the table's index in KnownTables.
// LoadedTables sizes its slots by the same count.
MetaTableBase::MetaTableBase(const char* name, const MetaRowType& (*describe)()) : name(name), describe(describe), place(KnownTables().size())
{
    KnownTables().push_back(this);
}

const std::vector<const MetaTableBase*>& MetaTableBase::All()
{
    // Sorted once, on the first call, so tables registered later would be left out. It sorts a
    // copy, because places depend on the original order; an index into this list is no place.
    static const auto sorted = [] {
        auto tables = KnownTables();
        std::sort(tables.begin(), tables.end(), [](auto* a, auto* b) { return std::string_view(a->name) < b->name; });
        return tables;
    }();
    return sorted;
}

MetaContainer::MetaContainer(const MetaTableBase& table, Rule rule, bool hasTwoKeys, bool isSorted)
    : table(table), rule(rule), hasTwoKeys(hasTwoKeys), isSorted(isSorted), place(containerCount++)
{
    // Through this list Replace finds what it has to rebuild when the table gets new rows.
    table.containers.push_back(this);
}

MetaRowType::MetaRowType(std::size_t size, OnRow create, OnRow destroy, OnRow finish, void (*listColumns)(void* row, ColumnList& list))
    : size(size), create(create), destroy(destroy), finish(finish)
{
    // A throwaway row is built just to measure where its fields lie. The columns keep offsets, not
    // addresses, so they outlive it. The byte array frees only memory, which is why destroy must
    // be called as well.
    const auto place = std::make_unique<std::byte[]>(size);
    create(place.get());
    ColumnList list{ place.get(), {} };
    listColumns(place.get(), list);
    destroy(place.get());
    columns = std::move(list.columns);
}

namespace {
// "tier[0-9]_imgPath" as the ten names, other texts as they are.
std::vector<std::string> CountThrough(std::string_view names)
{
    static constexpr std::string_view rarities[] = { "common", "uncommon", "rare", "elite", "hero", "epic", "legend", "myth" };
    const std::size_t open = names.find('['), close = names.find(']');
    if (open == names.npos)
        return { std::string(names) };
    const std::string_view range = names.substr(open + 1, close - open - 1);
    // The rest is expanded first, so several ranges multiply: "a[0-1]b[0-1]" gives a0b0, a0b1,
    // a1b0 and a1b1.
    const std::vector<std::string> ends = CountThrough(names.substr(close + 1));
    std::vector<std::string> all;
    const auto add = [&](std::string_view middle) {
        for (const std::string& end : ends)
            all.push_back(std::string(names.substr(0, open)) + std::string(middle) + end);
    };
    if (range == "rarity")
        for (std::string_view rarity : rarities)
            add(rarity);
    else
        for (char digit = range.front(); digit <= range.back(); digit++)
            add({ &digit, 1 });
    return all;
}
}

void ColumnList::Add(std::string_view names, const Field* fields)
{
    // The array of fields ends with one whose `at` is null.
    for (const Field* field = fields; field->at; field++) {
        // A name is taken even if the field brings its own names, or the following fields would
        // get the wrong ones.
        const std::string_view own = TakeName(names);
        std::size_t offset = static_cast<const char*>(field->at) - static_cast<const char*>(row);
        for (std::string& name : CountThrough(field->names ? field->names : own)) {
            for (MetaColumn& base : columns)
                base.isHidden |= base.name == name;
            columns.push_back({ std::move(name), offset, &field->type() });
            // Several names for one field stand for elements that lie side by side. With a size of
            // 8, the third name is 16 bytes after the first.
            offset += field->size;
        }
    }
}

// --- finding ---------------------------------------------------------------------------------------------------------

const std::vector<const void*>& MetaTableBase::Rows() const { return State<LoadedTables>().tables[place].rows; }

// Replace exchanges these containers, so a reference obtained from one shouldn't be kept across a
// reload.
static const LoadedTables::Container& Loaded(std::size_t place) { return *State<LoadedTables>().containers[place]; }

const MetaContainer::Rows& MetaContainer::AllRows() const { return Loaded(place).rows; }
const std::vector<MetaContainer::Rows>& MetaContainer::AllGroups() const { return Loaded(place).groups; }
const void* MetaContainer::FindRow(std::uint64_t key) const
{
    const auto& rows = Loaded(place).rowByKey;
    const auto found = rows.find(key);
    return found == rows.end() ? nullptr : found->second;
}
const MetaContainer::Rows& MetaContainer::FindGroup(std::uint64_t key) const
{
    // An unknown key gives this shared empty list, so callers can loop over the result without a
    // check, while FindRow gives null.
    static const Rows none;
    const auto& loaded = Loaded(place);
    const auto found = loaded.groupByKey.find(key);
    return found == loaded.groupByKey.end() ? none : loaded.groups[found->second];
}

// --- loading ---------------------------------------------------------------------------------------------------------

void FailLoading(const MetaTableBase& table, const std::string& why) { throw std::runtime_error(std::string("[MetaInfoManager] ") + table.name + ", " + why); }

// The slots are counted here once, so all tables and containers must have registered before. Every
// container starts with the same empty one, so lookups work before anything is loaded.
LoadedTables::LoadedTables() : tables(KnownTables().size()), containers(containerCount, std::make_shared<Container>()) {}

void LoadedTables::Replace(std::vector<NewRows> loaded)
{
    // Everything is built in a copy first. If Fill throws on a repeated key, the rows and
    // containers in use stay as they were.
    auto next = containers;
    for (const auto& [table, rows, owner] : loaded)
        for (const MetaContainer* container : table->containers)
            if (!rows.empty() || container->rule != MetaContainer::Rule::SingleRow) // constants outlive an empty table
                next[container->place] = Fill(*container, rows);
    containers = std::move(next);
    for (auto& [table, rows, owner] : loaded) {
        // Moved only now, because Fill needed the rows above. The containers hold bare pointers to
        // them, so the owner is kept too, next to those of earlier loads.
        tables[table->place].rows = std::move(rows);
        tables[table->place].owners.push_back(std::move(owner));
    }
}

void LoadedTables::FreeEarlier(const MetaTableBase& table)
{
    auto& owners = tables[table.place].owners;
    // Only the newest owner stays. Pointers to rows of earlier loads must no longer be in use when
    // this is called.
    if (owners.size() > 1)
        owners.erase(owners.begin(), owners.end() - 1);
}

[[noreturn]] static void FailRepeated(const MetaTableBase& table, const void* row, std::size_t place, const void* const (&fields)[2])
{
    std::string text;
    // The key fields are known only by address, so each column's address in the row is compared to
    // find the name to report.
    for (const void* field : fields)
        for (const MetaColumn& column : table.RowType().columns)
            if (field == column.Field(row))
                text += (text.empty() ? "" : ", ") + column.Text(row);
    FailLoading(table, "row " + std::to_string(place + 1) + ": same key " + text);
}

std::shared_ptr<const LoadedTables::Container> LoadedTables::Fill(const MetaContainer& container, const Rows& rows)
{
    using Rule = MetaContainer::Rule;
    auto filled = std::make_shared<Container>();
    const auto addToGroup = [&](std::uint64_t key, const void* row) {
        // The index is that of the group about to be added: the third new key gets 2. Indexes stay
        // right when the vector of groups grows, which pointers into it wouldn't.
        const auto [group, isNew] = filled->groupByKey.try_emplace(key, filled->groups.size());
        if (isNew)
            filled->groups.emplace_back();
        filled->groups[group->second].push_back(row);
    };
    for (std::size_t i = 0; i < rows.size(); i++) {
        const auto facts = container.Look(rows[i]);
        // Rows left out still count in `i`, so an error names the row's position in the whole
        // table.
        if (!facts.isTaken)
            continue;
        // Such a container fills only its groups; its plain list of rows stays empty.
        if (container.rule == Rule::Groups) {
            addToGroup(facts.key, rows[i]);
            continue;
        }
        const bool hasKeys = container.rule == Rule::UniqueKeys || container.rule == Rule::FirstOfEachKey;
        // The first row with a key wins. A repeat either stops the loading or is skipped
        // altogether, so it is missing from the list as well as from the map.
        if (hasKeys && !filled->rowByKey.try_emplace(facts.key, rows[i]).second) {
            if (container.rule == Rule::UniqueKeys)
                FailRepeated(container.table, rows[i], i, facts.keyFields);
            continue;
        }
        filled->rows.push_back(rows[i]);
        // The first key sits in the upper 32 bits, so rows with the keys 5, 7 and 5, 9 both land
        // in group 5.
        if (container.hasTwoKeys)
            addToGroup(facts.key >> 32, rows[i]);
    }
    // Groups hold their own copies of the pointers and are sorted apart from the list. Neither map
    // is upset, as one points to rows and the other holds group indexes. Rows of equal order may
    // end up in any sequence, since std::sort isn't stable.
    if (container.isSorted) {
        const auto isBefore = [&](const void* a, const void* b) { return container.Look(a).order < container.Look(b).order; };
        std::sort(filled->rows.begin(), filled->rows.end(), isBefore);
        for (Rows& group : filled->groups)
            std::sort(group.begin(), group.end(), isBefore);
    }
    return filled;
}
