/*
 * Measures a template's way to the screen: loading it from its text, copying a loaded one into
 * objects, and everything from a new context to the first frame. Prepare registers the same popup
 * for all three, so their times can be set against each other.
 */
#include "engine/Canvas.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Display.h"
#include "engine/Loop.h"
#include "engine/Template.h"
#include <benchmark/benchmark.h>

namespace {
// A popup with 100 elements: ten rows of a building block with a picture, texts and a button.
void Prepare()
{
    Content::Replace("templates/parts/BenchRow.xml", R"(<Image color="paper" height="140">
  <RowLayout margin="20 10 20 10" spacing="20" align="MiddleLeft">
    <Image name="icon" size="108" color="#2C9C7F"/>
    <ColumnLayout name="texts" align="MiddleLeft"><Label name="title" text="A gift" height="40"/><Label name="line" text="29 days left" height="32"/></ColumnLayout>
    <PushButton name="take" size="210 104"><with kind="Image" color="jade"/><Label name="label" text="Take" margin="10"/><Image name="badge" right="-10" top="-10" size="40"/></PushButton>
  </RowLayout>
</Image>)");
    std::string rows;
    // The row template is used here as a tag of its own. An attribute such as title.color reaches
    // the element named title within it, so names there and here must agree.
    for (int i = 0; i < 10; i++)
        rows += R"(<BenchRow name="row" title.color="#22303B" line.color="#6A5D45" take.active="true"/>)";
    Content::Replace("templates/Bench.xml", "<Image width=\"980\" height=\"1500\"><ColumnLayout margin=\"40\">" + rows + "</ColumnLayout></Image>");
}

void LoadTemplate(benchmark::State& state)
{
    Context context;
    Prepare();
    for (auto _ : state)
        benchmark::DoNotOptimize(Assets::Load<Template>("templates/Bench"));
}
BENCHMARK(LoadTemplate)->Unit(benchmark::kMicrosecond);

void CopyTemplate(benchmark::State& state)
{
    Context context;
    Prepare();
    // Held for the whole loop, so that only copying and destroying are timed, not loading.
    const auto loaded = Assets::Load<Template>("templates/Bench");
    GameObject& screen = GameObject::Create("screen", nullptr, true);
    for (auto _ : state)
        loaded->Model().Copy(&screen).Destroy();
}
// From nothing to the first picture of that popup, drawn with warm file caches.
void StartToFirstFrame(benchmark::State& state)
{
    for (auto _ : state) {
        // Created within the loop, so that each iteration begins without anything that the one
        // before has loaded. Its destruction counts as well.
        Context context;
        Prepare();
        GameObject& screen = GameObject::Create("screen", nullptr, true);
        screen.Add<Canvas>();
        Assets::Load<Template>("templates/Bench")->Model().Copy(&screen);
        Loop::RunFrame(1.0 / 60);
        Display::Rehearse();
    }
}
BENCHMARK(StartToFirstFrame)->Unit(benchmark::kMillisecond);

BENCHMARK(CopyTemplate)->Unit(benchmark::kMicrosecond)->Iterations(5000); // destroyed objects stay until the end of a frame
}
