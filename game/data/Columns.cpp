#include "data/Columns.h"
#include "data/CellText.h"
#include "engine/Format.h"
#include <cctype>
#include <cstring>

namespace {
std::string NumberText(auto number)
{
    char text[32];
    return { text, std::to_chars(text, text + sizeof text, number).ptr };
}

template<class T>
CellResult ReadNumberCell(const CellType&, void* field, std::string_view text)
{
    T& value = *static_cast<T*>(field);
    if (ReadNumber(text, value) || text.empty())
        return CellResult::Good;
    // A device with a decimal comma may have written it.
    if constexpr (std::is_floating_point_v<T>) {
        std::string pointed(text);
        std::replace(pointed.begin(), pointed.end(), ',', '.');
        ReadNumber(pointed, value);
    }
    return CellResult::Doubtful;
}
template<class T>
std::string WriteNumber(const CellType&, const void* field)
{
    return NumberText(*static_cast<const T*>(field));
}

CellResult ReadBool(const CellType&, void* field, std::string_view text)
{
    bool& value = *static_cast<bool*>(field);
    std::string word(CellText::Trim(text));
    for (char& letter : word)
        letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    int number = 0;
    const bool isNumber = ReadNumber(word, number);
    value = word == "true" || number != 0;
    return isNumber || value || word == "false" || word.empty() ? CellResult::Good : CellResult::Doubtful;
}

std::string WriteBool(const CellType&, const void* field) { return *static_cast<const bool*>(field) ? "1" : "0"; }

// Name, std::string and StatId take any text.
template<class T>
CellResult ReadText(const CellType&, void* field, std::string_view text)
{
    *static_cast<T*>(field) = T(text);
    return CellResult::Good;
}
std::string TextOf(const std::string& text) { return text; }
std::string TextOf(Name name) { return name.Text(); }
std::string TextOf(StatId stat) { return stat.Key().Text(); }
std::string TextOf(double number) { return NumberText(number); }
std::string TextOf(float number) { return NumberText(number); }
std::string TextOf(int number) { return NumberText(number); }
template<class T>
std::string WriteText(const CellType&, const void* field)
{
    return TextOf(*static_cast<const T*>(field));
}

CellResult ReadScaled(const CellType&, void* field, std::string_view text)
{
    return static_cast<ReinforceData*>(field)->Read(text) || text.empty() ? CellResult::Good : CellResult::Doubtful;
}
std::string WriteScaled(const CellType&, const void* field)
{
    const auto& value = *static_cast<const ReinforceData*>(field);
    return NumberText(value.initValue) + ',' + NumberText(value.addValue) + ',' + NumberText(value.maxLv) + ',' + NumberText(value.digits) + ','
         + EnumName(value.abilityValueType);
}

// The numbers of a list, or none when one piece is wrong.
template<class T>
bool ReadNumbers(std::string_view text, std::vector<T>& values)
{
    values.clear();
    bool isGood = true;
    CellText::ForEachPiece(text, [&](std::string_view piece) { isGood &= ReadNumber(piece, values.emplace_back()); });
    if (!isGood)
        values.clear();
    return isGood;
}

CellResult ReadVector(const CellType&, void* field, std::string_view text)
{
    std::vector<float> parts;
    ReadNumbers(text, parts);
    *static_cast<Vec2*>(field) = parts.size() == 2 ? Vec2{ parts[0], parts[1] } : Vec2{};
    return parts.size() == 2 || text.empty() ? CellResult::Good : CellResult::Doubtful;
}
std::string WriteVector(const CellType&, const void* field)
{
    const Vec2 value = *static_cast<const Vec2*>(field);
    return NumberText(value.x) + ',' + NumberText(value.y);
}

CellResult ReadColour(const CellType&, void* field, std::string_view text)
{
    std::vector<int> parts;
    ReadNumbers(text, parts);
    if (parts.size() < 4 || std::any_of(parts.begin(), parts.begin() + 4, [](int part) { return part < 0 || part > 255; }))
        return CellResult::Broken;
    const auto part = [&](int place) { return static_cast<std::uint8_t>(parts[place]); };
    *static_cast<Color32*>(field) = { part(0), part(1), part(2), part(3) };
    return CellResult::Good;
}
std::string WriteColour(const CellType&, const void* field)
{
    const Color32 value = *static_cast<const Color32*>(field);
    return NumberText(int(value.r)) + ',' + NumberText(int(value.g)) + ',' + NumberText(int(value.b)) + ',' + NumberText(int(value.a));
}

CellResult ReadDate(const CellType&, void* field, std::string_view text)
{
    DateTime& date = *static_cast<DateTime*>(field);
    date = DateTime::Parse(text);
    return date.IsEmpty() && !text.empty() ? CellResult::Doubtful : CellResult::Good;
}
std::string WriteDate(const CellType&, const void* field)
{
    const DateTime date = *static_cast<const DateTime*>(field);
    return date.IsEmpty() ? "" : date.Text();
}

template<class T>
CellResult ReadNumberList(const CellType&, void* field, std::string_view text)
{
    return ReadNumbers(text, *static_cast<std::vector<T>*>(field)) ? CellResult::Good : CellResult::Doubtful;
}
CellResult ReadIntList(const CellType&, void* field, std::string_view text)
{
    auto& values = *static_cast<std::vector<int>*>(field);
    values.clear();
    CellResult result = CellResult::Good;
    CellText::ForEachPiece(text, [&](std::string_view piece) {
        if (int value; ReadNumber(piece, value))
            values.push_back(value);
        else
            result = CellResult::Doubtful; // the others count
    });
    return result;
}
template<class T>
CellResult ReadTextList(const CellType&, void* field, std::string_view text)
{
    auto& values = *static_cast<std::vector<T>*>(field);
    values.clear();
    CellText::ForEachPiece(text, [&](std::string_view piece) { values.emplace_back(piece); });
    return CellResult::Good;
}
CellResult ReadNamesOrNull(const CellType& type, void* field, std::string_view text)
{
    bool isNull = false;
    CellText::ForEachPiece(text, [&](std::string_view piece) { isNull |= CellText::IsNull(piece); });
    return ReadTextList<Name>(type, field, isNull ? std::string_view{} : text);
}
CellResult ReadExactDoubles(const CellType&, void* field, std::string_view text)
{
    auto& values = *static_cast<std::vector<double>*>(field);
    values.clear();
    for (std::size_t from = 0, comma = 0; !text.empty() && comma != text.npos; from = comma + 1) {
        comma = text.find(',', from);
        if (!ReadNumber(text.substr(from, comma - from), values.emplace_back()))
            return CellResult::Broken;
    }
    return CellResult::Good;
}
template<class T>
std::string WriteList(const CellType&, const void* field)
{
    std::string text;
    for (const T& value : *static_cast<const std::vector<T>*>(field))
        text += (text.empty() ? "" : ",") + TextOf(value);
    return text;
}

// A value's name or any number. A number without a name is doubtful, other words are broken and give 0.
CellResult ReadValue(const CellType& type, std::string_view text, int& value, bool isAnyCase = false)
{
    const auto isSame = [&](char a, char b) { return a == b || (isAnyCase && std::tolower(a) == std::tolower(b)); };
    for (const auto& [name, number] : type.values)
        if (std::equal(name.begin(), name.end(), text.begin(), text.end(), isSame)) {
            value = number;
            return CellResult::Good;
        }
    if (!ReadNumber(text, value))
        return CellResult::Broken;
    const auto isIt = [&](const auto& known) { return known.second == value; };
    return std::any_of(type.values.begin(), type.values.end(), isIt) ? CellResult::Good : CellResult::Doubtful;
}
std::string ValueName(const CellType& type, int value)
{
    for (const auto& [name, number] : type.values)
        if (number == value)
            return std::string(name);
    return NumberText(value);
}
template<bool isAnyCase>
CellResult ReadEnum(const CellType& type, void* field, std::string_view text)
{
    int value = 0;
    const CellResult result = ReadValue(type, text, value, isAnyCase);
    std::memcpy(field, &value, sizeof value);
    return result == CellResult::Good ? result : CellResult::Doubtful;
}
std::string WriteEnum(const CellType& type, const void* field)
{
    int value = 0;
    std::memcpy(&value, field, sizeof value);
    return ValueName(type, value);
}
}

CellType detail::MakeEnumCell(const char* typeName, const char* valueNames, EnumCell kind)
{
    const bool isNeeded = kind == EnumCell::Needed || kind == EnumCell::AnyCase;
    CellType type{ typeName, &ReadEnum<false>, &WriteEnum, isNeeded, false, TakeEnumValues(valueNames) };
    type.name.erase(0, type.name.find_first_not_of("0123456789")); // compilers put the length before it
    type.name.insert(0, kind == EnumCell::List ? "enum list " : "enum ");
    if (kind == EnumCell::AnyCase)
        type.read = &ReadEnum<true>;
    return type;
}

CellResult detail::ReadEnumList(const CellType& type, std::vector<int>& numbers, std::string_view text)
{
    bool isNull = false;
    CellResult result = CellResult::Good;
    CellText::ForEachPiece(text, [&](std::string_view piece) {
        isNull |= CellText::IsNull(piece);
        result = std::max(result, ReadValue(type, piece, numbers.emplace_back()));
    });
    if (isNull)
        numbers.clear();
    return isNull ? CellResult::Good : result;
}
std::string detail::WriteEnumList(const CellType& type, const std::vector<int>& numbers)
{
    std::string text;
    for (int number : numbers)
        text += (text.empty() ? "" : ",") + ValueName(type, number);
    return text;
}

#define CELL_TYPE(Type, ...)                    \
    const CellType& CellTypeOf(const Type*)     \
    {                                           \
        static const CellType type __VA_ARGS__; \
        return type;                            \
    }
CELL_TYPE(int, { "int", &ReadNumberCell<int>, &WriteNumber<int>, false, true })
CELL_TYPE(double, { "double", &ReadNumberCell<double>, &WriteNumber<double>, false, true })
CELL_TYPE(float, { "float", &ReadNumberCell<float>, &WriteNumber<float>, false, true })
CELL_TYPE(bool, { "bool", &ReadBool, &WriteBool, false, true })
CELL_TYPE(Name, { "string", &ReadText<Name>, &WriteText<Name> })
CELL_TYPE(std::string, { "string", &ReadText<std::string>, &WriteText<std::string> })
CELL_TYPE(StatId, { "string", &ReadText<StatId>, &WriteText<StatId> })
CELL_TYPE(ReinforceData, { "level-scaled value", &ReadScaled, &WriteScaled })
CELL_TYPE(DateTime, { "date", &ReadDate, &WriteDate })
CELL_TYPE(Vec2, { "2D vector", &ReadVector, &WriteVector })
CELL_TYPE(Color32, { "colour", &ReadColour, &WriteColour, true })
CELL_TYPE(std::vector<int>, { "int list", &ReadIntList, &WriteList<int> })
CELL_TYPE(std::vector<double>, { "double list", &ReadNumberList<double>, &WriteList<double> })
CELL_TYPE(std::vector<float>, { "float list", &ReadNumberList<float>, &WriteList<float> })
CELL_TYPE(std::vector<Name>, { "string list", &ReadTextList<Name>, &WriteList<Name> })
CELL_TYPE(std::vector<StatId>, { "string list", &ReadTextList<StatId>, &WriteList<StatId> })
CELL_TYPE(NamesOrNull, { "string list", &ReadNamesOrNull, &WriteList<Name> })
CELL_TYPE(ExactDoubles, { "double list", &ReadExactDoubles, &WriteList<double> })
#undef CELL_TYPE
