#pragma once
#include "data/ReinforceData.h"
#include "data/StatId.h"
#include "engine/DateTime.h"
#include "engine/Fields.h"
#include "engine/Geometry.h"
#include "engine/Name.h"
#include <array>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

// A row class names its fields, and the type of a field decides how its column is read:
//
//     int, double, float, bool, any NAMED_ENUM              one value
//     Name (an id, a path), std::string (a text to show)    the text as it stands
//     StatId, ReinforceData, Vec2, Color32, DateTime        one of these
//     std::vector of them                                   pieces between commas or blanks
//
// A column that a row leaves out keeps the field's first value; one that cannot be read gives 0 or nothing. Enumerations
// and colours must be there. These read a column in another way than its plain type:

// An enumeration that a row may leave out.
template<NamedEnum E>
struct MayLack {
    E value{};
    operator E() const { return value; }
};
// Written in any letter case.
template<NamedEnum E>
struct AnyCase {
    E value{};
    operator E() const { return value; }
};
struct NamesOrNull : std::vector<Name> {};    // empty when one of the pieces is the word "null"
struct ExactDoubles : std::vector<double> {}; // a piece that is no number ends the loading

// One field for many columns. A range counts through them, the last one fastest: "tier[0-9]_[0-3]_power".
// "[rarity]" stands for common to myth.
template<std::size_t size>
struct ColumnNames {
    char text[size];
    constexpr ColumnNames(const char (&names)[size])
    {
        for (std::size_t i = 0; i < size; i++)
            text[i] = names[i];
    }
    constexpr std::size_t Count() const
    {
        std::size_t count = 1;
        for (std::size_t i = 0; i < size; i++)
            if (text[i] == '[')
                count *= text[i + 1] == 'r' ? 8 : text[i + 3] - text[i + 1] + 1;
        return count;
    }
};
template<class T, ColumnNames names>
struct Columns : std::array<T, names.Count()> {
    Columns() : std::array<T, names.Count()>{} {}
};

// A column that has another name than its field.
template<class T, ColumnNames name>
struct Called {
    T value{};
    operator T() const { return value; }
};

// What becomes of a cell in a field of one type. Cells are read from their text, whatever their kind in JSON.
enum class CellResult {
    Good,
    Doubtful, // not what the column expects: it reads as 0, as nothing, or as a number without a name
    Broken    // the row cannot be used
};
struct CellType {
    std::string name;
    CellResult (*read)(const CellType& type, void* field, std::string_view text);
    std::string (*write)(const CellType& type, const void* field); // the text that a table would hold
    bool isNeeded = false;                                         // a row without the column cannot be used
    bool isNumber = false;                                         // in JSON it needs no quotes
    std::vector<std::pair<std::string_view, int>> values{};        // of an enumeration
};

const CellType& CellTypeOf(const int*);
const CellType& CellTypeOf(const double*);
const CellType& CellTypeOf(const float*);
const CellType& CellTypeOf(const bool*);
const CellType& CellTypeOf(const Name*);
const CellType& CellTypeOf(const std::string*);
const CellType& CellTypeOf(const StatId*);
const CellType& CellTypeOf(const ReinforceData*);
const CellType& CellTypeOf(const DateTime*);
const CellType& CellTypeOf(const Vec2*);
const CellType& CellTypeOf(const Color32*);
const CellType& CellTypeOf(const std::vector<int>*);
const CellType& CellTypeOf(const std::vector<double>*);
const CellType& CellTypeOf(const std::vector<float>*);
const CellType& CellTypeOf(const std::vector<Name>*);
const CellType& CellTypeOf(const std::vector<StatId>*);
const CellType& CellTypeOf(const NamesOrNull*);
const CellType& CellTypeOf(const ExactDoubles*);

namespace detail {
enum class EnumCell { Needed, MayLack, AnyCase, List };
CellType MakeEnumCell(const char* typeName, const char* valueNames, EnumCell kind);
CellResult ReadEnumList(const CellType& type, std::vector<int>& numbers, std::string_view text);
std::string WriteEnumList(const CellType& type, const std::vector<int>& numbers);

template<class E, EnumCell kind>
const CellType& EnumCellType()
{
    static const CellType type = MakeEnumCell(typeid(E).name(), NamesOf(E{}), kind);
    return type;
}
}
template<NamedEnum E>
const CellType& CellTypeOf(const E*)
{
    return detail::EnumCellType<E, detail::EnumCell::Needed>();
}
template<class E>
const CellType& CellTypeOf(const MayLack<E>*)
{
    return detail::EnumCellType<E, detail::EnumCell::MayLack>();
}
template<class E>
const CellType& CellTypeOf(const AnyCase<E>*)
{
    return detail::EnumCellType<E, detail::EnumCell::AnyCase>();
}
template<NamedEnum E>
const CellType& CellTypeOf(const std::vector<E>*)
{
    static const CellType type = [] {
        CellType list = detail::MakeEnumCell(typeid(E).name(), NamesOf(E{}), detail::EnumCell::List);
        list.read = [](const CellType& type, void* field, std::string_view text) {
            std::vector<int> numbers;
            const CellResult result = detail::ReadEnumList(type, numbers, text);
            auto& values = *static_cast<std::vector<E>*>(field);
            values.clear();
            for (int number : numbers)
                values.push_back(static_cast<E>(number));
            return result;
        };
        list.write = [](const CellType& type, const void* field) {
            std::vector<int> numbers;
            for (E value : *static_cast<const std::vector<E>*>(field))
                numbers.push_back(static_cast<int>(value));
            return detail::WriteEnumList(type, numbers);
        };
        return list;
    }();
    return type;
}
