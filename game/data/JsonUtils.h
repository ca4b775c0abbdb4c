#pragma once
#include "engine/BigInteger.h"
#include "engine/DateTime.h"
#include "engine/Fields.h"
#include "engine/Format.h"
#include "engine/Geometry.h"
#include "engine/Json.h"

// Typed values out of the members of a JSON object: one of a reply, a record or a table row. A member is read from its text
// whatever its kind, so "5" is as good as 5. One that is missing, null or can't be read gives 0, nothing or an empty list.
// Where more is expected, it says so; what breaks that is thrown.
namespace JsonUtils {
bool HasKey(const Json& data, std::string_view key); // also when it is null; `data` must be an object
const Json& GetNode(const Json& data, std::string_view key);
inline const Json& GetData(const Json& data, std::string_view key) { return GetNode(data, key); }

std::string GetString(const Json& data, std::string_view key);
int GetInt(const Json& data, std::string_view key);
std::int64_t GetLong(const Json& data, std::string_view key);
std::uint16_t GetUShort(const Json& data, std::string_view key);
BigInteger GetBigInt(const Json& data, std::string_view key);
float GetFloat(const Json& data, std::string_view key); // "1,5" is read as 1.5
double GetDouble(const Json& data, std::string_view key);
bool GetBool(const Json& data, std::string_view key); // true in any letter case, or a number that isn't 0
DateTime GetDateTime(const Json& data, std::string_view key);
inline bool IsEmptyDateTime(DateTime date) { return date.IsEmpty(); }

// Lists are written as one text, with commas or blanks between the pieces. A piece that is no number leaves the list empty,
// in a list of ints it is left out.
std::vector<std::string> GetStringList(const Json& data, std::string_view key);
inline std::vector<std::string> GetDataList(const Json& data, std::string_view key) { return GetStringList(data, key); }
std::vector<int> GetIntList(const Json& data, std::string_view key);
std::vector<std::int64_t> GetLongList(const Json& data, std::string_view key);
std::vector<float> GetFloatList(const Json& data, std::string_view key);
std::vector<double> GetDoubleList(const Json& data, std::string_view key);

Vec2 GetVector2(const Json& data, std::string_view key); // "1.5 -2"; zero unless there are as many numbers as it takes
Vec3 GetVector3(const Json& data, std::string_view key);
Box GetAAB2(const Json& data, std::string_view key);        // from x, to x, from y, to y
Color32 GetColor32(const Json& data, std::string_view key); // must be four numbers from 0 to 255

// By the value's name or its number. The member must be there; an unknown name gives the value 0.
template<NamedEnum E> E GetEnum(const Json& data, std::string_view key);
// Every piece must be a name or a number.
template<NamedEnum E> std::vector<E> GetEnumList(const Json& data, std::string_view key);

inline std::string JsonEncode(const Json& value) { return value.Text(); }
inline Json JsonDecode(std::string_view text) { return Json::Parse(text); }

namespace detail {
[[noreturn]] void Fail(std::string_view key, std::string_view wrong);
std::vector<std::string> PiecesOrNull(const Json& data, std::string_view key); // none when one is the word "null"
template<NamedEnum E>
bool ReadEnum(std::string_view text, E& value)
{
    int number = 0;
    const auto named = EnumFromName<E>(text);
    const bool isKnown = named || ReadNumber(text, number);
    value = named.value_or(static_cast<E>(number));
    return isKnown;
}
}
}

template<NamedEnum E>
E JsonUtils::GetEnum(const Json& data, std::string_view key)
{
    if (!HasKey(data, key))
        detail::Fail(key, "is missing");
    E value{};
    detail::ReadEnum(GetString(data, key), value);
    return value;
}

template<NamedEnum E>
std::vector<E> JsonUtils::GetEnumList(const Json& data, std::string_view key)
{
    std::vector<E> values;
    for (const std::string& piece : detail::PiecesOrNull(data, key))
        if (!detail::ReadEnum(piece, values.emplace_back()))
            detail::Fail(key, "has no value " + piece);
    return values;
}
