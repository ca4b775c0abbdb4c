#pragma once
#include "data/MetaTable.h"
#include <memory>
#include <unordered_map>

// How tables are kept, for those who load them or walk through all of them.

struct MetaColumn {
    std::string name;
    std::size_t offset; // of the field in its row
    const CellType* type;
    bool isHidden = false; // a derived class has a field of the same name, which is the one to look at

    const void* Field(const void* row) const { return static_cast<const char*>(row) + offset; }
    std::string Text(const void* row) const { return type->write(*type, Field(row)); } // as the table would write it
};

struct ColumnList {
    const void* row;
    std::vector<MetaColumn> columns;

    // Every row class comes through here, so the work is done elsewhere.
    template<class... F>
    void operator()(const char* names, F&... fields)
    {
        const Field list[] = { Describe(&fields)..., {} };
        Add(names, list);
    }

private:
    struct Field {
        const void* at;
        const CellType& (*type)();
        const char* names;
        std::size_t size;
    };
    template<class T>
    static const CellType& TypeOf()
    {
        return CellTypeOf(static_cast<const T*>(nullptr));
    }
    template<class T>
    static Field Describe(const T* field)
    {
        return { field, &TypeOf<T>, nullptr, 0 };
    }
    template<class T, ColumnNames names>
    static Field Describe(const Columns<T, names>* fields)
    {
        return { fields, &TypeOf<T>, names.text, sizeof(T) };
    }
    template<class T, ColumnNames name>
    static Field Describe(const Called<T, name>* field)
    {
        return { field, &TypeOf<T>, name.text, 0 };
    }
    void Add(std::string_view names, const Field* fields);
};

// How the rows of a class are made and read, without the class.
struct MetaRowType {
    using OnRow = void (*)(void* row);
    MetaRowType(std::size_t size, OnRow create, OnRow destroy, OnRow finish, void (*listColumns)(void* row, ColumnList& list));

    std::size_t size;
    OnRow create, destroy;
    OnRow finish; // after its columns are read
    std::vector<MetaColumn> columns;
};

// What the present run has loaded. A copy shares the rows.
struct LoadedTables {
    using Rows = std::vector<const void*>;
    struct Table {
        Rows rows;
        std::vector<std::shared_ptr<void>> owners; // of earlier loads too
    };
    struct Container {
        Rows rows;
        std::vector<Rows> groups;
        std::unordered_map<std::uint64_t, const void*> rowByKey;
        std::unordered_map<std::uint64_t, std::size_t> groupByKey;
    };
    std::vector<Table> tables;
    std::vector<std::shared_ptr<const Container>> containers;

    LoadedTables();
    // All or nothing: throws when a key repeats that may not.
    struct NewRows {
        const MetaTableBase* table;
        Rows rows;
        std::shared_ptr<void> owner;
    };
    void Replace(std::vector<NewRows> loaded);
    void FreeEarlier(const MetaTableBase& table); // the rows of its earlier loads, where nobody keeps one

private:
    static std::shared_ptr<const Container> Fill(const MetaContainer& container, const Rows& rows);
};

// Ends the loading, with the table's name.
[[noreturn]] void FailLoading(const MetaTableBase& table, const std::string& why);
