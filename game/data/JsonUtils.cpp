/*
 * Reads members of a JSON object by first turning them into text and then parsing that text as the
 * wanted type. GetNode is the one way in and refuses anything but an object; GetString builds on
 * it, and the typed getters build on GetString. Numbers go through ReadNumber or through the same
 * cell readers that table columns use, and lists are cut into pieces by CellText.
 */
#include "data/JsonUtils.h"
#include "data/CellText.h"
#include "data/Columns.h"
#include <algorithm>

using JsonUtils::GetString;

namespace {
// As a column of a table is read.
template<class T>
T Cell(const Json& data, std::string_view key)
{
    T value{};
    // The reader is chosen by the type of the pointer. Only a Broken result throws; after any
    // other one the value is returned as the reader left it.
    const CellType& type = CellTypeOf(&value);
    if (type.read(type, &value, GetString(data, key)) == CellResult::Broken)
        JsonUtils::detail::Fail(key, "is no " + type.name);
    return value;
}

template<class T>
T Number(const Json& data, std::string_view key)
{
    T number{};
    // The outcome is ignored on purpose of leniency: text that is no number doesn't throw here,
    // unlike a Broken cell.
    ReadNumber(GetString(data, key), number);
    return number;
}

// So many numbers, or none.
template<std::size_t count>
std::vector<float> Numbers(const Json& data, std::string_view key)
{
    std::vector<float> numbers = JsonUtils::GetFloatList(data, key);
    // Too few, too many and unreadable numbers all end here, so callers can index every part
    // without checking. For three numbers, "1 2" gives 0, 0, 0.
    if (numbers.size() != count)
        numbers.assign(count, 0);
    return numbers;
}
}

void JsonUtils::detail::Fail(std::string_view key, std::string_view wrong) { throw JsonError(std::string(key) + ' ' + std::string(wrong)); }

const Json& JsonUtils::GetNode(const Json& data, std::string_view key)
{
    // Checked before the lookup, so asking a list or a plain value for a member throws an error
    // that names the key.
    if (!data.IsObject())
        JsonUtils::detail::Fail(key, "is looked for in what is no object");
    return data[key];
}
// A missing member comes back as a node that says so, which is how null can still count as
// present.
bool JsonUtils::HasKey(const Json& data, std::string_view key) { return !GetNode(data, key).IsMissing(); }

std::string JsonUtils::GetString(const Json& data, std::string_view key)
{
    const Json& node = GetNode(data, key);
    // Booleans are spelled out as words, so GetBool and the string getters work from the same
    // text.
    return node.IsBool() ? node.Bool() ? "True" : "False" : node.Plain();
}

int JsonUtils::GetInt(const Json& data, std::string_view key) { return Number<int>(data, key); }
std::int64_t JsonUtils::GetLong(const Json& data, std::string_view key) { return Number<std::int64_t>(data, key); }
std::uint16_t JsonUtils::GetUShort(const Json& data, std::string_view key) { return Number<std::uint16_t>(data, key); }
BigInteger JsonUtils::GetBigInt(const Json& data, std::string_view key) { return Number<BigInteger>(data, key); }
float JsonUtils::GetFloat(const Json& data, std::string_view key) { return Cell<float>(data, key); }
double JsonUtils::GetDouble(const Json& data, std::string_view key) { return Cell<double>(data, key); }
bool JsonUtils::GetBool(const Json& data, std::string_view key) { return Cell<bool>(data, key); }
DateTime JsonUtils::GetDateTime(const Json& data, std::string_view key) { return Cell<DateTime>(data, key); }

std::vector<std::string> JsonUtils::GetStringList(const Json& data, std::string_view key)
{
    std::vector<std::string> pieces;
    // The pieces are views into a temporary text that ends with this statement, so each is copied
    // into a string of its own.
    CellText::ForEachPiece(GetString(data, key), [&](std::string_view piece) { pieces.emplace_back(piece); });
    return pieces;
}

std::vector<std::string> JsonUtils::detail::PiecesOrNull(const Json& data, std::string_view key)
{
    auto pieces = GetStringList(data, key);
    // One null piece empties the whole list: "a,null,b" gives nothing, not a and b.
    return std::ranges::any_of(pieces, &CellText::IsNull) ? std::vector<std::string>{} : pieces;
}

std::vector<std::int64_t> JsonUtils::GetLongList(const Json& data, std::string_view key)
{
    std::vector<std::int64_t> numbers;
    // Each number is read straight into its new element. On a failure the ones already read are
    // dropped too, so "1,x,3" gives an empty list.
    for (const std::string& piece : GetStringList(data, key))
        if (!ReadNumber(piece, numbers.emplace_back()))
            return {};
    return numbers;
}
std::vector<int> JsonUtils::GetIntList(const Json& data, std::string_view key) { return Cell<std::vector<int>>(data, key); }
std::vector<float> JsonUtils::GetFloatList(const Json& data, std::string_view key) { return Cell<std::vector<float>>(data, key); }
std::vector<double> JsonUtils::GetDoubleList(const Json& data, std::string_view key) { return Cell<std::vector<double>>(data, key); }

Vec2 JsonUtils::GetVector2(const Json& data, std::string_view key) { return Cell<Vec2>(data, key); }
Vec3 JsonUtils::GetVector3(const Json& data, std::string_view key)
{
    const auto part = Numbers<3>(data, key);
    return { part[0], part[1], part[2] };
}
Box JsonUtils::GetAAB2(const Json& data, std::string_view key)
{
    const auto part = Numbers<4>(data, key);
    // The text has both x values first, while Box takes a corner and a size: "1 4 2 8" becomes
    // corner 1, 2 with width 3 and height 6.
    return { part[0], part[2], part[1] - part[0], part[3] - part[2] };
}
Color32 JsonUtils::GetColor32(const Json& data, std::string_view key) { return Cell<Color32>(data, key); }
