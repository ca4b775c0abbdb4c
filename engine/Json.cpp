#include "engine/Json.h"
#include <algorithm>
#include <boost/json/basic_parser_impl.hpp>
#include <charconv>
#include <cmath>
#include <iterator>
#include <limits>
#include <unicode/utf8.h>

Json::Json(Array items) : value(std::make_shared<Array>(std::move(items))) {}
Json::Json(Object members) : value(std::make_shared<Object>(std::move(members))) {}

Json Json::Digits(std::string digits)
{
    std::int64_t small = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), small);
    if (error == std::errc{} && end == digits.data() + digits.size())
        return small;
    Json json;
    json.value = Long{ std::move(digits) };
    return json;
}

// --- reading ---------------------------------------------------------------------------------------------------------

// What has grown beyond all numbers stays the largest there is: JSON has no sign for endless.
static double InRange(double number) { return std::clamp(number, std::numeric_limits<double>::lowest(), std::numeric_limits<double>::max()); }

namespace {
// Called by the parser for each piece of the text.
struct Builder {
    static constexpr std::size_t max_object_size = -1, max_array_size = -1, max_key_size = -1, max_string_size = -1;
    using Error = boost::system::error_code;
    using View = boost::json::string_view;

    std::vector<Json> values;      // of arrays and objects that aren't complete yet, one after the other
    std::vector<std::string> keys; // of their members
    std::string text;              // of a string or a number that comes in parts

    bool Put(Json json)
    {
        values.push_back(std::move(json));
        return true;
    }
    std::string Take(View last)
    {
        if (text.empty())
            return { last.data(), last.size() };
        text.append(last.data(), last.size());
        return std::exchange(text, {});
    }
    bool Part(View part)
    {
        text.append(part.data(), part.size());
        return true;
    }

    bool on_document_begin(Error&) { return true; }
    bool on_document_end(Error&) { return true; }
    bool on_object_begin(Error&) { return true; }
    bool on_array_begin(Error&) { return true; }
    bool on_object_end(std::size_t count, Error&)
    {
        const auto firstValue = values.end() - count;
        const auto firstKey = keys.end() - count;
        Json::Object members;
        members.reserve(count);
        for (std::size_t i = 0; i < count; i++)
            members.emplace_back(std::move(firstKey[i]), std::move(firstValue[i]));
        keys.erase(firstKey, keys.end());
        values.erase(firstValue, values.end());
        return Put(std::move(members));
    }
    bool on_array_end(std::size_t count, Error&)
    {
        const auto first = values.end() - count;
        Json::Array items(std::make_move_iterator(first), std::make_move_iterator(values.end()));
        values.erase(first, values.end());
        return Put(std::move(items));
    }
    bool on_key_part(View part, std::size_t, Error&) { return Part(part); }
    bool on_key(View last, std::size_t, Error&)
    {
        keys.push_back(Take(last));
        return true;
    }
    bool on_string_part(View part, std::size_t, Error&) { return Part(part); }
    bool on_string(View last, std::size_t, Error&) { return Put(Take(last)); }
    bool on_number_part(View part, Error&) { return Part(part); }
    bool on_int64(std::int64_t number, View, Error&)
    {
        text.clear();
        return Put(number);
    }
    bool on_uint64(std::uint64_t, View last, Error&) { return Put(Json::Digits(Take(last))); }
    bool on_double(double number, View last, Error&)
    {
        std::string digits = Take(last);
        if (digits.find_first_of(".eE") == std::string::npos)
            return Put(Json::Digits(std::move(digits)));
        // The parser's own number can be the neighbour of the right one, and amounts would drift with each save.
        std::from_chars(digits.data(), digits.data() + digits.size(), number); // leaves it when it is out of range
        return Put(InRange(number));
    }
    bool on_bool(bool flag, Error&) { return Put(flag); }
    bool on_null(Error&) { return Put(nullptr); }
    bool on_comment_part(View, Error&) { return true; }
    bool on_comment(View, Error&) { return true; }
};
}

Json Json::Parse(std::string_view text)
{
    if (text.starts_with("\xEF\xBB\xBF")) // byte-order mark
        text.remove_prefix(3);
    boost::json::parse_options options;
    options.max_depth = 200;
    boost::json::basic_parser<Builder> parser(options);
    boost::system::error_code error;
    std::size_t read = parser.write_some(false, text.data(), text.size(), error);
    if (!error)
        read = std::min(text.find_first_not_of(" \t\r\n", read), text.size());
    if (error || read < text.size()) {
        const auto line = 1 + std::count(text.begin(), text.begin() + std::min(read, text.size()), '\n');
        throw JsonError("Not JSON at character " + std::to_string(read + 1) + ", line " + std::to_string(line) + ": "
                        + (error ? error.message() : "more text behind the value"));
    }
    return std::move(parser.handler().values.front());
}

std::optional<Json> Json::TryParse(std::string_view text, std::string* error)
{
    try {
        return Parse(text);
    } catch (const JsonError& wrong) {
        if (error)
            *error = wrong.what();
        return std::nullopt;
    }
}

// --- writing ---------------------------------------------------------------------------------------------------------

// As few digits as give the same number again, with an exponent only for very large and small ones.
static std::string RealText(double number)
{
    const double size = std::abs(number);
    const bool isUsual = number == 0 || (size >= 1e-4 && size < 1e15);
    char digits[32];
    const auto end = std::to_chars(digits, digits + sizeof digits, number, isUsual ? std::chars_format::fixed : std::chars_format::scientific).ptr;
    return { digits, end };
}

static bool IsPlain(char letter) { return letter >= 0x20 && !(letter & 0x80) && letter != '"' && letter != '\\'; }

static void WriteText(std::string& out, std::string_view text)
{
    out += '"';
    while (!text.empty()) {
        const std::size_t plain = static_cast<std::size_t>(std::ranges::find_if_not(text, IsPlain) - text.begin());
        out += text.substr(0, plain);
        text.remove_prefix(plain);
        if (text.empty())
            break;

        std::size_t length = 0;
        std::int32_t letter = 0;
        U8_NEXT(text.data(), length, text.size(), letter);
        static constexpr std::string_view marks = "\"\\\b\f\n\r\t", names = "\"\\bfnrt";
        if (letter < 0)
            out += "\uFFFD"; // no UTF-8: written as it is, nobody could read the text again
        else if (letter >= 0x80)
            out += text.substr(0, length);
        else if (const auto place = marks.find(text.front()); place != marks.npos)
            (out += '\\') += names[place];
        else
            ((out += "\\u00") += "01"[letter >> 4]) += "0123456789abcdef"[letter & 15];
        text.remove_prefix(length);
    }
    out += '"';
}

void Json::Write(std::string& out) const
{
    if (IsText())
        WriteText(out, String());
    else if (IsReal() && std::isnan(Number()))
        out += "null";
    else if (IsReal()) {
        const std::string digits = RealText(InRange(Number()));
        out += digits;
        if (digits.find_first_of(".e") == std::string::npos)
            out += ".0"; // stays a real when it is read again
    } else if (IsArray()) {
        out += '[';
        for (const Json& item : Items()) {
            if (&item != &Items().front())
                out += ',';
            item.Write(out);
        }
        out += ']';
    } else if (IsObject()) {
        out += '{';
        bool isFirst = true;
        for (const auto& [name, member] : Members()) {
            if (member.IsMissing())
                continue;
            if (!std::exchange(isFirst, false))
                out += ',';
            WriteText(out, name);
            out += ':';
            member.Write(out);
        }
        out += '}';
    } else
        out += IsMissing() || IsNull() ? "null" : Plain();
}

std::string Json::Text() const
{
    std::string out;
    Write(out);
    return out;
}

// --- looking ---------------------------------------------------------------------------------------------------------

bool Json::Bool(bool otherwise) const { return IsBool() ? std::get<bool>(value) : otherwise; }

std::int64_t Json::Integer(std::int64_t otherwise) const
{
    const auto* number = std::get_if<std::int64_t>(&value);
    return number ? *number : otherwise;
}

double Json::Number(double otherwise) const
{
    if (const auto* real = std::get_if<double>(&value))
        return *real;
    if (const auto* integer = std::get_if<std::int64_t>(&value))
        return static_cast<double>(*integer);
    if (const auto* digits = std::get_if<Long>(&value)) {
        double number = otherwise;
        std::from_chars(digits->digits.data(), digits->digits.data() + digits->digits.size(), number);
        return number;
    }
    return otherwise;
}

const std::string& Json::String() const
{
    static const std::string none;
    const auto* text = std::get_if<std::string>(&value);
    return text ? *text : none;
}

std::string Json::Plain() const
{
    if (const auto* digits = std::get_if<Long>(&value))
        return digits->digits;
    if (IsInteger())
        return std::to_string(Integer());
    if (IsReal())
        return RealText(Number());
    if (IsBool())
        return Bool() ? "true" : "false";
    return String();
}

const Json::Array& Json::Items() const&
{
    static const Array none;
    const auto* items = std::get_if<std::shared_ptr<Array>>(&value);
    return items ? **items : none;
}

const Json::Object& Json::Members() const&
{
    static const Object none;
    const auto* members = std::get_if<std::shared_ptr<Object>>(&value);
    return members ? **members : none;
}

static const Json missing;

// The last one counts when a text names a member twice, as for every other reader.
template<class Members>
static auto FindLast(Members& members, std::string_view wanted) -> decltype(&members.front().second)
{
    const auto found = std::find_if(members.rbegin(), members.rend(), [&](const auto& member) { return member.first == wanted; });
    return found == members.rend() ? nullptr : &found->second;
}

const Json& Json::operator[](std::string_view wanted) const
{
    const Json* member = FindLast(Members(), wanted);
    return member ? *member : missing;
}

const Json& Json::operator[](std::size_t place) const { return place < Items().size() ? Items()[place] : missing; }

// --- changing --------------------------------------------------------------------------------------------------------

template<class T>
static T& Own(std::shared_ptr<T>& shared)
{
    if (shared.use_count() > 1)
        shared = std::make_shared<T>(*shared);
    return *shared;
}

Json::Array& Json::OwnItems()
{
    if (!IsArray())
        value = std::make_shared<Array>();
    return Own(std::get<std::shared_ptr<Array>>(value));
}

Json::Object& Json::OwnMembers()
{
    if (!IsObject())
        value = std::make_shared<Object>();
    return Own(std::get<std::shared_ptr<Object>>(value));
}

Json* Json::Find(std::string_view wanted) { return IsObject() ? FindLast(OwnMembers(), wanted) : nullptr; }

Json& Json::Set(std::string_view name, Json next)
{
    if (Json* member = Find(name))
        return *member = std::move(next);
    return OwnMembers().emplace_back(std::string(name), std::move(next)).second;
}

Json& Json::Add(Json item) { return OwnItems().emplace_back(std::move(item)); }

bool Json::Remove(std::string_view name)
{
    return IsObject() && std::erase_if(OwnMembers(), [&](const auto& member) { return member.first == name; }) > 0;
}

bool operator==(const Json& a, const Json& b)
{
    if (a.IsArray() && b.IsArray())
        return a.Items() == b.Items();
    if (a.IsObject() && b.IsObject())
        return a.Members() == b.Members();
    return a.value == b.value;
}
