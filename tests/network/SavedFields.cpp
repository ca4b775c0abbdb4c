/*
 * Checks how fields of server replies and saved texts become lists, dictionaries and records, and
 * how they are written back. Two kinds of failure are kept apart: a part that is merely left out,
 * and a form that makes the whole value unreadable. Lists report the second with nullopt,
 * dictionaries with std::invalid_argument, while the records fall back to zero or an empty text.
 */
#include "network/RankRequests.h"
#include "network/SavedText.h"
#include "network/ServerContext.h"
#include "network/ServerUtils.h"
#include "network/SocialRequests.h"
#include <doctest/doctest.h>

using namespace SavedText;

TEST_CASE("Lists go into one text and come back, or not at all")
{
    CHECK(ServerUtils::ComputeStringServerIntList(std::vector{ 3, -5, 8 }) == "3,-5,8");
    CHECK(ServerUtils::ComputeStringServerBoolList({ true, false }) == "True,False");
    const Json row = Json::Parse(R"({"words":"a b,,c","broken":"x,null","bools":"True,false","flags":"1,0","numbers":"1.5, 2e3","one":7,"none":null})");
    // Blanks separate as commas do, and empty pieces are dropped.
    CHECK(ServerUtils::GetStringList(row, "words") == std::vector<std::string>{ "a", "b", "c" });
    // A null field is an empty list, whereas a piece that reads null, as in the next line, spoils
    // the whole list.
    CHECK(ServerUtils::GetStringList(row, "none") == std::vector<std::string>{});
    CHECK(ServerUtils::GetStringList(row, "broken") == std::nullopt);
    CHECK(ServerUtils::GetBoolList(row, "bools") == std::vector{ true, false });
    CHECK(ServerUtils::GetBoolList(row, "flags") == std::nullopt);
    CHECK(ServerUtils::GetDoubleList(row, "numbers") == std::vector{ 1.5, 2000.0 });
    // One number with a fraction is enough to refuse the list; 1.5 is neither rounded nor skipped.
    CHECK(ServerUtils::GetIntList(row, "numbers") == std::nullopt);
    CHECK(ServerUtils::GetIntList(row, "one") == std::vector{ 7 });
}

// What is left of a dictionary after it was read and written again.
template<class K, class V>
static std::string Again(const char* text)
{
    try {
        return WriteDictionary(ReadDictionary<K, V>(text));
    } catch (const std::invalid_argument&) {
        // Other kinds of exception are not caught and fail the test.
        return "refused";
    }
}

TEST_CASE("Dictionaries leave out what isn't of their kind and refuse what has another form")
{
    using Text = std::string;
    // A value that is no number drops its entry, but a repeated key or a missing colon refuses the
    // text. In lists of numbers empty parts vanish and x refuses all; lists of texts keep empty
    // parts, and lists of truth values skip the 1. Large and small numbers change their form: 1e15
    // is written with an exponent, 1e14 without.
    struct {
        std::string (*again)(const char*);
        const char *text, *expected;
    } cases[] = {
        { &Again<Text, int>, "my key : 1, b : x, c : 3", "mykey : 1, c : 3" },
        { &Again<Text, int>, "a : 1, a : 2", "refused" },
        { &Again<Text, int>, "", "" },
        { &Again<Text, double>, "a:1e15, b:0.00001, c:100000000000000", "a : 1E+15, b : 1E-05, c : 100000000000000" },
        { &Again<int, int>, "x : 1", "" },
        { &Again<int, int>, "5", "refused" },
        { &Again<int, Text>, "x : 1", "refused" },
        { &Again<Text, std::vector<int>>, "k : 1|2||3, e : , f", "k : 1|2|3, e : , f : " },
        { &Again<Text, std::vector<int>>, "k : 1|x", "refused" },
        { &Again<Text, std::vector<Text>>, "k : a||b", "k : a||b" },
        { &Again<Text, std::vector<bool>>, "k : true|1|False", "k : True|False" },
        { &Again<Text, OrderedMap<Text, int>>, "a : x = 1 | y = 2 | z = ?, b : ", "a : x = 1 | y = 2, b : " },
        { &Again<Text, OrderedMap<Text, int>>, "a : x", "refused" },
    };
    for (const auto& [again, text, expected] : cases) {
        CAPTURE(text);
        CHECK(again(text) == expected);
    }
}

TEST_CASE("Records of replies read what is there, in whatever form it comes")
{
    const LeaderboardEntry entry(Json::Parse(R"({"playerId":18,"rank":"3","score":"1,5","nickname":"Ryn","guild_name":null})"));
    CHECK(entry.playerId == "18");
    CHECK(entry.rank == 3);
    // The comma in "1,5" is read as a decimal point, not as a separator of thousands.
    CHECK(entry.score == 1.5);
    CHECK(entry.level == 0);
    CHECK(entry.guild_name == "");
    const NoticeInfo notice(Json::Parse(R"({"create_time":"2024-03-05 07:08:09.123","title":"Rain"})"));
    // The fraction .123 is cut off.
    CHECK(notice.create_time == DateTime::Of(2024, 3, 5, 7, 8, 9));
    CHECK(notice.author == "");
    const GameServerInfo server(Json::Parse(R"({"serverId":7,"canEnter":1,"canMove":2})"));
    CHECK(server.canEnter);
    // Of the numbers, 1 counts as true but 2 does not.
    CHECK_FALSE(server.canMove);
}
