/*
 * Measures what a frame costs in a crowded fight, with the game logic alone or with drawing as
 * well. Each benchmark builds a Melee, whose constructor sets up the world, spawns hero and
 * enemies and runs 300 frames, so that the timed loop starts in a fight that is already going on.
 * From then on the loops drive the game through Frame, while the variants put skills, a boss or
 * companions on top of the same scene. The replaced operator new counts allocations for the whole
 * program, and BusiestFight turns the difference into a number per frame.
 */
#include "battle/DamageText.h"
#include "battle/EnemyControllerBase.h"
#include "battle/HitUtils.h"
#include "battle/PlayerController.h"
#include "battle/PlayerSpawn.h"
#include "battle/PlayerStatUtils.h"
#include "companions/PassiveSkills.h"
#include "companions/Pets.h"
#include "conquest/WorldBossController.h"
#include "data/MetaInfoManager.h"
#include "engine/Canvas.h"
#include "engine/DeveloperCommand.h"
#include "engine/Drawing.h"
#include "engine/FollowCamera.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/MapView.h"
#include "engine/Painter.h"
#include "engine/Scene.h"
#include "framework/ObjectPoolManager.h"
#include "framework/RandomUtils.h"
#include "player/PlayerUtils.h"
#include "tests/battle/SampleTables.h"
#include <atomic>
#include <benchmark/benchmark.h>
#include <cstdlib>
#include <new>

// Grows for as long as the program runs and is never reset, so a reader has to take the difference
// of two readings.
static std::atomic<std::size_t> allocations;
void* operator new(std::size_t size)
{
    // Relaxed order is enough, since only the total matters and no other data is published through
    // it.
    allocations.fetch_add(1, std::memory_order_relaxed);
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
// The memory comes from malloc above, so both forms of delete have to give it to free.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace {
// The busiest moment of the game: the hero stands among 60 enemies that don't die and strikes those around him six times a second,
// while 30 skills look in each frame who stands in their area.
struct Melee {
    // Members are destroyed in reverse order, so the context outlives the atlas and the painter.
    Context context;
    Atlas atlas;
    Painter painter;

    explicit Melee(int enemyCount, void (*loadTables)() = &LoadSampleTables)
    {
        Log::SetEcho(false);
        loadTables();
        // A fixed seed, set before the first enemy is placed, gives the crowd the same places in
        // each run, so that results can be compared.
        RandomUtils::SetSeed(1);
        for (const char* stat : { "stat atk 120000", "stat hp 1e12", "stat atkSpd 1", "stat criRate 0.4", "stat criDmgRate 1", "stat criRate2 0.4" })
            DeveloperCommand::Run(stat);
        PlayerStatUtils::SetTotalStatsDirty();
        GameObject& camera = GameObject::Create("camera");
        camera.tag = "MainCamera";
        camera.Add<Camera>();
        camera.Add<FollowCamera>();
        GameObject::Create("map").Add<MapView>().SetMap("maps/road");
        PlayerUtils::PlayWithoutAccount();
        PlayerController* hero = PlayerUtils::SpawnPlayer();
        hero->SetMovementBound(9, -9, 7.2f, -13);
        hero->ChangeStateToSpawn();

        // All enemies share this one row. Against 1e300 health the hits are nothing, so the crowd
        // keeps its size however many iterations are timed.
        const auto row = std::make_shared<MetaEnemyInfo>();
        row->hp = 1e300;
        row->atk = 1;
        row->moveSpeed = 1.8;
        for (int i = 0; i < enemyCount; i++) {
            // The themes take turns: enemies 0, 1, 2 and 3 get themes 0, 1, 2 and 0. The table
            // must hold at least three.
            const MetaEnemyThemeInfo* theme = MetaInfoManager::metaEnemyThemeInfos[i % 3];
            auto* enemy = ObjectPoolManager::Instance()->CreateObject<EnemyControllerBase>(theme->prefabPath, theme->prefabPath, nullptr);
            const Vec2 around = RandomUtils::GetRandomVector2({ 4, 2.5f });
            enemy->Object().SetPosition(hero->Object().Position() + Vec3(around));
            enemy->SetInfo(row, theme, {});
        }
        // Five seconds of game time before anything is measured, drawn too, so that the first
        // pictures aren't part of the result.
        for (int i = 0; i < 300; i++)
            Frame(true);
    }
    void Frame(bool isDrawn)
    {
        Loop::RunFrame(1.0 / 60);
        // Thirty areas on a grid: x runs from -3 to 2 and y from -2 to 2, so i = 17 looks at (2,
        // 0). DoNotOptimize keeps the search alive, although nobody uses the count.
        for (int i = 0; i < 30; i++)
            benchmark::DoNotOptimize(EnemiesInside(HitArea({ static_cast<float>(i % 6 - 3), static_cast<float>(i / 6 - 2) }, 1.5f)).count);
        if (!isDrawn)
            return;
        painter.Begin(atlas, { 1080, 1920 }, true);
        Drawing::Draw(painter);
        painter.End();
    }
};
}

static void BusiestFight(benchmark::State& state)
{
    Melee melee(static_cast<int>(state.range(0)));
    // Read after the constructor, so that building the scene and its first 300 frames don't count.
    const std::size_t before = allocations;
    double numbers = 0, frames = 0;
    const DamageText* text = State<Scene>().Find<DamageText>();
    for (auto _ : state) {
        melee.Frame(state.range(1));
        numbers += text ? text->Count() : 0;
        frames++;
    }
    state.counters["allocations"] = static_cast<double>(allocations - before) / frames;
    state.counters["numbers"] = numbers / frames;
    // Unlike the two averages above, this is the batch count of the last picture alone. When the
    // loop doesn't draw, that picture is the last one of the constructor.
    state.counters["calls"] = static_cast<double>(melee.painter.Batches().size());
}
// The same with six long skills at once, each cast anew when it has ended.
static void SixSkills(benchmark::State& state)
{
    Melee melee(60, &MetaInfoManager::LoadContent);
    int frame = 0;
    for (auto _ : state) {
        // True in frames 0, 300, 600 and so on: all six are cast again after five seconds of game
        // time, and the casting is part of the measured time.
        if (frame++ % 300 == 0)
            for (const char* skill : { "skill 12", "skill 14", "skill 15", "skill 17", "skill 18", "skill 24" })
                DeveloperCommand::Run(skill);
        melee.Frame(true);
    }
}
// The largest boss, fully grown, with the hero and four others before him.
static void WorldBoss(benchmark::State& state)
{
    Melee melee(0);
    auto* boss = ObjectPoolManager::Instance()->CreateObject<WorldBossController>("king", "templates/enemies/buried_king", nullptr);
    boss->Object().SetPosition({ 2, -3 });
    const auto row = std::make_shared<MetaEnemyInfo>();
    row->hp = 1e300;
    boss->SetInfo(row, MetaInfoManager::metaEnemyThemeInfos[0], {}, { .isBoss = true });
    State<DamageTally>().isRunning = true;
    for (const Vec2 place : { Vec2{ -2, -2 }, Vec2{ 2, -2 }, Vec2{ -3, 1 }, Vec2{ 3, 1 } })
        WorldBossAlly::Join(*boss, { .nickname = "Brindle" }, place);
    // The constructor's frames ran before the boss and his opponents were there, so the scene gets
    // another five seconds to settle.
    for (int i = 0; i < 300; i++)
        melee.Frame(true);
    for (auto _ : state)
        melee.Frame(true);
    state.counters["calls"] = static_cast<double>(melee.painter.Batches().size());
}
BENCHMARK(WorldBoss);
BENCHMARK(SixSkills);
// Six passives that strike, four pets that attack and a guardian every five seconds beside the hero; or none of them.
static void Companions(benchmark::State& state)
{
    Melee melee(60, &MetaInfoManager::LoadContent);
    if (state.range(0)) {
        for (const char* worn : { "passiveSkill_15 1", "passiveSkill_22 2", "passiveSkill_24 3", "passiveSkill_25 4", "passiveSkill_26 5", "passiveSkill_28 6",
                 "pet_13 1", "pet_18 2", "pet_20 3", "pet_21 4" })
            DeveloperCommand::Run("equip " + std::string(worn));
        PassiveSkillManager::Instance()->Refresh();
        PetManager::Instance()->Refresh();
    }
    int frame = 0;
    for (auto _ : state) {
        // The frame counter moves only when companions are worn; the first guardian is called in
        // the first timed frame.
        if (state.range(0) && frame++ % 300 == 0)
            DeveloperCommand::Run("guardian 3");
        melee.Frame(state.range(1));
    }
}
// Four runs, each of worn and drawn being 0 or 1. The difference between worn 1 and 0 at the same
// drawn is the price of the companions.
BENCHMARK(Companions)->ArgNames({ "worn", "drawn" })->ArgsProduct({ { 0, 1 }, { 0, 1 } });
BENCHMARK(BusiestFight)->ArgNames({ "enemies", "drawn" })->Args({ 60, 1 })->Args({ 60, 0 })->Args({ 15, 1 });
