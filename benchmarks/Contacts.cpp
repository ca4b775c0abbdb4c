#include "engine/Collider.h"
#include "engine/Context.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include <benchmark/benchmark.h>

namespace {
// The busiest fight: 60 bodies that move in each step, 30 areas over them.
struct Field {
    Context context;
    std::vector<GameObject*> fighters, areas;
    std::uint32_t random = 1;

    Field()
    {
        for (int i = 0; i < 60; i++) {
            GameObject& fighter = *fighters.emplace_back(&GameObject::Create("fighter"));
            fighter.layer = "Enemy";
            fighter.Add<BoxCollider>().SetOffset({ 0, 0.8f });
        }
        for (int i = 0; i < 30; i++) {
            GameObject& area = *areas.emplace_back(&GameObject::Create("area"));
            if (i % 2)
                area.Add<CircleCollider>().SetRadius(1.5f);
            else
                area.Add<BoxCollider>().SetSize({ 3, 2 });
            area.Get<Collider>()->SetMeets({ "Enemy" });
        }
        for (const auto* group : { &fighters, &areas })
            for (GameObject* object : *group)
                object->SetPosition(Anywhere());
        Loop::RunFrame(1.0 / 60);
    }
    float Random(float from, float to)
    {
        random = random * 1664525 + 1013904223;
        return from + (to - from) * (random >> 8) / 16777216.0f;
    }
    Vec2 Anywhere() { return { Random(-9, 9), Random(-13, 7) }; }
    void MoveAll()
    {
        for (GameObject* fighter : fighters)
            fighter->SetLocalPosition(fighter->LocalPosition() + Vec3{ Random(-0.05f, 0.05f), Random(-0.05f, 0.05f) });
    }
};
}

// One physics step with its contact pass; the moving itself is measured below.
static void ContactPass(benchmark::State& state)
{
    Field field;
    for (auto _ : state) {
        field.MoveAll();
        Loop::RunFrame(1.0 / 60);
    }
}
BENCHMARK(ContactPass);

static void FrameWithoutSteps(benchmark::State& state)
{
    Field field;
    GameTime::SetScale(0);
    for (auto _ : state) {
        field.MoveAll();
        Loop::RunFrame(1.0 / 60);
    }
}
BENCHMARK(FrameWithoutSteps);

// 200 queries of a frame, while the fighters stand or each moves before its query.
static void Queries(benchmark::State& state)
{
    Field field;
    Collider* buffer[30];
    const Name layer = "Enemy";
    for (auto _ : state)
        for (int i = 0; i < 200; i++) {
            if (state.range(0))
                field.fighters[i % 60]->SetLocalPosition(field.Anywhere());
            benchmark::DoNotOptimize(Overlap::Circle(field.Anywhere(), 2, layer, buffer));
        }
}
BENCHMARK(Queries)->ArgName("moving")->Arg(0)->Arg(1);

// What the queries are held against: every fighter asked for its place, no index of any kind.
static void QueriesByBruteForce(benchmark::State& state)
{
    Field field;
    Collider* buffer[30];
    const Name layer = "Enemy";
    std::vector<BoxCollider*> bodies;
    for (GameObject* fighter : field.fighters)
        bodies.push_back(fighter->Get<BoxCollider>());
    for (auto _ : state)
        for (int i = 0; i < 200; i++) {
            const Vec2 middle = field.Anywhere();
            int count = 0;
            for (BoxCollider* body : bodies)
                if (body->Object().layer == layer && Box::Around(body->Object().World().Point(body->Offset()), body->Size()).Overlaps(middle, 2) && count < 30)
                    buffer[count++] = body;
            benchmark::DoNotOptimize(buffer);
        }
}
BENCHMARK(QueriesByBruteForce);
