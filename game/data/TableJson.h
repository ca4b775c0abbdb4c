#pragma once
#include "data/LoadedTables.h"

// The tables' rows from JSON and back.
namespace TableJson {
// Something in the text that the row class doesn't expect.
struct Problem {
    enum Kind {
        UnknownColumn, // named once for the whole table
        DoubtfulCell,  // reads as 0, as nothing, or as a number without a name
        BrokenCell,    // from here on a row cannot be used
        MissingColumn,
        NoRow, // it is no object
    };
    Kind kind;
    std::size_t row; // from 1
    std::string column, cell;

    bool IsFatal() const { return kind >= BrokenCell; }
    std::string Text() const;
};

struct Result {
    LoadedTables::NewRows rows;
    bool isTable = false; // a list
    std::vector<Problem> problems;
};
// Makes the rows while the text is read. Throws when it is no JSON.
Result Read(const MetaTableBase& table, std::string_view json);

// With all columns, also those that the table left out.
std::string Write(const MetaTableBase& table, const void* row);
}
