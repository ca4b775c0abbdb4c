// A frame in which a list of 10,000 players flies past: 30 rows of the ranking come into sight in each.
#include "engine/Canvas.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Display.h"
#include "engine/Label.h"
#include "engine/LongList.h"
#include "engine/Loop.h"
#include "engine/Template.h"
#include <benchmark/benchmark.h>
#include <numeric>

static void ScrollRanks(benchmark::State& state)
{
    Context context;
    // Has to come before the Load below, which asks for this template by the same path without its
    // ending.
    Content::Replace("templates/Bench.xml", "<Area><LongSlotList name=\"list\"><RankRow/></LongSlotList></Area>");
    GameObject& screen = GameObject::Create("screen", nullptr, true);
    screen.Add<Canvas>();
    const auto page = Assets::Load<Template>("templates/Bench");
    LongList& list = *page->Model().Copy(&screen).GetInChildren<LongList>();
    std::vector<int> ranks(10'000);
    std::iota(ranks.begin(), ranks.end(), 1);
    const auto fill = [](GameObject& row, std::size_t place) { row.FindChild("nicknameText")->Get<Label>()->SetText("Player " + std::to_string(place)); };
    // Only the number of ranks reaches the list; what a row shows is made from its place when the
    // list calls fill.
    list.Show(ranks.size(), fill);
    std::size_t place = 0;
    for (auto _ : state) {
        // Moves on by 15 places, and the remainder leads back to the top: 9,990 + 15 = 10,005
        // becomes 5, so the list never runs out.
        list.JumpTo(place = (place + 15) % ranks.size());
        Loop::RunFrame(1.0 / 60);
        Display::Rehearse();
    }
}
BENCHMARK(ScrollRanks)->Unit(benchmark::kMicrosecond);
