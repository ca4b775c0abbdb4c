/*
 * Measures a frame in which 100 objects are moved and faded by tweens. Each Number keeps the Tween
 * it plays; the loop starts a new sequence wherever the last one is over and then runs a frame, so
 * both starting and advancing are timed.
 */
#include "engine/Context.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/Tween.h"
#include <benchmark/benchmark.h>

// The numbers over a busy fight: each pops up, stays, rises and fades, then begins anew, as the pool would have it.
static void DamageNumbers(benchmark::State& state)
{
    Context context;
    struct Number {
        GameObject* object;
        GroupAlpha* group;
        Tween tween;
    };
    std::vector<Number> numbers;
    for (int i = 0; i < 100; i++) {
        GameObject& object = GameObject::Create("number");
        numbers.push_back({ &object, &object.Add<GroupAlpha>(), {} });
    }
    std::int64_t begun = 0, frames = 0;
    for (auto _ : state) {
        // An empty Tween isn't playing, so all hundred begin in the first frame. Being equally
        // long, they also end and begin anew together.
        for (Number& number : numbers)
            if (!number.tween.IsPlaying()) {
                // The last fade is joined to the rise, so both fill the same 0.15 seconds.
                number.tween =
                    Tween::Start(number.group->Shown())
                        .Interval(0.05f)
                        .Join(To::Alpha(*number.group, 1, 0.07f, Ease::InCubic))
                        .Append(To::Scale(*number.object, 1, 0.15f, Ease::OutCubic))
                        .Interval(0.3f)
                        .Append(To::LocalY(*number.object, 1, 0.15f, Ease::OutCubic))
                        .Join(To::Alpha(*number.group, 0, 0.15f, Ease::InSine));
                begun++;
            }
        Loop::RunFrame(1.0 / 60);
        frames++;
    }
    state.counters["begun in a frame"] = static_cast<double>(begun) / static_cast<double>(frames);
}
BENCHMARK(DamageNumbers);
