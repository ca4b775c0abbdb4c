#include "data/TableJson.h"
#include "engine/Json.h"
#include <boost/json/basic_parser_impl.hpp>
#include <cmath>

using TableJson::Problem;

namespace {
// Rows of one class, side by side in blocks.
class RowStore {
public:
    explicit RowStore(const MetaRowType& type) : type(type) {}
    RowStore(const RowStore&) = delete;
    ~RowStore()
    {
        for (std::size_t i = 0; i < count; i++)
            type.destroy(At(i));
    }
    void* Add()
    {
        if (count % rowsInBlock == 0)
            blocks.push_back(std::make_unique<std::byte[]>(type.size * rowsInBlock));
        type.create(At(count));
        return At(count++);
    }

private:
    static constexpr std::size_t rowsInBlock = 32;
    std::byte* At(std::size_t place) const { return blocks[place / rowsInBlock].get() + place % rowsInBlock * type.size; }

    const MetaRowType& type;
    std::size_t count = 0;
    std::vector<std::unique_ptr<std::byte[]>> blocks;
};

// Hears the JSON piece by piece. A table is a list of objects, and each member of those is a cell.
class Reader {
public:
    static constexpr std::size_t max_object_size = -1, max_array_size = -1, max_key_size = -1, max_string_size = -1;
    using Error = boost::json::error_code;
    using Text = boost::json::string_view;

    Reader(const MetaTableBase& table, TableJson::Result& result)
        : type(table.RowType()), result(result), store(std::make_shared<RowStore>(type)), lastRow(type.columns.size())
    {
        result.rows = { &table, {}, store };
        for (std::size_t i = 0; i < type.columns.size(); i++)
            places[type.columns[i].name].push_back(i);
    }

    bool on_document_begin(Error&) { return true; }
    bool on_document_end(Error&) { return true; }
    bool on_array_begin(Error&)
    {
        if (depth == 0)
            result.isTable = true;
        return Deeper();
    }
    bool on_object_begin(Error&)
    {
        if (depth == 1 && result.isTable) {
            row = static_cast<char*>(store->Add());
            result.rows.rows.push_back(row);
            rowNumber++;
            member = 0;
            depth++;
            return true;
        }
        return Deeper();
    }
    bool on_array_end(std::size_t, Error&) { return Higher(); }
    bool on_object_end(std::size_t, Error&)
    {
        if (depth == 2 && row)
            EndRow();
        return Higher();
    }

    bool on_key_part(Text part, std::size_t, Error&) { return Keep(part); }
    bool on_key(Text part, std::size_t, Error&)
    {
        if (IsInRow())
            FindColumns(Whole(part));
        kept.clear();
        return true;
    }
    bool on_string_part(Text part, std::size_t, Error&) { return Keep(part); }
    bool on_string(Text part, std::size_t, Error&)
    {
        Cell(Whole(part));
        kept.clear();
        return true;
    }
    bool on_number_part(Text, Error&) { return true; } // only at the end of the text, where no cell is
    bool on_int64(std::int64_t, Text text, Error&) { return Cell(text); }
    bool on_uint64(std::uint64_t, Text text, Error&) { return Cell(text); }
    bool on_double(double number, Text text, Error&)
    {
        // 3.0 is as good as 3 in a column of whole numbers.
        if (std::trunc(number) == number && std::abs(number) < 1e15)
            return Cell(std::to_string(static_cast<long long>(number)));
        return Cell(text);
    }
    bool on_bool(bool value, Error&) { return Cell(value ? "True" : "False"); }
    bool on_null(Error&) { return Cell(""); }
    bool on_comment_part(Text, Error&) { return true; }
    bool on_comment(Text, Error&) { return true; }

private:
    using Places = std::vector<std::size_t>;
    struct Member {
        std::string name;
        const Places* columns;
    };

    bool IsInRow() const { return depth == 2 && row; }
    bool Deeper()
    {
        if (depth == 1)
            Cell(""); // no row
        depth++;
        return true;
    }
    bool Higher()
    {
        depth--;
        return IsInRow() ? Cell("") : true; // a list or an object inside a cell says nothing
    }
    bool Keep(Text part)
    {
        kept.append(part.data(), part.size());
        return true;
    }
    // Long texts and those with escaped letters arrive in parts.
    std::string_view Whole(Text part)
    {
        if (kept.empty())
            return { part.data(), part.size() };
        Keep(part);
        return kept;
    }
    // Rows mostly name their columns in the same order, which saves looking them up.
    void FindColumns(std::string_view name)
    {
        if (member >= order.size() || order[member].name != name) {
            const auto found = places.find(name);
            if (found == places.end())
                ReportUnknown(name);
            order.resize(std::max(order.size(), member + 1));
            order[member] = { std::string(name), found == places.end() ? nullptr : &found->second };
        }
        columns = order[member++].columns;
    }
    void ReportUnknown(std::string_view name)
    {
        for (const Problem& known : result.problems)
            if (known.kind == Problem::UnknownColumn && known.column == name)
                return;
        Report(Problem::UnknownColumn, name);
    }
    void Report(Problem::Kind kind, std::string_view column = {}, std::string_view text = {})
    {
        result.problems.push_back({ kind, rowNumber, std::string(column), std::string(text) });
    }

    bool Cell(std::string_view text)
    {
        if (depth == 1 && result.isTable) {
            rowNumber++;
            Report(Problem::NoRow);
        }
        if (!IsInRow() || !columns)
            return true;
        for (std::size_t place : *columns) {
            const MetaColumn& column = type.columns[place];
            lastRow[place] = rowNumber;
            if (IsAsBefore(column, text))
                continue;
            const CellResult read = column.type->read(*column.type, row + column.offset, text);
            if (read != CellResult::Good && !column.isHidden)
                Report(read == CellResult::Broken ? Problem::BrokenCell : Problem::DoubtfulCell, column.name, text);
        }
        return true;
    }
    // Looking up an id takes longer than a glance at the row before, which often has the same one.
    bool IsAsBefore(const MetaColumn& column, std::string_view text)
    {
        const auto& rows = result.rows.rows;
        if (column.type != &nameType || rows.size() < 2)
            return false;
        const Name before = *reinterpret_cast<const Name*>(static_cast<const char*>(rows[rows.size() - 2]) + column.offset);
        if (before.Text() != text)
            return false;
        *reinterpret_cast<Name*>(row + column.offset) = before;
        return true;
    }
    void EndRow()
    {
        for (std::size_t place = 0; place < lastRow.size(); place++)
            if (type.columns[place].type->isNeeded && lastRow[place] != rowNumber)
                Report(Problem::MissingColumn, type.columns[place].name);
        type.finish(row);
        row = nullptr;
    }

    const CellType& nameType = CellTypeOf(static_cast<const Name*>(nullptr));
    const MetaRowType& type;
    TableJson::Result& result;
    std::shared_ptr<RowStore> store;
    std::unordered_map<std::string_view, Places> places; // of the columns, by name: a class may read one twice
    std::vector<std::size_t> lastRow;                    // that had the column
    std::vector<Member> order;                           // of the columns in the rows so far

    int depth = 0;
    std::size_t rowNumber = 0;
    char* row = nullptr;
    std::size_t member = 0;
    const Places* columns = nullptr; // of the present cell; null: nothing reads it
    std::string kept;
};
}

TableJson::Result TableJson::Read(const MetaTableBase& table, std::string_view json)
{
    Result result;
    boost::json::basic_parser<Reader> parser({}, table, result);
    boost::json::error_code error;
    const std::size_t read = parser.write_some(false, json.data(), json.size(), error);
    const bool hasMore = json.find_first_not_of(" \t\r\n", read) != json.npos;
    if (error || hasMore)
        FailLoading(table, "not JSON at character " + std::to_string(read + 1) + ": " + (error ? error.message() : "more text behind the value"));
    return result;
}

std::string TableJson::Problem::Text() const
{
    std::string where = kind == UnknownColumn ? "" : "row " + std::to_string(row);
    if (!column.empty())
        where += (where.empty() ? "" : ", ") + column;
    switch (kind) {
    case UnknownColumn: return where + ": no such column";
    case MissingColumn: return where + ": must be there";
    case NoRow: return where + ": is no object";
    default: return where + ": cannot read \"" + cell + "\"";
    }
}

std::string TableJson::Write(const MetaTableBase& table, const void* row)
{
    std::string json;
    for (const MetaColumn& column : table.RowType().columns) {
        if (column.isHidden)
            continue;
        const std::string text = column.Text(row);
        json += (json.empty() ? "{\"" : ", \"") + column.name + "\": " + (column.type->isNumber ? text : Json(text).Text());
    }
    return json + "}";
}
