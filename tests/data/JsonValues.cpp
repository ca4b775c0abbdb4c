/*
 * Checks how single members of a parsed JSON object turn into numbers, flags, texts, dates, lists,
 * vectors, colours and enumerations. Of wraps a piece of JSON text as member x of a new object,
 * and the JsonUtils readers take it out by that key. The cases mark where a reader falls back to a
 * default and where it throws instead.
 */
#include "data/JsonUtils.h"
#include <doctest/doctest.h>

namespace {
NAMED_ENUM(Element, None, Fire, Ice)
Json Of(const char* member) { return Json::Parse("{\"x\":" + std::string(member) + "}"); }
}

TEST_CASE("A member is read from its text, whatever its kind, and gives its default when it can't be")
{
    // member is raw JSON, so a string brings its own quotes. GetInt refuses a fraction instead of
    // cutting it: 3.0 gives 3 but 2.5 gives 0, as does 3000000000, which is beyond 32 bits. A
    // comma counts as a decimal point, so "1,000" reads as 1.
    struct {
        const char* member;
        int whole;
        double real;
        bool flag;
        const char* text;
    } cases[] = {
        { "5", 5, 5, true, "5" },
        { "\" 5 \"", 5, 5, true, " 5 " },
        { "3.0", 3, 3, true, "3" },
        { "100000.0", 100000, 100000, true, "100000" },
        { "2.5", 0, 2.5, false, "2.5" },
        { "\"1e3\"", 0, 1000, false, "1e3" },
        { "\"1,5\"", 0, 1.5, false, "1,5" },
        { "\"1,000\"", 0, 1, false, "1,000" },
        { "\"TRUE\"", 0, 0, true, "TRUE" },
        { "true", 0, 0, true, "True" },
        { "\"yes\"", 0, 0, false, "yes" },
        { "null", 0, 0, false, "" },
        { "[1]", 0, 0, false, "" },
        { "3000000000", 0, 3e9, false, "3000000000" },
    };
    for (const auto& [member, whole, real, flag, text] : cases) {
        CAPTURE(member);
        const Json data = Of(member);
        CHECK(JsonUtils::GetInt(data, "x") == whole);
        CHECK(JsonUtils::GetDouble(data, "x") == real);
        CHECK(JsonUtils::GetBool(data, "x") == flag);
        CHECK(JsonUtils::GetString(data, "x") == text);
    }
    // A null member is there for HasKey, although the readers above give defaults for it.
    CHECK(JsonUtils::HasKey(Of("null"), "x"));
    CHECK(JsonUtils::GetInt(Of("1"), "X") == 0);
    CHECK(JsonUtils::GetLong(Of("9223372036854775807"), "x") == INT64_MAX);
    CHECK(JsonUtils::GetDateTime(Of("1700000000000"), "x").Text() == "2023-11-14 22:13:20");
    // A missing member gives a default, but asking a list for a member throws.
    CHECK_THROWS(JsonUtils::GetInt(Json::Parse("[]"), "x"));
}

TEST_CASE("Ids of any length keep their digits and are compared as numbers")
{
    const char* const digits = "123456789012345678901234567890";
    const BigInteger id = JsonUtils::GetBigInt(Of(digits), "x");
    CHECK(id.Text() == digits);
    CHECK(id == JsonUtils::GetBigInt(Of("\" +000123456789012345678901234567890\""), "x"));
    CHECK(JsonUtils::GetBigInt(Of("\"-0\""), "x") == BigInteger());
    // An exponent isn't taken as digits, so 1e30 gives the default, zero.
    CHECK(JsonUtils::GetBigInt(Of("1e30"), "x") == BigInteger());
    // Compared as text, "10" would come before "9".
    CHECK(BigInteger(9) < BigInteger(10));
    CHECK(BigInteger(-10) < BigInteger(-9));
    CHECK(id > BigInteger(INT64_MAX));
}

TEST_CASE("Lists, vectors and colours stand in one text")
{
    using Doubles = std::vector<double>;
    CHECK(JsonUtils::GetStringList(Of("\"a, b,,c\""), "x") == std::vector<std::string>{ "a", "b", "c" });
    CHECK(JsonUtils::GetIntList(Of("\"1,x,2\""), "x") == std::vector{ 1, 2 });
    CHECK(JsonUtils::GetDoubleList(Of("\"1.5 -2\""), "x") == Doubles{ 1.5, -2 });
    CHECK(JsonUtils::GetDoubleList(Of("1.5"), "x") == Doubles{ 1.5 }); // a number is one piece on every device
    // One bad piece empties a list of doubles, while the list of ints above just skips it.
    CHECK(JsonUtils::GetDoubleList(Of("\"1,x,2\""), "x").empty());
    CHECK(JsonUtils::GetLongList(Of("\"1,null\""), "x").empty());
    CHECK(JsonUtils::GetVector2(Of("\"1,2,3\""), "x") == Vec2{});
    CHECK(JsonUtils::GetVector3(Of("\"1,2,3\""), "x") == Vec3{ 1, 2, 3 });
    // The text holds both x ends, then both y ends; the box holds a corner and a size: 10 - 0 = 10
    // and 5 - (-5) = 10.
    CHECK(JsonUtils::GetAAB2(Of("\"0,10,-5,5\""), "x") == Box{ 0, -5, 10, 10 });
    CHECK(JsonUtils::GetColor32(Of("\"255,0,128,1\""), "x") == Color32{ 255, 0, 128, 1 });
    CHECK_THROWS(JsonUtils::GetColor32(Of("\"255,0,256,1\""), "x"));
}

TEST_CASE("Enumerations are read by name or number and must be there")
{
    CHECK(JsonUtils::GetEnum<Element>(Of("\"Fire\""), "x") == Element::Fire);
    CHECK(JsonUtils::GetEnum<Element>(Of("\"fire\""), "x") == Element::None);
    // A number is taken even if no name stands for it.
    CHECK(JsonUtils::GetEnum<Element>(Of("7"), "x") == static_cast<Element>(7));
    CHECK_THROWS_WITH(JsonUtils::GetEnum<Element>(Of("1"), "kind"), "kind is missing");
    CHECK(JsonUtils::GetEnumList<Element>(Of("\"Ice,1\""), "x") == std::vector{ Element::Ice, Element::Fire });
    CHECK(JsonUtils::GetEnumList<Element>(Of("\"Ice,null\""), "x").empty());
    // Unlike a single value, an unknown name in a list throws.
    CHECK_THROWS_WITH(JsonUtils::GetEnumList<Element>(Of("\"Ice,fire\""), "x"), "x has no value fire");
}
