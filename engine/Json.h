#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// A JSON value. Objects keep the order of their members, integers and reals stay apart, and integers of any length keep
// their digits. A member that isn't there is *missing*, which is not null:
//     const Json reply = Json::Parse(text);                   // throws JsonError with the position
//     for (const Json& row : reply["returnValue"].Items())    // looking for what isn't there gives a missing value
//         ... row["itemId"].Integer() ...
// Copies share their data until one of them is changed, so a reply of megabytes may be passed on by value.
// Typed reads with the defaults of tables and replies are in data/JsonUtils.h.
class Json {
public:
    using Array = std::vector<Json>;
    using Object = std::vector<std::pair<std::string, Json>>;

    Json() = default; // missing
    Json(std::nullptr_t) : value(nullptr) {}
    Json(bool value) : value(value) {}
    Json(int value) : value(std::int64_t{ value }) {}
    Json(std::int64_t value) : value(value) {}
    Json(double value) : value(value) {}
    Json(std::string value) : value(std::move(value)) {}
    Json(std::string_view value) : value(std::string(value)) {}
    Json(const char* value) : value(std::string(value)) {}
    Json(Array items);
    Json(Object members);
    static Json Digits(std::string digits); // an integer of any length
    static Json EmptyArray() { return Array{}; }
    static Json EmptyObject() { return Object{}; }

    static Json Parse(std::string_view text);
    static std::optional<Json> TryParse(std::string_view text, std::string* error = nullptr);
    std::string Text() const; // compact

    bool IsMissing() const { return std::holds_alternative<std::monostate>(value); }
    bool IsNull() const { return std::holds_alternative<std::nullptr_t>(value); }
    bool IsBool() const { return std::holds_alternative<bool>(value); }
    bool IsInteger() const { return std::holds_alternative<std::int64_t>(value) || std::holds_alternative<Long>(value); }
    bool IsReal() const { return std::holds_alternative<double>(value); }
    bool IsNumber() const { return IsInteger() || IsReal(); }
    bool IsText() const { return std::holds_alternative<std::string>(value); }
    bool IsArray() const { return std::holds_alternative<std::shared_ptr<Array>>(value); }
    bool IsObject() const { return std::holds_alternative<std::shared_ptr<Object>>(value); }
    explicit operator bool() const { return !IsMissing() && !IsNull(); }

    // The value, or what is given instead when it is of another kind.
    bool Bool(bool otherwise = false) const;
    std::int64_t Integer(std::int64_t otherwise = 0) const; // only one that fits
    double Number(double otherwise = 0) const;
    float Float(float otherwise = 0) const { return static_cast<float>(Number(otherwise)); }
    const std::string& String() const; // a text's; empty for all others
    // The text of a text, the digits of a number in the invariant form, "true" or "false"; empty for all others.
    std::string Plain() const;

    const Json& operator[](std::string_view member) const; // missing when it isn't there
    const Json& operator[](std::size_t place) const;
    const Array& Items() const&;                              // none unless an array
    const Object& Members() const&;                           // none unless an object
    Array Items() && { return std::as_const(*this).Items(); } // so that a loop may walk what a function has just given
    Object Members() && { return std::as_const(*this).Members(); }
    std::size_t Count() const { return IsObject() ? Members().size() : Items().size(); }

    // A missing value becomes an object or an array by these.
    Json& Set(std::string_view member, Json next); // keeps the place of a member that is there
    Json& Add(Json item);
    bool Remove(std::string_view member);
    Json* Find(std::string_view member); // to change it

    friend bool operator==(const Json& a, const Json& b);

private:
    struct Long {
        std::string digits;
        bool operator==(const Long&) const = default;
    };
    Array& OwnItems();
    Object& OwnMembers();
    void Write(std::string& out) const;

    std::variant<std::monostate, std::nullptr_t, bool, std::int64_t, double, Long, std::string, std::shared_ptr<Array>, std::shared_ptr<Object>> value;
};

struct JsonError : std::runtime_error {
    using std::runtime_error::runtime_error;
};
