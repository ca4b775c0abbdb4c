#pragma once
#include "data/Columns.h"
#include "data/JsonUtils.h"

// Fills the fields that a record names from the members of the same names. What is missing or unreadable gives 0 or nothing.
template<class Record>
void ReadFields(const Json& data, Record& record)
{
    ForEachField(record, [&]<class F>(std::string_view name, F& field) {
        if constexpr (std::is_same_v<F, BigInteger>)
            field = JsonUtils::GetBigInt(data, name);
        else if constexpr (std::is_same_v<F, std::vector<double>>)
            field = JsonUtils::GetDoubleList(data, name);
        else {
            const CellType& type = CellTypeOf(&field);
            type.read(type, &field, JsonUtils::GetString(data, name));
        }
    });
}
template<class Record>
Record ReadRecord(const Json& data)
{
    Record record;
    ReadFields(data, record);
    return record;
}
template<class Record>
std::vector<Record> ReadRecords(const Json& list)
{
    std::vector<Record> records;
    for (const Json& data : list.Items())
        records.push_back(ReadRecord<Record>(data));
    return records;
}
