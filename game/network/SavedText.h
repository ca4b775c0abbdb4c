#pragma once
#include "engine/BigInteger.h"
#include "engine/Format.h"
#include "engine/Maps.h"
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Values, lists and dictionaries as the texts of saved fields. Nothing is escaped.
namespace SavedText {
inline std::string Write(const std::string& text) { return text; }
inline std::string Write(const BigInteger& number) { return number.Text(); }
inline std::string Write(bool value) { return value ? "True" : "False"; }
template<class Number>
std::string Write(Number number)
{
    return PlainNumber(number);
}

// False when the text is nothing of the kind.
inline bool Read(std::string_view text, std::string& value) { return value = text, true; }
bool Read(std::string_view text, bool& value); // in any letter case
template<class Number>
bool Read(std::string_view text, Number& value)
{
    return ReadNumber(text, value);
}

template<class T>
std::string WriteList(const std::vector<T>& list, std::string_view between)
{
    std::string text;
    for (std::size_t i = 0; i < list.size(); i++)
        text.append(i ? between : "").append(Write(static_cast<const T&>(list[i])));
    return text;
}

// "a : 1, b : 2"; a list as value "a : 1|2|3", a dictionary "a : x = 1 | y = 2".
template<class K, class V>
std::string WriteDictionary(const OrderedMap<K, V>& dictionary, std::string_view equals = " : ", std::string_view between = ", ")
{
    std::string text;
    for (const auto& [key, value] : dictionary) {
        text.append(text.empty() ? "" : between).append(Write(key)).append(equals);
        if constexpr (requires { WriteList(value, ""); })
            text += WriteList(value, "|");
        else if constexpr (requires { WriteDictionary(value); })
            text += WriteDictionary(value, " = ", " | ");
        else
            text += Write(value);
    }
    return text;
}

namespace detail {
[[noreturn]] inline void Fail(std::string_view text) { throw std::invalid_argument("this is no dictionary: " + std::string(text)); }
std::vector<std::string_view> Split(std::string_view text, char separator); // with the empty parts

template<class T>
bool ReadValue(std::string_view text, T& value)
{
    return Read(text, value);
}
template<class T>
bool ReadValue(std::string_view text, std::vector<T>& list)
{
    for (const std::string_view part : Split(text, '|')) {
        T item{};
        if (Read(part, item))
            list.push_back(std::move(item));
        else if (std::is_same_v<T, int> && !part.empty())
            Fail(text);
    }
    return true;
}
template<class V>
bool ReadValue(std::string_view text, OrderedMap<std::string, V>& dictionary)
{
    for (const std::string_view entry : Split(text, '|')) {
        const auto parts = Split(entry, '=');
        V value{};
        if (entry.empty())
            continue;
        if (parts.size() < 2 || (Read(parts[1], value) && !dictionary.TryAdd(std::string(parts[0]), value)))
            Fail(text);
    }
    return true;
}
}

// Blanks are lost, also those inside keys. An entry whose key or value isn't of its type is left out. Throws when a key comes
// twice and when the text has another form.
template<class K, class V>
OrderedMap<K, V> ReadDictionary(std::string_view text)
{
    constexpr bool isOfNumberLists = std::is_same_v<V, std::vector<int>>; // a key alone has an empty list there
    constexpr bool isOfTexts = std::is_same_v<V, std::string> || std::is_same_v<V, std::vector<std::string>>;
    std::string packed(text);
    std::erase(packed, ' ');
    OrderedMap<K, V> dictionary;
    for (const std::string_view entry : detail::Split(packed, ',')) {
        const auto parts = detail::Split(entry, ':');
        K key{};
        V value{};
        if (entry.empty() || (isOfNumberLists && parts[0].empty()))
            continue;
        const bool hasKey = Read(parts[0], key);
        if (!hasKey && !isOfTexts)
            continue;
        if (parts.size() < 2 && !isOfNumberLists)
            detail::Fail(text);
        if (parts.size() > 1 && !detail::ReadValue(parts[1], value))
            continue;
        if (hasKey ? !dictionary.TryAdd(key, std::move(value)) : std::is_same_v<V, std::string>)
            detail::Fail(text);
    }
    return dictionary;
}
}
