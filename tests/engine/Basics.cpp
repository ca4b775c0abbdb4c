#include "engine/Context.h"
#include "engine/Fields.h"
#include "engine/Maps.h"
#include "engine/Reactive.h"
#include <doctest/doctest.h>

namespace {
NAMED_ENUM(Kind, None, Boss = 10, Last)
struct Row {
    int id = 1;
    FIELDS_ROOT(id)
};
struct BossRow : Row {
    double case_ = 2;
    Kind kind{};
    FIELDS(Row, case_, kind)
};
struct Counter {
    int value = 0;
};
}

TEST_CASE("A class's fields are walked base first, under the names that files use")
{
    BossRow row;
    std::string names;
    ForEachField(row, [&](std::string_view name, auto&) { names += std::string(name) + " "; });
    CHECK(names == "id case kind ");
    CHECK(EnumName(Kind::Last) == "Last");
    CHECK(EnumFromName<Kind>("Last") == static_cast<Kind>(11));
    CHECK_FALSE(EnumFromName<Kind>("Middle").has_value());
}

TEST_CASE("A fresh context starts clean and gives the outer one back")
{
    Context outer;
    State<Counter>().value = 5;
    {
        Context inner;
        CHECK(State<Counter>().value == 0);
    }
    CHECK(State<Counter>().value == 5);
}

TEST_CASE("A dictionary keeps its order when an entry is removed")
{
    OrderedMap<std::string, int> map;
    map["b"] = 1, map["a"] = 2, map["c"] = 3;
    CHECK_FALSE(map.TryAdd("a", 9));
    map.Remove("b");
    CHECK(*map.Find("c") == 3);
    CHECK(map.At(0).first == "a");
}

TEST_CASE("A value that never changes keeps nothing of those who have stopped listening")
{
    Reactive<bool> value;
    const auto held = std::make_shared<int>();
    for (int i = 0; i < 1000; i++)
        const Subscription listening = value.Subscribe([held](bool) {});
    CHECK(held.use_count() < 50);
}
