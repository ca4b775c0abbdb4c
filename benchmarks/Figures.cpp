/*
 * Measures what animated figures cost, with their clips alone and with drawing. Crowd creates a
 * camera and a grid of figures that play looping clips, and draws twice before any timing begins.
 * FiguresUnseen then only advances the loop, while FiguresDrawn paints after each step and reports
 * batches and vertices of its last picture.
 */
#include "engine/AnimationController.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Drawing.h"
#include "engine/Figure.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Painter.h"
#include "engine/Scene.h"
#include <benchmark/benchmark.h>

namespace {
struct Crowd {
    Context context;
    Atlas atlas;
    Painter painter;

    explicit Crowd(int count)
    {
        Log::SetEcho(false);
        GameObject& camera = GameObject::Create("camera");
        camera.tag = "MainCamera";
        camera.Add<Camera>();
        const char* kinds[] = { "hero", "enemies/fox_blade", "enemies/jar_brute", "enemies/lantern_spirit" };
        const char* clips[] = { "run", "idle_01", "attack_01" };
        for (int i = 0; i < count; i++) {
            GameObject& fighter = GameObject::Create("fighter");
            // Eight to a row by whole-number division: fighter 13 stands at (1, -3).
            fighter.SetPosition({ i % 8 - 4.0f, i / 8 - 4.0f });
            Figure& figure = fighter.Add<Figure>();
            figure.SetFigure(std::string("figures/") + kinds[i % 4]);
            // Four kinds and three clips meet in all twelve pairs within twelve fighters. The
            // share spreads their starting points, 0.5 for fighter 30, so that they don't move in
            // step.
            figure.Play(clips[i % 3], { .share = i / 60.0f, .loop = Figure::PlayOptions::Looping });
        }
        Draw();
        Draw();
    }
    void Draw()
    {
        painter.Begin(atlas, { 1080, 1920 }, true);
        Drawing::Draw(painter);
        painter.End();
    }
};
}

// Clips of 60 fighters go on; nobody looks.
static void FiguresUnseen(benchmark::State& state)
{
    Crowd crowd(60);
    for (auto _ : state)
        Loop::RunFrame(1.0 / 60);
}
BENCHMARK(FiguresUnseen);

static void FiguresDrawn(benchmark::State& state)
{
    Crowd crowd(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        Loop::RunFrame(1.0 / 60);
        crowd.Draw();
    }
    state.counters["calls"] = static_cast<double>(crowd.painter.Batches().size());
    state.counters["corners"] = static_cast<double>(crowd.painter.VertexCount());
}
// The run with 0 fighters shows what the empty scene costs by itself.
BENCHMARK(FiguresDrawn)->Arg(0)->Arg(60);
