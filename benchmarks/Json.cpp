/*
 * Compares Json with Boost.JSON in reading and in writing the same text. Table builds that text
 * once, and the four benchmarks share it: the readers parse it whole in each iteration, the
 * writers parse it once and then only turn the result back into text.
 */
#include "engine/Json.h"
#include <benchmark/benchmark.h>
#include <boost/json.hpp>

// Our reader and writer beside the library's own.
namespace {
// Rows as tables have them: long column names, numbers as numbers and as texts, words of several scripts.
std::string Table(int rows)
{
    // Row 9, for example, gets rarityType 1, atkRate 3.33, isOpen false and disassembleItemAmount
    // 45.
    Json table = Json::EmptyArray();
    for (int i = 0; i < rows; i++)
        table.Add(Json::Object{
            { "id", i },
            { "dataId", "skill_" + std::to_string(i) },
            { "rarityType", i % 8 },
            { "atkRate", i * 0.37 },
            { "coolTime", 12.5 },
            { "levelUpPriceReinforceData", "15,3,0,0,FIX" },
            { "maxLevelReinforceData", "20,10,0,0,FIX" },
            { "ownStatId01", "hpAndHealRate_skill" },
            { "iconPath", "Sprites/Skill/Icon/skill_" + std::to_string(i) },
            { "isOpen", i % 2 == 0 },
            { "nameText", "불타는 검의 춤 " + std::to_string(i) },
            { "disassembleItemAmount", 5 * i },
            { "mainElement", nullptr },
        });
    return table.Text();
}
// Built while the program starts, so no benchmark measures the making of it.
const std::string table = Table(10000);

void Read(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(Json::Parse(table));
    // The library wants the bytes of all iterations together, hence the product.
    state.SetBytesProcessed(state.iterations() * table.size());
}
void ReadByLibrary(benchmark::State& state)
{
    // The parsed value is a temporary, so freeing it belongs to the measured time, here as in
    // Read.
    for (auto _ : state)
        benchmark::DoNotOptimize(boost::json::parse(table));
    state.SetBytesProcessed(state.iterations() * table.size());
}
void Write(benchmark::State& state)
{
    const Json json = Json::Parse(table);
    for (auto _ : state)
        benchmark::DoNotOptimize(json.Text());
    state.SetBytesProcessed(state.iterations() * table.size());
}
void WriteByLibrary(benchmark::State& state)
{
    const auto json = boost::json::parse(table);
    for (auto _ : state)
        benchmark::DoNotOptimize(boost::json::serialize(json));
    // The library's text may differ in length from table; counting table for both writers keeps
    // their rates comparable.
    state.SetBytesProcessed(state.iterations() * table.size());
}
}
BENCHMARK(Read)->Name("Json/Read")->Unit(benchmark::kMillisecond);
BENCHMARK(ReadByLibrary)->Name("Json/Read/library")->Unit(benchmark::kMillisecond);
BENCHMARK(Write)->Name("Json/Write")->Unit(benchmark::kMillisecond);
BENCHMARK(WriteByLibrary)->Name("Json/Write/library")->Unit(benchmark::kMillisecond);
