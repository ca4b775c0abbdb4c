#pragma once
#include "data/Columns.h"
#include "data/JsonUtils.h"

// Fills the fields that a record names from the members of the same names. What is missing or unreadable gives 0 or nothing.
template<class Record>
void ReadFields(const Json& data, Record& record)
{
    ForEachField(record, [&]<class F>(std::string_view name, F& field) {
        const CellType& type = CellTypeOf(&field);
        type.read(type, &field, JsonUtils::GetString(data, name));
    });
}
