/*
 * Times the way from text to finished tables. LoadTables unpacks an archive and builds the rows;
 * ParseTablesAlone parses the same texts and keeps nothing, as the measure to compare with. Both
 * read the content before the loop.
 */
#include "data/LoadedTables.h"
#include "data/MetaInfoManager.h"
#include "engine/Json.h"
#include "engine/Zip.h"
#include <benchmark/benchmark.h>

// From the archive that the server hands out to finished rows: at most twice as long as parsing the JSON alone.
namespace {
void ParseTablesAlone(benchmark::State& state)
{
    Context run;
    const auto texts = MetaInfoManager::ReadContent();
    for (auto _ : state)
        for (const auto& [name, text] : texts)
            benchmark::DoNotOptimize(Json::Parse(text));
}

void LoadTables(benchmark::State& state)
{
    Context run;
    std::vector<Zip::Entry> entries;
    for (auto& [name, text] : MetaInfoManager::ReadContent())
        entries.push_back({ name, text });
    const std::string archive = Zip::Write(entries);
    for (auto _ : state) {
        MetaInfoManager::TableTexts texts;
        auto files = Zip::Read(archive);
        // The texts are moved out of the entries, which are unpacked anew in each iteration.
        for (Zip::Entry& file : *files)
            texts[file.name] = std::move(file.bytes);
        MetaInfoManager::Load(MetaTableBase::All(), texts);
        state.PauseTiming();
        // Drops the loaded rows while the clock stands, so that each iteration starts with empty
        // tables.
        State<LoadedTables>() = LoadedTables();
        state.ResumeTiming();
    }
}
}
BENCHMARK(ParseTablesAlone)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadTables)->Unit(benchmark::kMillisecond);
