#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/SoundFile.h"
#include <benchmark/benchmark.h>

// A whole sound, as the device's thread reads it: an effect with high parts, one without, and music. In thousandths of the time for which it is heard.
static void Sounds(benchmark::State& state, const char* file)
{
    Context context;
    std::vector<std::int16_t> samples;
    double heard = 0;
    for (auto _ : state) {
        const auto sound = SoundFile::Open(file);
        do
            sound->Read(samples);
        while (!samples.empty());
        heard += sound->Seconds();
    }
    state.counters["perMille"] = benchmark::Counter(heard / 1000, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK_CAPTURE(Sounds, bright, "sounds/Sfx_UI_Reveal_Epic.sound");
BENCHMARK_CAPTURE(Sounds, dull, "sounds/Sfx_Skill_Fire_Myth.sound");
BENCHMARK_CAPTURE(Sounds, music, "sounds/Bgm_Guild.ogg");
