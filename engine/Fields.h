#pragma once
#include <array>
#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A class names its fields once, and everything that walks them (table rows, saved records, templates,
// checks, debug views) uses that one list:
//
//     struct MetaItemInfo : MetaImageInfo {
//         ItemUseType itemUseType{};
//         int boxId = 0;
//         FIELDS(MetaImageInfo, itemUseType, boxId)
//     };
//     ForEachField(row, [](std::string_view name, auto& field) { ... }); // the base's fields first
#define FIELDS_ROOT(...)                                                                     \
    template<class V> void VisitFields(V&& visit) { visit(#__VA_ARGS__ __VA_OPT__(,) __VA_ARGS__); }
#define FIELDS(Base, ...)                                                                    \
    template<class V> void VisitFields(V&& visit)                                            \
    {                                                                                        \
        Base::VisitFields(visit);                                                            \
        visit(#__VA_ARGS__ __VA_OPT__(,) __VA_ARGS__);                                       \
    }

// An enumeration whose values know their names. Values may be given: NAMED_ENUM(Kind, None, Boss = 10).
#define NAMED_ENUM(Type, ...)                                                                \
    enum class Type : int { __VA_ARGS__ };                                                   \
    constexpr const char* NamesOf(Type) { return #__VA_ARGS__; }

template<class E>
concept NamedEnum = requires(E value) {
    { NamesOf(value) } -> std::convertible_to<const char*>;
};

// How many values it has: the size of an array with a place for each.
template<NamedEnum E>
inline constexpr int enumCount = [] {
    int count = 1;
    for (const char letter : std::string_view(NamesOf(E{})))
        count += letter == ',';
    return count;
}();

// The next name of a list "a, b, c"; the list shrinks by it.
constexpr std::string_view TakeName(std::string_view& names)
{
    const std::size_t comma = names.find(',');
    std::string_view name = names.substr(0, comma);
    names = comma == std::string_view::npos ? std::string_view{} : names.substr(comma + 1);
    while (!name.empty() && name.front() <= ' ')
        name.remove_prefix(1);
    while (!name.empty() && name.back() <= ' ')
        name.remove_suffix(1);
    // A C++ keyword gets an underscore in code only.
    if (!name.empty() && name.back() == '_')
        name.remove_suffix(1);
    return name;
}

template<class Object, class Visit>
void ForEachField(Object& object, Visit&& visit)
{
    const_cast<std::remove_const_t<Object>&>(object).VisitFields(
        [&]<class... F>(std::string_view names, F&... fields) { (visit(TakeName(names), fields), ...); });
}

// "None, Boss = 10" as names and numbers.
inline std::vector<std::pair<std::string_view, int>> TakeEnumValues(std::string_view names)
{
    std::vector<std::pair<std::string_view, int>> found;
    for (int next = 0; !names.empty(); next++) {
        std::string_view name = TakeName(names);
        if (const std::size_t equals = name.find('='); equals != std::string_view::npos) {
            std::string_view number = name.substr(name.find_first_not_of(' ', equals + 1));
            std::from_chars(number.data(), number.data() + number.size(), next);
            name = name.substr(0, name.find_last_not_of(' ', equals - 1) + 1);
        }
        found.emplace_back(name, next);
    }
    return found;
}

// All values of an enumeration with their names, in order of declaration.
template<NamedEnum E>
const std::vector<std::pair<std::string_view, E>>& EnumValues()
{
    static const auto values = [] {
        std::vector<std::pair<std::string_view, E>> found;
        for (const auto& [name, number] : TakeEnumValues(NamesOf(E{})))
            found.emplace_back(name, static_cast<E>(number));
        return found;
    }();
    return values;
}

template<NamedEnum E>
std::optional<E> EnumFromName(std::string_view name)
{
    for (const auto& [known, value] : EnumValues<E>())
        if (known == name)
            return value;
    return std::nullopt;
}

// The enumerator's name, or its number when the value has none.
template<NamedEnum E>
std::string EnumName(E value)
{
    for (const auto& [name, known] : EnumValues<E>())
        if (known == value)
            return std::string(name);
    return std::to_string(static_cast<int>(value));
}
