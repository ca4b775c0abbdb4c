#pragma once
#include "data/LoadedTables.h"
#include <new>

// What is needed only once for each table and container. The build makes a file for each header of tables that includes
// this one first; all others compile faster without it.

template<class Row>
const MetaRowType& MetaTable<Row>::Describe()
{
    static const MetaRowType type(
        sizeof(Row), [](void* place) { new (place) Row; }, [](void* row) { static_cast<Row*>(row)->~Row(); },
        [](void* row) {
            // A row class may work out further fields from its columns.
            if constexpr (requires(Row& row) { row.Finish(); })
                static_cast<Row*>(row)->Finish();
        },
        [](void* row, ColumnList& list) { static_cast<Row*>(row)->VisitFields(list); });
    return type;
}

template<class Row, class K, class K2>
MetaContainer::Facts MetaFinder<Row, K, K2>::Look(const void* any) const
{
    const Row& row = *static_cast<const Row*>(any);
    MetaContainer::Facts facts;
    if (choice.only)
        facts.isTaken = choice.only(row);
    if (choice.sortBy)
        facts.order = { row.*choice.sortBy, choice.thenBy ? row.*choice.thenBy : 0 };
    if constexpr (!std::is_same_v<K, NoKey>) {
        facts.key = Number(row.*key);
        facts.keyFields[0] = &(row.*key);
    }
    if constexpr (!std::is_same_v<K2, NoKey>) {
        facts.key = Number(row.*key, row.*key2);
        facts.keyFields[1] = &(row.*key2);
    }
    return facts;
}
