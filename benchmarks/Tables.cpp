#include "data/MetaInfoManager.h"
#include "data/MetaTable.h"
#include "engine/Content.h"
#include "engine/Json.h"
#include "engine/Zip.h"
#include <benchmark/benchmark.h>

// From the archive that the server hands out to finished rows: at most twice as long as parsing the JSON alone.
namespace {
std::vector<Zip::Entry> ReadTables()
{
    std::vector<Zip::Entry> files;
    for (const MetaTableBase* table : MetaTableBase::All())
        if (auto text = Content::ReadText(std::string("tables/") + table->name + ".json"))
            files.push_back({ table->name, std::move(*text) });
    return files;
}

void ParseTablesAlone(benchmark::State& state)
{
    Context run;
    const auto files = ReadTables();
    for (auto _ : state)
        for (const Zip::Entry& file : files)
            benchmark::DoNotOptimize(Json::Parse(file.bytes));
}

void LoadTables(benchmark::State& state)
{
    Context run;
    const std::string archive = Zip::Write(ReadTables());
    for (auto _ : state) {
        MetaInfoManager::TableTexts texts;
        auto files = Zip::Read(archive);
        for (Zip::Entry& file : *files)
            texts[file.name] = std::move(file.bytes);
        MetaInfoManager::Load(MetaTableBase::All(), texts);
        state.PauseTiming();
        State<LoadedTables>() = LoadedTables();
        state.ResumeTiming();
    }
}
}
BENCHMARK(ParseTablesAlone)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadTables)->Unit(benchmark::kMillisecond);
