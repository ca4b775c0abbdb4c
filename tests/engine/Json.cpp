/*
 * Reads texts into JSON values, asks or changes them, and writes them back. Where whole texts are
 * compared, the order of members and the spelling of numbers count as much as the values.
 */
#include "engine/Json.h"
#include <doctest/doctest.h>
#include <limits>

TEST_CASE("JSON comes back as it was: order, long integers, reals, null and missing")
{
    const std::string text = R"({"b":1,"a":[3.0,123456789012345678901234567890,-5,1e+30,0.1],"t":"\"\u0001\nä한","n":null,"o":{},"f":true})";
    const Json json = Json::Parse(text);
    CHECK(json.Text() == text);
    CHECK(json["a"][1].Plain() == "123456789012345678901234567890");
    CHECK(json["a"][0].IsReal());
    CHECK(json["n"].IsNull());
    CHECK(json["x"]["y"][3].IsMissing());
}

// 0xFF never occurs in UTF-8, ED A0 80 would be half of a surrogate pair, and E1 begins a letter
// that the end of the text cuts off.
TEST_CASE("Whatever a text holds, it can be read again") { CHECK(Json::Parse(Json("a\xff\xed\xa0\x80z\xe1").Text()).String().starts_with("a\uFFFD")); }

TEST_CASE("No amount changes by being saved and read, and none gets lost by being too large")
{
    for (double amount = 1e-5; amount < 1e300; amount *= 1.37) {
        CAPTURE(amount);
        CHECK(Json::Parse(Json(amount).Text()).Number() == amount);
    }
    const double largest = std::numeric_limits<double>::max();
    CHECK(Json::Parse(Json(std::numeric_limits<double>::infinity()).Text()).Number() == largest);
    CHECK(Json::Parse("-1e400").Number() == -largest);
}

TEST_CASE("Of a member named twice the last one counts")
{
    Json json = Json::Parse(R"({"a":1,"b":2,"a":3})");
    CHECK(json["a"].Integer() == 3);
    // Set must reach the member that reading finds; changing the first "a" would leave 3 to be
    // read.
    json.Set("a", 4);
    CHECK(json["a"].Integer() == 4);
}

TEST_CASE("Copies share their data until one is changed")
{
    Json first = Json::Parse(R"({"rows":[1,2]})");
    Json second = first;
    // Find points into the second value, so a change deep inside has to part the shared rows
    // before adding.
    second.Find("rows")->Add(3);
    second.Set("more", "x");
    CHECK(first.Text() == R"({"rows":[1,2]})");
    CHECK(second.Text() == R"({"rows":[1,2,3],"more":"x"})");
}

TEST_CASE("What isn't JSON is refused with its place")
{
    for (const char* text : { "", "{", "[1,]", "{\"a\":1} x", "nul", "\"\xff\"" }) {
        CAPTURE(text);
        std::string error;
        CHECK_FALSE(Json::TryParse(text, &error));
        CHECK(error.starts_with("Not JSON at character "));
    }
    // Nesting this deep has to end in a refusal, not in a full stack.
    CHECK_FALSE(Json::TryParse(std::string(100000, '[')));
}
