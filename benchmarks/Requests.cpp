#include "network/NetworkHelper.h"
#include <benchmark/benchmark.h>

static Json Rows(int count)
{
    Json rows = Json::EmptyArray();
    for (int i = 0; i < count; i++)
        rows.Add(
            Json::Object{ { "itemId", "Item_" + std::to_string(i) }, { "itemAmount", i * 1234.5 }, { "isNew", 1 }, { "lastGainTime", "2024-03-05 07:08:09" } });
    return Json::Object{ { "User_ItemInfo", Json::Object{ { "playerId", "17" }, { "serverData", rows } } } };
}

// A save has 20 changed rows, now and then some hundred; both share a frame with the fight: 2 ms at most.
static void EncipherSave(benchmark::State& state)
{
    const Json save = Rows(static_cast<int>(state.range(0)));
    for (auto _ : state)
        benchmark::DoNotOptimize(NetworkHelper::EncodeServerData(save));
}
BENCHMARK(EncipherSave)->Arg(20)->Arg(500)->Unit(benchmark::kMicrosecond);

// All data of a grown player, while the loading screen is up.
static void ReadAllData(benchmark::State& state)
{
    const std::string reply = NetworkHelper::EncodeServerData(Rows(10000));
    for (auto _ : state)
        benchmark::DoNotOptimize(NetworkHelper::DecodeServerData(reply));
}
BENCHMARK(ReadAllData)->Unit(benchmark::kMillisecond);
