/*
 * Measures the growth screens over a running game: frames while a training button is held or left
 * alone, and one "level up all" over the altars. Growing loads the tables, copies the game scene,
 * spawns the hero, starts the stage and fills the purse, then runs 60 frames. Both benchmarks go
 * on from there through Frame, which advances the game and draws it.
 */
#include "battle/PlayerSpawn.h"
#include "battle/StageManager.h"
#include "data/HeroTables.h"
#include "data/MetaInfoManager.h"
#include "displays/GrowthButton.h"
#include "engine/Drawing.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Painter.h"
#include "engine/Template.h"
#include "framework/UIButton.h"
#include "growth/AltarUtils.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/CharacterUtils.h"
#include "player/PlayerUtils.h"
#include <benchmark/benchmark.h>

// The hero fights behind the growth screen, with all that he can pay.
namespace {
struct Growing {
    Context context;
    Atlas atlas;
    Painter painter;

    Growing()
    {
        Log::SetEcho(false);
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
        Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
        PlayerUtils::SpawnPlayer();
        StageManager::Instance()->ChangeCurrentStageWithGameStart().Forget();
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_GOLD, 1e300);
        for (int i = 0; i < 60; i++)
            Frame();
    }
    void Frame()
    {
        Loop::RunFrame(1.0 / 60);
        painter.Begin(atlas, { 1080, 1920 }, true);
        Drawing::Draw(painter);
        painter.End();
    }
};
}

// A finger that stays on the first button: a level every other frame.
static void HeldTraining(benchmark::State& state)
{
    Growing game;
    // Nobody waits for the popup here, so the 120 frames below give it time to open before
    // FindPopup asks for it.
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Training).Forget();
    for (int i = 0; i < 120; i++)
        game.Frame();
    auto* button = PopupManager::Instance()->FindPopup<CharacterTrainingPopup>()->Object().GetInChildren<GrowthButton>();
    // Pressed once and not released, so the button repeats by itself during the timed frames. With
    // 0 the same popup is merely shown, for comparison.
    if (state.range(0))
        button->Get<ConsecutiveButton>()->OnPointerDownEvent();
    double frames = 0;
    for (auto _ : state) {
        game.Frame();
        frames++;
    }
    // The sum of the shown training levels over the timed frames, scaled to 60 frames: 300 levels
    // after 600 frames make 30 a second.
    double levels = 0;
    for (const auto* row : CharacterUtils::GetCanShowStatInfos(CharacterUtils::Training))
        levels += CharacterUtils::GetStatLevel(row);
    state.counters["levels a second"] = levels / frames * 60;
}
BENCHMARK(HeldTraining)->ArgName("held")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

// "Level up all" with materials for every level of every altar, and the frame after it.
static void AllAltars(benchmark::State& state)
{
    double steps = 0;
    for (auto _ : state) {
        // Levels once bought can't be bought again, so each iteration gets a new game, built and
        // supplied with materials while the clock stands.
        state.PauseTiming();
        Growing game;
        const AltarUtils::Rows altars = AltarUtils::GetCanShowInfos();
        for (const MetaAltarInfo* altar : altars)
            ItemUtils::AddItemWithEvent(altar->priceId, 1e9);
        game.Frame();
        state.ResumeTiming();
        AltarUtils::AddAllAlterLevel(altars);
        game.Frame();
        state.PauseTiming();
        steps = AltarUtils::GetTotalLevel();
        state.ResumeTiming();
    }
    state.counters["steps"] = steps;
}
// The library chooses iterations by measured time alone and would repeat the long unmeasured setup
// many times over; a fixed 20 bounds that.
BENCHMARK(AllAltars)->Iterations(20)->Unit(benchmark::kMillisecond);
